import { expect, test, vi } from "vitest";
import { startTestCall } from "@/chat/testing_engine";
import {
  ChatCategory,
  getChatStatus,
  getDialogue,
  paramsOfEnd,
  queryMatch,
  randomMatch,
} from "@/chat/util/call_api";
import { getWordInfo } from "@/chat/util/study_api";
import { badData } from "@/common/util/http_util";
import { TargetUser } from "@/im/model/call_records_match";

const answerOf = <T,>(
  ask: (callbacks: { onSuccess: (value: T) => void; onFailure: (message: string) => void }) => void,
) => new Promise<T | string>((onSuccess) => ask({ onSuccess, onFailure: onSuccess }));

test("a partner is asked for by the search that is under way", async () => {
  const { replies, requests, pass } = startTestCall();
  replies["/qz_rtc/v1/random_match"] = ({ scene }) => ({ timestamp: scene === "0" ? 5 : 6 });
  const onMatch = vi.fn<() => void>();
  randomMatch({ condition: "near_by" });
  await pass(0);
  randomMatch({ scene: 1, condition: "all" });
  await pass(0);
  queryMatch(onMatch);
  await pass(0);
  expect(requests("/qz_rtc/v1/random_match").map(({ params }) => params.near_by)).toEqual([
    "1",
    undefined,
  ]);
  expect(requests("/qz_rtc/v1/match/query")[0]?.params).toEqual({ match_timestamp: "5" });
  expect(onMatch).not.toHaveBeenCalled();
});

test.for([
  [{ in_video_chat_page: true, in_chat: false }, true],
  [{ in_video_chat_page: true, in_chat: true }, false],
  [{ in_video_chat_page: false }, false],
  [{ in_video_chat_page: true }, badData],
] as const)("somebody of whom the service says %o can be called: %s", async ([reply, expected]) => {
  const { replies } = startTestCall();
  replies["/qz_rtc/v1/get_in_chat_status"] = () => reply;
  expect(await answerOf((callbacks) => getChatStatus("9", callbacks))).toBe(expected);
});

test("a topic without its dialogue and a word that nobody knows are failures", async () => {
  const { replies } = startTestCall();
  replies["/qz_rtc/v1/dialogue"] = () => ({ Role: "A", TargetUserRole: "B", Topics: [] });
  const wanted = { tid: "7", targetUser: new TargetUser(), isMachine: false, star: undefined };
  expect(await answerOf((callbacks) => getDialogue(wanted, callbacks))).toBe(badData);
  expect(await getWordInfo("R&B")).toBe(badData);
});

test("only where the service has said no does a dialogue end without points", () => {
  const end = {
    ...{ roomId: "1", scene: undefined, category: ChatCategory.dialogue, topic: undefined },
    ...{ uuid: undefined, totalSentence: 2, sentenceWithoutSubtitle: 0, score: 80, role: "A" },
    ...{ withoutSubtitle: false, initiative: undefined },
  };
  const flags = [true, false, undefined].map(
    (canAcquireBonusPoint) => paramsOfEnd({ ...end, canAcquireBonusPoint }).ignore_bonus_point,
  );
  expect(flags).toEqual([0, 1, 0]);
});
