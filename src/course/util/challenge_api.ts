import { UserAccountManager } from "@/common/manager/user_account_manager";
import { ask, badData, get, messageOf, post } from "@/common/util/http_util";
import { NotificationCenter } from "@/common/util/notification_center";
import { ChallengeDetail } from "@/course/model/challenge_detail";
import { ChallengeResult, redPacketsOf } from "@/course/model/challenge_result";
import { courseIdOf } from "@/course/util/find_lesson";
import { Alog } from "@/packages/zr_alog/alog";
import { asInt, asText, isMap, type JsonMap } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";

const tag = "QZCourseManager";
const json = { "Content-Type": "application/json" };

/** The service has answered, but not as it should. */
export class Refusal extends Error {}

/** What the service knows of the learner's best challenge of a lesson. */
export interface LatestChallenge {
  usedSubtitle: boolean;
  /** The ids of its films. */
  videos: string[];
  result: ChallengeResult | undefined;
}

/** What is posted of a challenge; it can wait on the phone for a network. */
export interface ChallengeOutcome {
  lesson_id: string;
  use_subtitle: 0 | 1;
  /** 1 for one that failed. */
  status: 0 | 1;
  score?: number;
  vids?: string[];
}

/** The best scores of whoever is signed in, by lesson. One without subtitles counts 100 more. */
export const knownScores = {
  user: "",
  scores: new Map<string, number>(),

  get(lessonId: string): number | undefined {
    return this.user === currentUserId() ? this.scores.get(lessonId) : undefined;
  },

  set(lessonId: string, score: number, usedSubtitle: boolean): void {
    if (this.user !== currentUserId()) this.scores.clear();
    this.user = currentUserId();
    this.scores.set(lessonId, rankOf(score, usedSubtitle));
  },
};

export const rankOf = (score: number, usedSubtitle: boolean) => score + (usedSubtitle ? 0 : 100);

/** Records on the phone are kept apart by it. */
export const currentUserId = () => UserAccountManager.instance.user?.userId ?? "0";

export async function fetchChallengeDetail(lessonId: string): Promise<ChallengeDetail> {
  const data = await dataOf(ask(get, "/qz_course/v2/challenge", { lesson_id: lessonId }));
  return new ChallengeDetail(data);
}

/** Tells the service, and who shows what is being learned. */
export function startChallenge(lessonId: string): void {
  const tell = async () => {
    const data = await courseIdOf(lessonId);
    if (data) NotificationCenter.instance.postNotificationWithName("gotoClass", { data });
  };
  void post("/qz_course/v1/challenge", () => void tell(), { params: { lesson_id: lessonId } });
}

/** Without the films when only the result matters. Undefined when there was no challenge yet. */
export async function fetchLatestChallenge(
  lessonId: string,
  { ignoreVideos = false } = {},
): Promise<LatestChallenge | undefined> {
  const path = `/qz_course/v2/challenge_share/${encodeURIComponent(lessonId.trim())}`;
  const params = { acquire_type: 1, ignore_video: ignoreVideos ? 1 : 0 };
  try {
    const { challenge_info: info } = await dataOf(ask(get, path, params));
    if (!isMap(info)) return undefined;
    const usedSubtitle = info.use_subtitle !== 0;
    const score = asInt(info.score) ?? 0;
    knownScores.set(lessonId, score, usedSubtitle);
    const films = Array.isArray(info.videos) ? info.videos : [];
    return {
      usedSubtitle,
      videos: films.flatMap((film) => (isMap(film) && asText(film.vid)) || []),
      result: "bottom_arrow" in info ? ChallengeResult.fromJson(info) : undefined,
    };
  } catch (error) {
    void Alog.error(tag, `getLatestChallengeData error:${textOf(error)}`);
    return undefined;
  }
}

/** Throws a `Refusal` when the service does not take it, another error when it does not answer. */
export async function postChallenge(outcome: ChallengeOutcome): Promise<ChallengeResult> {
  const { lesson_id: lessonId, status, score } = outcome;
  void Alog.info(tag, `post challenge status, lessonId = ${lessonId}, lessonStatus = ${status}`);
  const isFinished = status === 0;
  const reply = await new Promise<JsonMap | string>((resolve) => {
    const params = { ...outcome, type: isFinished ? 1 : 0 };
    const options = { headers: json, params, errorCallback: resolve };
    void post("/qz_course/v2/end_challenge", resolve, options);
  });
  const data = await dataOf(Promise.resolve(reply));
  if (!isFinished) return ChallengeResult.fromJson(data);

  // Without the second request there is still what the first one has brought.
  const latest = await fetchLatestChallenge(lessonId, { ignoreVideos: true });
  const result = latest?.result ?? new ChallengeResult();
  const redPackets = redPacketsOf(data.red_packets, score);
  if (redPackets.length > 0) {
    result.redPackets = redPackets;
    void UserAccountManager.instance.getUserProfile();
  }
  result.timeStamp = asText(data.timestamp);
  result.hasSpecialBonusBefore = data.had_high_red_packet === 1;
  return result;
}

export async function fetchUploadParams(): Promise<{ signature: string; userKey: string }> {
  const data = await dataOf(ask(get, "/qz_course/v1/upload_signature"));
  const [signature, userKey] = [asText(data.auth), asText(data.user_key)];
  if (!signature || !userKey) throw new Refusal(badData);
  return { signature, userKey };
}

/** Throws as `postChallenge` does. */
export async function postChallengeVideos(
  lessonId: string,
  timestamp: string,
  vids: readonly string[],
): Promise<void> {
  const reply = await new Promise<JsonMap | string>((resolve) => {
    const params = { vids, lesson_id: lessonId, timestamp };
    const options = { headers: json, params, errorCallback: resolve };
    void post("/qz_course/v2/challenge_vids", resolve, options);
  });
  if (typeof reply === "string") throw new Error(reply);
  if (reply.code !== 0) throw new Refusal(messageOf(reply));
}

async function dataOf(asked: Promise<JsonMap | string>): Promise<JsonMap> {
  const reply = await asked;
  if (typeof reply === "string") throw new Error(reply);
  if (reply.code !== 0) throw new Refusal(messageOf(reply));
  if (!isMap(reply.data)) throw new Refusal(badData);
  return reply.data;
}
