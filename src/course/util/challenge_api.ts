import type { HttpHeaders } from "@/channels/network";
import type {
  BestChallenge,
  ChallengeFilm,
  ChallengeOutcome,
  ChallengeVerdict,
} from "@/channels/service/challenge";
import type { DataFrom, Reply } from "@/channels/service/route";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { ask, askFor, get, post, readReply } from "@/common/util/http_util";
import { OfLearner } from "@/common/util/learner";
import { ChallengeDetail } from "@/course/model/challenge_detail";
import { ChallengeResult, redPacketsOf } from "@/course/model/challenge_result";
import { Alog } from "@/packages/zr_alog/alog";
import { asInt, asList, asText, fieldsOf, isMap } from "@/toolkit/json";
import { insist, within } from "@/toolkit/timer";

const latestPatience = 5000;
/** Before it is asked for once more: the reply may be lost. */
const latestPauses = [2000];
const json = { headers: { "Content-Type": "application/json" } };

/** What the service knows of the learner's best challenge of a lesson. */
interface LatestChallenge {
  usedSubtitle: boolean;
  /** The ids of its films. */
  videos: string[];
  result: ChallengeResult | undefined;
}

/** The learner's best scores, by lesson. One without subtitles counts 100 more. */
export const knownScores = new OfLearner(() => new Map<string, number>());

export const rankOf = (score: number, usedSubtitle: boolean) => score + (usedSubtitle ? 0 : 100);

export function fetchChallengeDetail(lessonId: string): Promise<ChallengeDetail | string> {
  return askFor(get, "/qz_course/v2/challenge", readDetail, { lesson_id: lessonId });
}

function readDetail(data: DataFrom<"GET /qz_course/v2/challenge">): ChallengeDetail | undefined {
  const detail = new ChallengeDetail(data);
  return detail.path.length > 0 && detail.archives.length > 0 ? detail : undefined;
}

/** Without the films when only the result matters. Undefined when there was no challenge yet. */
export async function fetchLatestChallenge(
  lessonId: string,
  { ignoreVideos = false, mayGoOn }: { ignoreVideos?: boolean; mayGoOn?: () => boolean } = {},
): Promise<LatestChallenge | undefined> {
  const { value: scores } = knownScores;
  const info = await askFor(
    get,
    `/qz_course/v2/challenge_share/${encodeURIComponent(lessonId.trim())}`,
    ({ challenge_info }) => challenge_info ?? {},
    { acquire_type: 1, ignore_video: ignoreVideos ? 1 : 0 },
    { mayGoOn },
  );
  if (!isMap<BestChallenge>(info) || Object.keys(info).length === 0) return undefined;
  const usedSubtitle = info.use_subtitle !== 0;
  scores.set(lessonId, rankOf(asInt(info.score) ?? 0, usedSubtitle));
  return {
    usedSubtitle,
    videos: asList(info.videos, (film) => asText(fieldsOf<ChallengeFilm>(film).vid)) ?? [],
    result: "bottom_arrow" in info ? ChallengeResult.fromJson(info) : undefined,
  };
}

export function postChallenge(
  outcome: ChallengeOutcome,
  headers: HttpHeaders = {},
): Promise<Reply<ChallengeVerdict> | string> {
  const { lesson_id: lessonId, status } = outcome;
  const text = `post challenge status, lessonId = ${lessonId}, lessonStatus = ${status}`;
  void Alog.info("QZCourseManager", text);
  const params = { ...outcome, type: status === 0 ? 1 : 0 };
  const options = { headers: { ...json.headers, ...headers } };
  return ask(post, "/qz_course/v2/end_challenge", params, options);
}

/** What has come of a challenge that the service has taken; undefined when it has not. */
export async function readResult(
  reply: Reply<ChallengeVerdict>,
  { lesson_id: lessonId, status, score }: ChallengeOutcome,
): Promise<ChallengeResult | undefined> {
  const data = readReply(reply, (content) => content);
  if (typeof data === "string") return undefined;
  if (status === 1) return ChallengeResult.fromJson(data);

  // Without this request there is still what the reply has brought.
  let isOver = false;
  const fetchLatest = async () => {
    const options = { ignoreVideos: true, mayGoOn: () => !isOver };
    return (await fetchLatestChallenge(lessonId, options))?.result ?? new ChallengeResult();
  };
  const result = await within(latestPatience, insist(latestPauses, fetchLatest))
    .catch(() => new ChallengeResult())
    .finally(() => (isOver = true));
  const redPackets = redPacketsOf(data.red_packets, score);
  if (redPackets.length > 0) {
    result.redPackets = redPackets;
    void UserAccountManager.instance.getUserProfile();
  }
  result.hasSpecialBonusBefore = data.had_high_red_packet === 1;
  return result;
}

export function fetchUploadParams(
  mayGoOn: () => boolean,
): Promise<{ signature: string; userKey: string } | string> {
  const read = ({ auth, user_key }: DataFrom<"GET /qz_course/v1/upload_signature">) => {
    const [signature, userKey] = [asText(auth), asText(user_key)];
    return signature && userKey ? { signature, userKey } : undefined;
  };
  return askFor(get, "/qz_course/v1/upload_signature", read, {}, { mayGoOn });
}

export function postChallengeVideos(
  lessonId: string,
  timestamp: string,
  vids: readonly string[],
): Promise<Reply<unknown> | string> {
  return ask(post, "/qz_course/v2/challenge_vids", { vids, lesson_id: lessonId, timestamp }, json);
}
