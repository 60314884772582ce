import { expect, test, vi } from "vitest";
import { MessageType } from "@/channels/service/messages";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { finish } from "@/chat/testing_person";
import { FriendManager } from "@/im/manager/friend_manager";

test("whom the partner wants for a friend, or has, is not asked whether she wants him", async () => {
  const { call, hear, pass } = await finish();
  await pass(121_000);
  expect(call.chatState).toBe(VideoChatState.success);
  const close = vi.spyOn(call.dialogManager, "closeAddFriendDialog");
  await hear(MessageType.freeChatEnded);
  expect(close).toHaveBeenCalledTimes(1);
  // The first message may have been lost.
  call.startFreeChatAfterAddingFriend("9");
  await pass(1000);
  expect(close).toHaveBeenCalledTimes(2);
});

test("who has left a call has no open wish for a friend any more", async () => {
  const { call } = await finish();
  void call.requestToAddFriend();
  expect(call.askedFriend).toBe("9");
  call.partnerLeave();
  expect(call.askedFriend).toBeUndefined();
});

test("of two who ask each other at once, who is a friend by then asks no more", async () => {
  const { call, pass, requests } = await finish();
  void call.requestToAddFriend({ fromFreeChatTimeout: true });
  expect(call.askedFriend).toBe("9");
  vi.spyOn(FriendManager.instance, "isFriend").mockReturnValue(true);
  await pass(1000);
  expect(requests("/qz_rtc/v1/friend")).toEqual([]);
});
