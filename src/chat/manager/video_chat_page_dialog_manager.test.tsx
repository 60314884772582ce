import { expect, test } from "vitest";
import { SceneStatus } from "@/chat/model/call_records";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { standInCall } from "@/chat/testing_call";
import { buttonOf, showHome } from "@/main/testing_home";
import { Message } from "@/packages/zr_im/model/im_message";
import { wait } from "@/toolkit/timer";
import { startPhone } from "../../../demo/phone/phone";

const end = {
  star: undefined,
  isChallenge: false,
  isMachine: false,
  tips: undefined,
  sceneStatus: SceneStatus.not_pass,
  eventParams: {},
};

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

test("a result outlives the call, and the questions of a search go with it", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const { screen } = await showHome();
  const { dialogManager } = standInCall(VideoChatState.lookingFor);
  dialogManager.showQueryMachinePracticeDialog({ tid: undefined });
  await expect.poll(() => screen.textContent).toContain("暂时无人，先和机器对练？");
  dialogManager.closeSearchQuestions();
  await expect.poll(() => dialogManager.dialogCount).toBe(0);

  void dialogManager.showEndChatDialog(end);
  await expect.poll(() => screen.textContent).toContain("未完成对话...");
  await dialogManager.popDialog({ keepResult: true });
  expect(dialogManager.dialogCount).toBe(1);
  await dialogManager.popDialog();
  await expect.poll(() => dialogManager.dialogCount).toBe(0);
});

test("the question whether to ask the partner goes while it waits, and leaves the result open", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const { screen } = await showHome();
  const { dialogManager } = standInCall(VideoChatState.success);
  void dialogManager.showEndChatDialog(end);
  await expect.poll(() => screen.textContent).toContain("未完成对话...");
  dialogManager.showAddFriendDialog();
  dialogManager.closeAddFriendDialog();
  await wait(300);
  expect(screen.textContent).toContain("未完成对话...");
  buttonOf(screen, "关闭").click();
  await expect.poll(() => dialogManager.dialogCount).toBe(0);
});

test("who searches sees at once that somebody wants to talk, whatever else is open", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const { screen } = await showHome();
  const { dialogManager } = standInCall(VideoChatState.lookingFor);
  dialogManager.showQueryMachinePracticeDialog({ tid: undefined });
  await expect.poll(() => screen.textContent).toContain("暂时无人，先和机器对练？");
  dialogManager.showMatchDialog(new Message({ sender: "10001" }), () => {});
  await expect.poll(() => screen.textContent).toContain("邀你聊英文");
  dialogManager.closeSearchQuestions();
  await dialogManager.popDialog();
  await expect.poll(() => dialogManager.dialogCount).toBe(0);
  // What follows waits behind it.
  dialogManager.showMatchDialog(new Message({ sender: "10001" }), () => {});
  await expect.poll(() => screen.textContent).toContain("邀你聊英文");
  dialogManager.showQueryMachinePracticeDialog({ tid: undefined });
  await wait(300);
  expect(screen.textContent).not.toContain("暂时无人");
  dialogManager.closeSearchQuestions();
  await dialogManager.popDialog();
  await expect.poll(() => dialogManager.dialogCount).toBe(0);
});

test("who wants to talk does not pop up once the learner has met somebody else, or gone", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const { screen } = await showHome();
  const { dialogManager } = standInCall(VideoChatState.lookingFor);
  const invite = () => dialogManager.showMatchDialog(new Message({ sender: "10001" }), () => {});
  invite();
  await expect.poll(() => screen.textContent).toContain("邀你聊英文");
  buttonOf(screen, "立即闪聊").click();
  await expect.poll(() => dialogManager.dialogCount).toBe(0);
  invite();
  await dialogManager.popDialog();
  expect(dialogManager.dialogCount).toBe(0);
});
