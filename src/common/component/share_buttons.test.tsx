import { expect, test } from "vitest";
import { shareChannel } from "@/channels/share";
import { ShareButtons } from "@/common/component/share_buttons";
import { buttonOf, showHome } from "@/main/testing_home";
import { PageRoute } from "@/toolkit/route";
import { nextFrame } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";
import { startPhone } from "../../../demo/phone/phone";

test("a tap that waits for the content opens no other app once the learner has left", async () => {
  const phone = await startPhone({ frame: false });
  const { navigator, screen } = await showHome();
  const release = phone.hold("GET /qz_course/v3/share_url");
  const buttons = <ShareButtons shareImages={[]} bookId="1" complete onSelect={() => {}} />;
  void navigator.push(new PageRoute({ builder: () => buttons }));
  await nextFrame();
  buttonOf(screen, "微信好友").click();
  navigator.pop();
  await expect.poll(() => screen.textContent).not.toContain("微信好友");
  release();
  await wait(100);
  expect(phone.calls.filter(({ channel }) => channel === shareChannel.name)).toEqual([]);
});
