import { expect, test } from "vitest";
import { startTestCall } from "@/chat/testing_engine";
import { VideoChatEventUtil } from "@/chat/util/video_chat_event_util";

test("the time of a search counts once, less what passed after its result", async () => {
  const { events, pass } = startTestCall();
  VideoChatEventUtil.onStartMatchEvent("score");
  await pass(3000);
  const result = { enterFrom: "score", countStayTime: true, result: "fail" } as const;
  VideoChatEventUtil.onMatchResultEvent({ ...result, timeDeviation: 2000 });
  VideoChatEventUtil.onMatchResultEvent(result);
  expect(events.filter(({ event }) => event !== "rtc_event")).toMatchObject([
    { event: "video_chat_start_search", enter_from: "video_chat" },
    { event: "video_chat_search_result", enter_from: "video_chat", stay_time: 1000 },
    { event: "video_chat_search_result", stay_time: 0 },
  ]);
});

test("free chat that has lasted its time was not broken off, and ends once", async () => {
  const { events, pass } = startTestCall();
  for (const time of [119_500, 120_100]) {
    VideoChatEventUtil.onStartFreeChatEvent(1);
    await pass(time);
    VideoChatEventUtil.onEndFreeChatEvent("drop_out_other", 1);
    VideoChatEventUtil.onEndFreeChatEvent("drop_out_other", 1);
  }
  const ends = events.filter(({ event }) => event === "end_free_talk");
  expect(ends.map(({ result }) => result)).toEqual(["drop_out_other", "finish_chat"]);
});
