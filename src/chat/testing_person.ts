import { expect } from "vitest";
import { MessageType } from "@/channels/service/messages";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { startTestCall } from "@/chat/testing_engine";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { Gender, User } from "@/common/model/user";

const { joiningRoom, match, chatting } = VideoChatState;

export const room = (id: string) => JSON.stringify({ ChannelId: id, Token: "key", UserId: "1" });

export const found = {
  live_core_params: room("room1"),
  tid: "7",
  uuid: "u1",
  user_info: { user_role: "A" },
  target_user_info: {
    user_key: "12:9",
    nickname: "小鹿",
    user_type: "0",
    update_version_code: "22201",
    user_role: "B",
  },
};

/** A search by somebody who is signed in, and for whom nobody is there yet. */
export async function search() {
  const account = UserAccountManager.instance;
  const searching = startTestCall();
  account.isLogin = true;
  void account.updateUser(new User({ userId: "1", gender: Gender.girl, underage: false }));
  await searching.pass(0);
  void searching.call.startLookingForChatPartner("video_chat");
  await searching.pass(0);
  return searching;
}

/** A partner is found, and her picture appears. */
export async function meet() {
  const meeting = await search();
  const { replies, pass, showPartner, call } = meeting;
  replies["/qz_rtc/v1/match/query"] = () => found;
  await pass(6000);
  expect(call.chatState).toBe(joiningRoom);
  showPartner();
  await pass(0);
  expect(call.chatState).toBe(match);
  return meeting;
}

/** Up to the learner's first line, which is the first of the dialogue. */
export async function talk() {
  const talking = await meet();
  await talking.pass(4000);
  expect(talking.call.chatState).toBe(chatting);
  expect(talking.read).toEqual(["Line 0."]);
  return talking;
}

/** Reads the whole dialogue with the partner. */
export async function finish() {
  const talking = await talk();
  const { pass, score, hear } = talking;
  for (const line of [0, 2]) {
    await score(80);
    await pass(1600);
    await hear(MessageType.score, {
      score: "90",
      index: String(line + 1),
      msg_id: `7_${line + 1}_0`,
    });
    await pass(3200);
  }
  return talking;
}
