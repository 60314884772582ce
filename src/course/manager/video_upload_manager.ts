import type { VideoUploadEvent } from "@/channels/video_upload";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { VideoUploadPlugin } from "@/common/plugin/video_upload_plugin";
import { NotificationCenter } from "@/common/util/notification_center";
import type { ChallengeResult } from "@/course/model/challenge_result";
import {
  type ChallengeOutcome,
  currentUserId,
  fetchUploadParams,
  knownScores,
  postChallenge,
  postChallengeVideos,
  rankOf,
  Refusal,
} from "@/course/util/challenge_api";
import { FileDownloadUtils } from "@/course/util/file_download_utils";
import { Alog } from "@/packages/zr_alog/alog";
import { basename } from "@/toolkit/files";
import { asList, asText, isMap, parseJson } from "@/toolkit/json";
import { Preferences } from "@/toolkit/preferences";
import { textOf } from "@/toolkit/text_of";
import { Timer } from "@/toolkit/timer";

const tag = "VideoUploadManager";
const startDelay = 5000;
/** So many clips are worth an upload while the dialogue still runs. */
const manyClips = 4;
const lessonsKey = "upload_lessons";
const resultPrefix = "upload_result";

const info = (text: string) => void Alog.info(tag, text);
const logError = (text: string) => void Alog.error(tag, text);

/** The films of one challenge on their way to the service. */
export interface UploadAttempt {
  readonly lessonId: string;
  /** Whose films they are. */
  readonly userId: string;
  /** Paths of films; each becomes its id when the film has arrived. */
  videos: string[];
  /** How many films the challenge has in all. */
  readonly total: number;
  /** The service's stamp of the result; none before that. */
  timeStamp?: string;
  /** What its records on the phone are named by; none while it does not outlive the app. */
  slot?: string;
  /** Waits for the next start of the app. */
  hasFailed: boolean;
  /** Recorded before the app's last start. */
  isRestored?: true;
}

const isPath = (video: string) => video.includes("/");

/** Uploads the films of challenges in the background, one at a time, and tells when all are there. */
export class VideoUploadManager {
  private static existing: VideoUploadManager | undefined;

  static get instance(): VideoUploadManager {
    return (VideoUploadManager.existing ??= new VideoUploadManager());
  }

  private attempts: UploadAttempt[] = [];
  private current: UploadAttempt | undefined;
  private signature: { userId: string; signature: string; userKey: string } | undefined;

  private constructor() {
    VideoUploadPlugin.instance.eventStream.listen(
      (event) => this.onEvent(event),
      (error) => logError(textOf(error)),
    );
    NotificationCenter.instance.addObserverWithName(this, "loginStatusChange", () => {
      // The films of somebody else wait until she is back.
      this.stopHost();
      void this.advance();
    });
  }

  /** For a dialogue that begins. */
  open(lessonId: string, total: number): UploadAttempt {
    const userId = currentUserId();
    const attempt = { lessonId, userId, videos: [], total, hasFailed: false };
    this.attempts.push(attempt);
    return attempt;
  }

  addVideo(attempt: UploadAttempt, path: string): void {
    attempt.videos.push(path);
    info(`video count :${attempt.videos.length},total count:${attempt.total}`);
    void this.advance();
  }

  /** For a dialogue that was given up. */
  drop(attempt: UploadAttempt): void {
    this.attempts = this.attempts.filter((each) => each !== attempt);
    if (this.current !== attempt) return;
    this.stopHost();
    void this.advance();
  }

  /**
   * Posts the result of a dialogue, and keeps it on the phone until the service has answered. The
   * films follow, also when the page has gone meanwhile.
   */
  async postResult(attempt: UploadAttempt, outcome: ChallengeOutcome): Promise<ChallengeResult> {
    const preferences = await Preferences.instance();
    const { lessonId, userId, videos, total } = attempt;
    const waiting = readResult(preferences.getString(resultPrefix + lessonId));
    const key = resultPrefix + slotFor(attempt, waiting?.userId);
    await preferences.setString(key, JSON.stringify({ userId, videos, total, outcome }));
    let result: ChallengeResult;
    try {
      result = await postChallenge(outcome);
    } catch (error) {
      if (error instanceof Refusal) preferences.remove(key);
      throw error;
    }
    preferences.remove(key);
    attempt.timeStamp = result.timeStamp ?? "";
    void this.settle(attempt, outcome);
    return result;
  }

