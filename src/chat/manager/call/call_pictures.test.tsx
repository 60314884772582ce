import { expect, test, vi } from "vitest";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { startTestCall } from "@/chat/testing_engine";
import { found, search, talk } from "@/chat/testing_person";
import { QZToast } from "@/common/component/toast";
import { RtcPlugin } from "@/common/plugin/rtc_plugin";
import { DuetEffectManager } from "@/course/manager/duet_effect_manager";
import { FriendManager } from "@/im/manager/friend_manager";
import { Completer } from "@/toolkit/completer";

/** What the phone was told last about the learner's picture for others. */
const lastMute = ({ hostCalls }: Pick<ReturnType<typeof startTestCall>, "hostCalls">) =>
  hostCalls.findLast(({ method }) => method === "muteLocalVideo")?.args;

test("a stranger sees the learner only with her mask, also when that comes late", async () => {
  const talking = await talk();
  const { call, pass, tell } = talking;
  expect(lastMute(talking)).toEqual({ isMute: true });
  const wear = vi.mocked(DuetEffectManager.instance.restoreEffectAndFilterIfNeeded);
  wear.mockResolvedValue(false);
  tell({ event: "localViewInited", textureId: 1 });
  await pass(10_000);
  expect(lastMute(talking)).toEqual({ isMute: true });
  expect(call.chatState).toBe(VideoChatState.chatting);
  wear.mockResolvedValue(true);
  await pass(10_000);
  expect(lastMute(talking)).toEqual({ isMute: false });
  // For the next one it may not be on any more.
  wear.mockResolvedValue(false);
  call.partnerLeave();
  expect(lastMute(talking)).toEqual({ isMute: true });
});

test("a mask that cannot be fetched is told once, with what it means", async () => {
  const { pass, tell } = await talk();
  vi.mocked(DuetEffectManager.instance.restoreEffectAndFilterIfNeeded).mockResolvedValue(false);
  const toast = vi.spyOn(QZToast, "showToast");
  tell({ event: "localViewInited", textureId: 1 });
  await pass(60_000);
  expect(toast.mock.calls.filter(([text]) => text.includes("看不到你"))).toHaveLength(1);
});

test("a phone that cannot hide the learner's face enters no stranger's room", async () => {
  const mute = vi.spyOn(RtcPlugin.instance, "muteLocalVideo").mockResolvedValue(false);
  const { replies, pass, hostCalls } = await search();
  replies["/qz_rtc/v1/match/query"] = () => found;
  await pass(10_000);
  expect(mute).toHaveBeenLastCalledWith(true);
  expect(hostCalls.map(({ method }) => method)).not.toContain("joinChannel");
});

test("a mask that is still being fetched when somebody else comes is seen as soon as it is there", async () => {
  const talking = await talk();
  const { call, pass, tell } = talking;
  const fetched = new Completer();
  let isBusy = false;
  const wear = vi.mocked(DuetEffectManager.instance.restoreEffectAndFilterIfNeeded);
  wear.mockImplementation(async () => {
    if (isBusy) return false;
    isBusy = true;
    await fetched.promise;
    isBusy = false;
    return true;
  });
  tell({ event: "localViewInited", textureId: 1 });
  await pass(0);
  call.partnerLeave();
  await pass(7000);
  expect(lastMute(talking)).toEqual({ isMute: true });
  fetched.complete();
  await pass(0);
  expect(lastMute(talking)).toEqual({ isMute: false });
});

test("a friend sees her as she likes, and who comes after him does not", async () => {
  const talking = await talk();
  const { call, pass, tell } = talking;
  const friendship = vi.spyOn(FriendManager.instance, "isFriend").mockReturnValue(true);
  tell({ event: "localViewInited", textureId: 1 });
  await pass(0);
  expect(lastMute(talking)).toEqual({ isMute: false });
  friendship.mockReturnValue(false);
  const wear = vi.mocked(DuetEffectManager.instance.restoreEffectAndFilterIfNeeded);
  wear.mockResolvedValue(false);
  call.partnerLeave();
  expect(lastMute(talking)).toEqual({ isMute: true });
});
