/*
 * Checks that a second tap on the add button does not open another picker while the first is still
 * open, and that the button works again after an answer.
 */
import { expect, test } from "vitest";
import { imagePickerChannel } from "@/channels/image_picker";
import { AttachedImages } from "@/common/component/attached_images";
import { buttonOf } from "@/main/testing_home";
import { Completer } from "@/toolkit/completer";
import { showApp } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";
import { startPhone } from "../../../demo/phone/phone";

test("a double tap opens the phone's pictures once, and they can be opened again", async () => {
  const phone = await startPhone({ frame: false });
  const choice = new Completer<string[]>();
  phone.answer(imagePickerChannel.name, "pickImage", () => choice.promise);
  const { screen } = await showApp(<AttachedImages images={[]} onChanged={() => {}} />);
  const openings = () => phone.calls.filter(({ method }) => method === "pickImage");
  const tap = () => buttonOf(screen, "添加图片").click();
  tap();
  await expect.poll(openings).toHaveLength(1);
  tap();
  // Gives a second call time to arrive before the calls are counted.
  await wait(50);
  expect(openings()).toHaveLength(1);

  choice.complete([]);
  // The guard is released some time after the answer, so the tap is repeated until another call
  // shows.
  const tapAgain = () => {
    tap();
    return openings().length;
  };
  await expect.poll(tapAgain).toBeGreaterThan(1);
});
