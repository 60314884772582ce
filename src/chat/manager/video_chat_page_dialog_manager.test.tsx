import { expect, test } from "vitest";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { standInCall } from "@/chat/testing_call";
import { buttonOf, showHome } from "@/main/testing_home";
import { startPhone } from "../../../demo/phone/phone";

test("the end of a call closes its dialogs, also those that wait, but none of the next call", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const { screen } = await showHome();
  const { dialogManager } = standInCall(VideoChatState.freeChat);
  const ask = (question: string) =>
    void dialogManager.showChatButtonOperationQueryDialog(question, () => {});
  ask("first?");
  ask("second?");
  await expect.poll(() => screen.textContent).toContain("first?");
  const closed = dialogManager.popDialog();
  ask("next?");
  await closed;
  await expect.poll(() => screen.textContent).toContain("next?");
  expect(screen.textContent).not.toContain("second?");
  expect(dialogManager.dialogCount).toBe(1);
  buttonOf(screen, "算了").click();
  await expect.poll(() => dialogManager.dialogCount).toBe(0);
});
