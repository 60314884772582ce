/*
 * Checks the order in which commands for a call reach the host, above all while a recording runs.
 * The tests share one plugin and the global `recorderState`, so each has to end its recording and
 * leave its call. The simulated phone logs its calls, and from that log the order is read.
 */
import { beforeEach, expect, test } from "vitest";
import { type RtcEvent, rtcChannel } from "@/channels/rtc";
import { LiveCoreParams, RtcPlugin } from "@/common/plugin/rtc_plugin";
import { recorderState } from "@/common/util/upper_services";
import { messenger } from "@/toolkit/channel";
import { Completer } from "@/toolkit/completer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const rtc = RtcPlugin.instance;
/**
 * Parses anew on each call, so every join gets its own parameters.
 */
const room = LiveCoreParams.fromJsonString.bind(LiveCoreParams, '{"ChannelId":"r1","UserId":7}');
let phone: Phone;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
});

/**
 * The names of the commands sent to the call engine so far, in order, without those of other
 * channels such as the log.
 */
const sent = () =>
  phone.calls.filter(({ channel }) => channel === rtcChannel.name).map(({ method }) => method);

/**
 * Pretends that a recording runs and answers the function that ends it. The flag is cleared before
 * the completer completes, so whoever waited finds the recording over.
 */
function startRecording(): () => Promise<void> {
  const completer = new Completer();
  Object.assign(recorderState, { isRecordingNow: true, recordCompleter: completer });
  return async () => {
    Object.assign(recorderState, { isRecordingNow: false, recordCompleter: undefined });
    completer.complete();
    await completer.promise;
  };
}

test("the key to a room is read but never logged", () => {
  const json = '{"ChannelId":"r1","Token":"top-secret","UserId":7}';
  // The numeric UserId 7 arrives as the text "7".
  expect(LiveCoreParams.fromJsonString(json)).toEqual({
    channelId: "r1",
    token: "top-secret",
    userId: "7",
  });
  const line = phone.calls.at(-1)?.args as { message: string };
  expect(line.message).toContain('"ChannelId":"r1"');
  expect(JSON.stringify(phone.calls)).not.toContain("top-secret");
  expect(LiveCoreParams.fromJsonString("").channelId).toBeUndefined();
  expect(() => LiveCoreParams.fromJsonString("{")).toThrow("JSON");
});

test("a call is left and muted only when the recording has ended", async () => {
  const stopRecording = startRecording();
  rtc.joinChannel(room());
  const left = rtc.leaveChannel();
  const muted = rtc.muteLocalAudio(true);
  // The app counts as out of the call at once, although the host has not been told yet.
  expect(rtc.inChannel).toBe(false);
  expect(sent()).toEqual(["joinChannel"]);
  await stopRecording();
  await Promise.all([left, muted]);
  // Both waited for the same completer, and they go on in the order in which they began to wait.
  expect(sent()).toEqual(["joinChannel", "leaveChannel", "muteLocalAudio"]);
});

test("leaving a call does not end the next one, which began during the recording", async () => {
  const stopRecording = startRecording();
  rtc.joinChannel(room());
  const left = rtc.leaveChannel();
  rtc.joinChannel(room());
  await stopRecording();
  await left;
  // The second join sends the held back leave first. When the recording ends, the old
  // `leaveChannel` finds it done and sends no second one.
  expect(sent()).toEqual(["joinChannel", "leaveChannel", "joinChannel"]);
  expect(rtc.inChannel).toBe(true);
  // The instance is shared, so the call must not stay open for the next test.
  await rtc.leaveChannel();
});

test("a call shows the learner's camera", async () => {
  const events: RtcEvent[] = [];
  const listener = rtc.onEventStream.listen((event) => events.push(event));
  expect(await rtc.initRtcLocalView(0.5)).toBe(true);
  rtc.joinChannel(room());
  const kinds = () => events.map(({ event }) => event);
  await expect.poll(kinds).toEqual(["localViewInited", "joinChannelSuccess"]);

  const place = document.body.appendChild(document.createElement("div"));
  for (const event of events) {
    // Both kinds of event may come by here; those without a texture have nothing to draw.
    if (!("textureId" in event)) continue;
    const remove = messenger.fill(place, { texture: event.textureId });
    // Each texture must fill the place with exactly one picture; it is removed before the next is
    // tried.
    expect(place.querySelectorAll("canvas, img")).toHaveLength(1);
    remove();
  }
  place.remove();
  await rtc.leaveChannel();
  rtc.dispose();
  listener.cancel();
});
