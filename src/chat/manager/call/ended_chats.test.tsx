/*
 * Runs one learner through a lost connection, a sign-out and a return, against the demo phone and
 * the home screen. Two results are posted while the network is off and must be delivered after she
 * signs in again. The plan and the star then update during a running dialogue, whereas the red
 * packet must hold back until that dialogue is over. The shared currentCall is what the test
 * changes to make the screen busy or free.
 */
import { expect, onTestFinished, test } from "vitest";
import type { EndedChat } from "@/channels/service/dialogues";
import { endedChats, endedGames } from "@/chat/manager/call/ended_chats";
import { ChatPlanManager } from "@/chat/manager/chat_plan_manager";
import { currentCall } from "@/chat/manager/current_call";
import { topicStarChanges } from "@/chat/manager/game_progress_manager";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { standInCall } from "@/chat/testing_call";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { signIn } from "@/common/testing_learner";
import { closeDialogForPage } from "@/common/util/dialog_queue";
import { ask, post } from "@/common/util/http_util";
import { showHome } from "@/main/testing_home";
import { wait } from "@/toolkit/timer";
import { startPhone } from "../../../../demo/phone/phone";

test("a dialogue that ended without a network counts later, and shows what it brought after the next one", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  await signIn();
  const { screen } = await showHome();
  const stars: unknown[] = [];
  topicStarChanges.listen((change) => stars.push(change));
  onTestFinished(() => void (currentCall.value = undefined));

  // With a goal of one chat, the single result posted below is enough to finish the plan.
  await ask(post, "/qz_study/v1/study_plan", { chat_count: 1, disable_push: 1 });
  phone.network("none");
  void endedChats.post({ category: 1, room_id: "1", score: 90 } as EndedChat);
  void endedGames.post({ id: "1", topicId: "1101", tries: 0 });
  await UserAccountManager.instance.logout();
  phone.network("wifi");
  // Set before signing in, so that the late replies already find a dialogue in progress.
  currentCall.value = standInCall(VideoChatState.chatting);
  await signIn();
  await expect.poll(() => ChatPlanManager.instance.todayCount).toBe(1);
  await expect.poll(() => stars).toEqual([{ topicId: "1101", star: 2 }]);

  const packet = () => screen.querySelector('[aria-label="拆红包"]');
  expect(packet()).toBeNull();
  currentCall.value = standInCall(VideoChatState.success);
  await expect.poll(packet).not.toBeNull();

  // Another dialogue begins before she has opened it.
  currentCall.value = standInCall(VideoChatState.countingDown);
  // The call must be busy before this closes the packet, since showRedPackets offers an unopened
  // one again only if the screen is busy 500 ms after the close.
  closeDialogForPage();
  // Long enough to outlast that pause, so a packet that came back too early would be seen.
  await wait(1000);
  expect(packet()).toBeNull();
  currentCall.value = standInCall(VideoChatState.success);
  await expect.poll(packet).not.toBeNull();
});
