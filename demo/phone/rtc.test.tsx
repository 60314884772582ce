import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { type RtcEvent, rtcChannel, rtcEvents } from "@/channels/rtc";
import { MessageType } from "@/channels/service/messages";
import { wait } from "@/toolkit/timer";
import { newMessages } from "../service/messages";
import { service } from "../service/service";
import { type Phone, startPhone } from "./phone";

const learner = "12000001";
const headers = { "x-account": learner };
const emma = "10011";

let phone: Phone;
let events: RtcEvent[] = [];
let messages: { msgType: number; ext: Record<string, string> }[] = [];

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  events = [];
  messages = [];
  const { cancel } = rtcEvents.stream.listen((event) => events.push(event));
  phone.line.receive(newMessages, (news, account) => {
    if (account === learner) messages.push(...(news as typeof messages));
  });
  onTestFinished(async () => {
    cancel();
    await rtcChannel.invoke("leaveChannel", {});
  });
});

async function post(path: string, fields: Record<string, string> = {}) {
  const body = new URLSearchParams(fields);
  const reply = await service.request(`/qz_rtc/v1/${path}`, { method: "POST", headers, body });
  return ((await reply.json()) as { data: Record<string, string> }).data;
}

async function findMatch() {
  const reply = await service.request("/qz_rtc/v1/match/query", { headers });
  return ((await reply.json()) as { data: Record<string, string> }).data;
}

async function join(key = "{}") {
  const { ChannelId: channel, Token: token, UserId: uid } = JSON.parse(key);
  await rtcChannel.invoke("joinChannel", { channel, token, uid });
}

const kinds = () => [...new Set(events.map(({ event }) => event))];
const types = () => messages.map(({ msgType }) => msgType);

test("a search finds somebody, who is seen, says that she is ready, and may leave", async () => {
  const animate = vi.spyOn(Element.prototype, "animate");
  onTestFinished(() => animate.mockRestore());
  await post("random_match", { scene: "0" });
  expect(await findMatch()).toEqual({});
  phone.serviceAhead += 5000;
  const { live_core_params } = await findMatch();
  await join(live_core_params);
  await expect.poll(types).toEqual([20012, 20027]);
  const there = ["joinChannelSuccess", "userJoined", "remoteViewInited", "volumeDetected"];
  expect(kinds()).toEqual(there);
  phone.partner.leave();
  await expect.poll(kinds).toEqual([...there, "userLeave"]);
  // The page would hold a picture that still moves.
  const [movement] = animate.mock.results;
  await expect.poll(() => movement?.value.playState).toBe("idle");
});

test("a search that was cancelled finds nobody", async () => {
  await post("random_match", { scene: "0" });
  await post("cancel_match");
  phone.serviceAhead += 5000;
  expect(await findMatch()).toEqual({});
});

test("who is called tells that she comes, and who has invited waits, if she is there", async () => {
  await phone.im.online(emma, 1);
  expect(await post("video_chat", { target_user_id: emma })).toEqual({ in_chat: 0 });
  await expect.poll(types).toEqual([20003]);
  const { target_user, room_id, live_core_params } = messages[0]?.ext ?? {};
  expect(target_user).toBe(`12:${emma}`);
  expect(live_core_params).toContain(room_id);

  const invitation = { inviter: `12:${emma}`, room_id: `${emma}-1`, scene: "1" };
  expect(await post("accept_invite", invitation)).toMatchObject({ available: 1, in_chat: 0 });
  await phone.im.online(emma, 2);
  expect(await post("accept_invite", invitation)).toMatchObject({ available: 0, in_chat: 1 });
});

test("who is called twice in a row answers once", async () => {
  await phone.im.online(emma, 1);
  await post("video_chat", { target_user_id: emma });
  await wait(1000);
  await post("video_chat", { target_user_id: emma });
  await wait(4500);
  expect(messages.filter(({ msgType }) => msgType === MessageType.matchSuccess)).toHaveLength(1);
});

test("a partner whose voice was stopped by the phone reads on", async () => {
  const play = vi.spyOn(HTMLMediaElement.prototype, "play");
  onTestFinished(() => play.mockRestore());
  await post("random_match", { scene: "0", tid: "1101" });
  phone.serviceAhead += 5000;
  await join((await findMatch()).live_core_params);
  const sound = () => play.mock.contexts.at(-1) as HTMLMediaElement | undefined;
  await expect.poll(() => sound()?.currentTime, { timeout: 8000 }).toBeGreaterThan(0);
  sound()?.pause();
  await expect.poll(types, { timeout: 3000 }).toContain(MessageType.score);
});