  /** Goes on with what the last run of the app has left. */
  checkChallengeDelay(): void {
    Timer.once(startDelay, () => void this.restore());
  }

  private async restore(): Promise<void> {
    await UserAccountManager.instance.loginStatusReady.promise;
    const preferences = await Preferences.instance();
    for (const slot of preferences.getStringList(lessonsKey) ?? []) {
      const [lessonId = ""] = slot.split("_");
      const videos = preferences.getStringList(`upload_videos${slot}`) ?? [];
      const timeStamp = preferences.getString(`upload_time${slot}`) ?? "";
      const userId = preferences.getString(`upload_user${slot}`) ?? "0";
      const total = videos.length;
      const attempt = { lessonId, userId, videos, total, timeStamp, slot, hasFailed: false };
      if (total > 0) this.attempts.push(attempt);
    }
    void this.advance();
    for (const key of preferences.keys()) {
      if (key.startsWith(resultPrefix)) await this.postLeftResult(preferences, key);
    }
  }

  private async postLeftResult(preferences: Preferences, key: string): Promise<void> {
    const left = readResult(preferences.getString(key));
    if (left && left.userId !== currentUserId()) return;
    preferences.remove(key);
    if (!left) return;
    const attempt = this.open(left.outcome.lesson_id, left.total);
    attempt.videos = left.videos;
    attempt.isRestored = true;
    await this.postResult(attempt, left.outcome).catch((error: unknown) => {
      logError(`post ${key} failed: ${textOf(error)}`);
      this.drop(attempt);
    });
  }

  /** The films of a challenge that is as good as the best one outlive the app. */
  private async settle(attempt: UploadAttempt, outcome: ChallengeOutcome): Promise<void> {
    const { lessonId, userId, timeStamp } = attempt;
    const { score = 0, use_subtitle } = outcome;
    const usedSubtitle = use_subtitle === 1;
    info(`set time stamp ${timeStamp},useSubtitle:${usedSubtitle},score:${score}`);
    const known = knownScores.get(lessonId);
    const isKept = known === undefined ? !usedSubtitle : rankOf(score, usedSubtitle) >= known;
    if (isKept) {
      for (const each of this.attempts) {
        const isSame = each.lessonId === lessonId && each.userId === userId;
        if (!isSame || each.timeStamp === undefined || each === attempt) continue;
        attempt.slot ??= each.slot;
        this.drop(each);
      }
      if (this.current === attempt) this.stopHost();
      await this.keep(attempt);
    }
    void this.advance();
  }

  /** Saved before and after: the host takes its time with the films. */
  private async keep(attempt: UploadAttempt): Promise<void> {
    const { lessonId } = attempt;
    const { callMethodWithParams: askHost } = VideoUploadPlugin.instance;
    const preferences = await Preferences.instance();
    attempt.slot ??= slotFor(attempt, preferences.getString(`upload_user${lessonId}`));
    await save(attempt);
    // The host has forgotten whose films those of its last run are.
    if (attempt.isRestored) return;
    try {
      await askHost("moveVideo4Upload", { lessonId });
      const kept = (await askHost("getVideosByLesson", { lessonId })) ?? [];
      const placeOf = (video: string) =>
        kept.find((path) => basename(path) === basename(video)) ?? video;
      attempt.videos = attempt.videos.map((video) => (isPath(video) ? placeOf(video) : video));
      await save(attempt);
      info(`move lesson ${lessonId} videos done.`);
    } catch (error) {
      logError(textOf(error));
    }
  }

  /** Starts the next upload, or posts what is complete. */
  private async advance(): Promise<void> {
    if (this.current) return;
    const attempt = this.attempts.find((each) => this.isDue(each));
    if (!attempt) return;
    this.current = attempt;
    const path = attempt.videos.find(isPath);
    if (path === undefined) return this.postVideos(attempt);
    try {
      const { signature, userKey } = await this.getSignature();
      if (this.current !== attempt) return;
      info(`start upload:${path}`);
      const args = { path, signature, userKey };
      await VideoUploadPlugin.instance.callMethodWithParams("uploadVideo", args);
    } catch (error) {
      logError(`get upload params error: ${textOf(error)}`);
      // Whatever comes next tries again.
      if (this.current === attempt) this.current = undefined;
    }
  }

  private isDue({ userId, videos, total, timeStamp, hasFailed }: UploadAttempt): boolean {
    if (hasFailed || userId !== currentUserId()) return false;
    if (timeStamp !== undefined) return videos.some(isPath) || videos.length >= total;
    return videos.some(isPath) && videos.length >= manyClips && FileDownloadUtils.instance.isIdle;
  }

  private async getSignature(): Promise<{ signature: string; userKey: string }> {
    const userId = currentUserId();
    if (this.signature?.userId !== userId) {
      this.signature = { userId, ...(await fetchUploadParams()) };
    }
    return this.signature;
  }

  private async postVideos(attempt: UploadAttempt): Promise<void> {
    const { lessonId, timeStamp = "", videos } = attempt;
    try {
      await postChallengeVideos(lessonId, timeStamp, videos);
      info(`post ${lessonId} vids success : ${timeStamp}`);
    } catch (error) {
      logError(`post ${lessonId} vids failed: ${textOf(error)}`);
      if (!(error instanceof Refusal)) return this.fail(attempt);
    }
    await forget(attempt);
    this.drop(attempt);
  }

  private onEvent(event: VideoUploadEvent): void {
    const attempt = this.current;
    if (!attempt) return;
    if (event.event === "uploadFailed") {
      logError("upload failed!!!");
      this.fail(attempt);
      return;
    }
    const { path, vid } = event;
    info(`upload done ${path} -> ${vid}`);
    attempt.videos = attempt.videos.map((video) => (video === path ? vid : video));
    void save(attempt);
    this.current = undefined;
    void this.advance();
  }

  /** What was saved is tried again at the next start. */
  private fail(attempt: UploadAttempt): void {
    attempt.hasFailed = true;
    this.current = undefined;
    void this.advance();
  }

  private stopHost(): void {
    if (!this.current) return;
    this.current = undefined;
    void VideoUploadPlugin.instance.callMethodWithParams("stopUpload", {});
  }
}

/** Two learners of one phone may both have films of a lesson waiting. */
function slotFor({ lessonId, userId }: UploadAttempt, owner: string | undefined): string {
  return owner === undefined || owner === userId ? lessonId : `${lessonId}_${userId}`;
}

async function save({ slot, userId, videos, total, timeStamp = "" }: UploadAttempt): Promise<void> {
  if (slot === undefined) return;
  const preferences = await Preferences.instance();
  const lessons = preferences.getStringList(lessonsKey) ?? [];
  await Promise.all([
    preferences.setStringList(`upload_videos${slot}`, videos),
    preferences.setString(`upload_time${slot}`, timeStamp),
    preferences.setString(`upload_user${slot}`, userId),
    preferences.setInt(`upload_count${slot}`, total),
    lessons.includes(slot) || preferences.setStringList(lessonsKey, [...lessons, slot]),
  ]);
}

/** A later challenge of the lesson may have taken its place. */
async function forget({ slot, timeStamp }: UploadAttempt): Promise<void> {
  const preferences = await Preferences.instance();
  if (slot === undefined || preferences.getString(`upload_time${slot}`) !== timeStamp) return;
  const lessons = preferences.getStringList(lessonsKey) ?? [];
  await preferences.setStringList(
    lessonsKey,
    lessons.filter((each) => each !== slot),
  );
  for (const key of ["videos", "time", "user", "count"]) {
    preferences.remove(`upload_${key}${slot}`);
  }
}

interface LeftResult {
  userId: string;
  videos: string[];
  total: number;
  outcome: ChallengeOutcome;
}

function readResult(text: string | undefined): LeftResult | undefined {
  try {
    const left = parseJson(text ?? "");
    if (!isMap(left) || !isMap(left.outcome)) return undefined;
    const videos = asList(left.videos, asText) ?? [];
    const outcome = left.outcome as unknown as ChallengeOutcome;
    return { userId: asText(left.userId) ?? "0", videos, total: videos.length, outcome };
  } catch {
    return undefined;
  }
}
