import type { ChallengeOutcome } from "@/channels/service/challenge";
import type { VideoUploadEvent } from "@/channels/video_upload";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { ReachabilityPlugin } from "@/common/plugin/reachability_plugin";
import { VideoUploadPlugin } from "@/common/plugin/video_upload_plugin";
import { readReply } from "@/common/util/http_util";
import { learnerStore, OfLearner, watchLearner } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { sendUntilAnswered } from "@/common/util/send_until_answered";
import type { ChallengeResult } from "@/course/model/challenge_result";
import {
  fetchUploadParams,
  knownScores,
  postChallenge,
  postChallengeVideos,
  rankOf,
  readResult,
} from "@/course/util/challenge_api";
import { FileDownloadUtils } from "@/course/util/file_download_utils";
import { Alog } from "@/packages/zr_alog/alog";
import { basename, files } from "@/toolkit/files";
import { asList, asText, isMap, parseJson } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";
import { Timer } from "@/toolkit/timer";

const tag = "VideoUploadManager";
const startDelay = 5000;
/** So many clips are worth an upload while the dialogue still runs. */
const manyClips = 4;
const prefix = "upload_";

const info = (text: string) => void Alog.info(tag, text);
const logError = (text: string) => void Alog.error(tag, text);

interface Film {
  /** On the phone. */
  path: string;
  /** The service's name for it, once it has arrived. */
  vid?: string | undefined;
}

/** The films of one challenge on their way to the service. */
export interface UploadAttempt {
  readonly lessonId: string;
  /** Names it among those that the phone keeps, and its result for the service. */
  readonly key: string;
  films: Film[];
  /** The result, until the service has answered it. */
  outcome?: ChallengeOutcome | undefined;
  /** The service's stamp of the result; none before that. */
  timeStamp?: string | undefined;
  /** Outlives the app. */
  isKept: boolean;
  /** Waits for another connection, or the next start of the app. */
  hasFailed: boolean;
  /** The service is being told which films it has. */
  isPosting?: boolean;
}

interface PostOptions {
  /** Settled when no film is still being made: the result does not wait for them. */
  lateFilms?: Promise<void> | undefined;
  beforeRetry?: (() => Promise<unknown>) | undefined;
}

const isWaiting = ({ vid }: Film) => vid === undefined;
/** The phone may name one film by several paths. */
const areSame = (path: string, other: string) => basename(path) === basename(other);

/**
 * Sends what a learner's challenges leave: their results, then their films in the background, one at
 * a time. What the phone keeps of it goes on when she is back.
 */
export class VideoUploadManager {
  private static readonly ofLearner = new OfLearner(
    () => new VideoUploadManager(),
    (manager) => manager.end(),
  );

  /** That of whoever is here. */
  static get instance(): VideoUploadManager {
    return VideoUploadManager.ofLearner.value;
  }

  private readonly store = learnerStore();
  private readonly isHere = watchLearner();
  private readonly scores = knownScores.value;
  private readonly events = VideoUploadPlugin.instance.eventStream.listen(
    (event) => this.onEvent(event),
    (error) => logError(textOf(error)),
  );
  private readonly connections = ReachabilityPlugin.instance.whenConnected(() => this.tryAgain());
  private attempts: UploadAttempt[] = [];
  /** One for each page that may show a lesson's films. */
  private readonly holds = new Set<{ lessonId: string }>();
  /** Lessons whose films the service has. */
  private readonly arrived = new Set<string>();
  private current: UploadAttempt | undefined;
  /** How many connections there had been when the upload began. */
  private knownConnections = 0;
  /** A step that was stopped must not go on when its attempt is current again. */
  private steps = 0;
  private signature: { signature: string; userKey: string } | undefined;

  private constructor() {}

  /** Goes on with what the last run of the app has left, and with that of whoever signs in. */
  static checkChallengeDelay(): void {
    const goOn = () => void VideoUploadManager.instance.restore();
    Timer.once(startDelay, () => {
      void UserAccountManager.instance.loginStatusReady.promise.then(goOn);
      NotificationCenter.instance.addObserverForName("loginStatusChange", goOn);
    });
  }

  /** For a dialogue that begins. */
  open(lessonId: string): UploadAttempt {
    const key = prefix + crypto.randomUUID();
    const attempt = { lessonId, key, films: [], isKept: false, hasFailed: false };
    this.attempts.push(attempt);
    return attempt;
  }

  addVideo(attempt: UploadAttempt, path: string): void {
    attempt.films.push({ path });
    info(`video count :${attempt.films.length}`);
    if (attempt.isKept) void this.save(attempt);
    void this.advance();
  }

  /** For a dialogue that was given up. */
  drop(attempt: UploadAttempt): void {
    void this.forget(attempt);
    this.attempts = this.attempts.filter((each) => each !== attempt);
    void this.clear(attempt.lessonId);
    if (this.current !== attempt) return;
    this.stopHost();
    void this.advance();
  }

  /** From now on the result outlives the app, which posts it at its next start at the latest. */
  async keepResult(attempt: UploadAttempt, outcome: ChallengeOutcome): Promise<void> {
    attempt.outcome = outcome;
    attempt.isKept = true;
    await this.save(attempt);
  }

  /**
   * Posts the result of a dialogue until the service has answered, also when the page has gone
   * meanwhile; the films follow. Undefined when the service refuses it, or the learner leaves.
   */
  async postResult(
    attempt: UploadAttempt,
    outcome: ChallengeOutcome,
    { lateFilms, beforeRetry }: PostOptions = {},
  ): Promise<ChallengeResult | undefined> {
    await this.keepResult(attempt, outcome);
    const filmsMoved = Promise.resolve(lateFilms).then(() => this.moveFilms(attempt, outcome));
    if (!lateFilms) await filmsMoved;
    return this.post(attempt, outcome, { lateFilms: filmsMoved, beforeRetry });
  }

  private async post(
    attempt: UploadAttempt,
    outcome: ChallengeOutcome,
    { lateFilms, beforeRetry }: PostOptions = {},
  ): Promise<ChallengeResult | undefined> {
    if (!this.isHere()) return undefined;
    const reply = await sendUntilAnswered(
      // Who has earned a red packet sees it, though the first reply got lost.
      () => postChallenge(outcome, { "x-request-id": attempt.key }),
      async () => {
        await beforeRetry?.();
        return this.isHere();
      },
    );
    if (!reply || !this.isHere()) return undefined;
    const stamp = readReply(reply, ({ timestamp }) => ({ timeStamp: asText(timestamp) ?? "" }));
    if (typeof stamp === "string") {
      this.drop(attempt);
      return undefined;
    }
    NotificationCenter.instance.postNotificationWithName("challengePassed");
    // With its stamp the films go out as they are.
    await lateFilms;
    Object.assign(attempt, stamp, { outcome: undefined });
    await this.save(attempt);
    const result = await readResult(reply, outcome);
    void this.settle(attempt, outcome);
    return result;
  }

  /**
   * The lesson's films stay on the phone until the returned function is called, and longer if the
   * service does not have them yet.
   */
  holdFilms(lessonId: string): () => void {
    const hold = { lessonId };
    this.holds.add(hold);
    return () => {
      this.holds.delete(hold);
      void this.clear(lessonId);
    };
  }

  /** The service has the films of the lesson's best challenge. */
  noteArrived(lessonId: string): void {
    this.arrived.add(lessonId);
  }

  private async clear(lessonId: string): Promise<void> {
    const mayGo = () =>
      this.isHere() &&
      this.arrived.has(lessonId) &&
      ![...this.holds, ...this.attempts].some((each) => each.lessonId === lessonId);
    if (!mayGo()) return;
    try {
      // The last run of the app may have left some that are still to be sent.
      await this.restore();
      for (const path of await keptFilms(lessonId)) if (mayGo()) await files.delete(path);
    } catch (error) {
      logError(textOf(error));
    }
  }

  /** What has not been sent waits on the phone. */
  end(): void {
    this.events.cancel();
    this.connections.cancel();
    this.stopHost();
  }

  /** Goes on with what the phone has kept. */
  async restore(): Promise<void> {
    const store = await this.store;
    const known = new Set(this.attempts.map(({ key }) => key));
    const keys = store.keys().filter((key) => key.startsWith(prefix) && !known.has(key));
    const left = keys.flatMap((key) => readAttempt(key, store.getString(key)) ?? []);
    this.attempts.push(...left);
    for (const attempt of left) {
      if (attempt.outcome) void this.post(attempt, attempt.outcome);
    }
    void this.advance();
  }

  /** The films of a challenge that is as good as the best one outlive the app. */
  private async settle(attempt: UploadAttempt, outcome: ChallengeOutcome): Promise<void> {
    const { lessonId, timeStamp, films } = attempt;
    if (!this.isThere(attempt)) return;
    if (films.length === 0) return this.drop(attempt);
    info(`set time stamp ${timeStamp},useSubtitle:${outcome.use_subtitle},score:${outcome.score}`);
    attempt.isKept = this.isBest(outcome) ?? outcome.use_subtitle === 0;
    if (attempt.isKept) {
      const others = this.attempts.filter((each) => each.lessonId === lessonId && each !== attempt);
      for (const each of others) if (each.timeStamp !== undefined) this.drop(each);
      await this.save(attempt);
    } else {
      await this.forget(attempt);
    }
    void this.advance();
  }

  /** Whether nothing has put an end to it meanwhile. */
  private isThere(attempt: UploadAttempt): boolean {
    return this.isHere() && this.attempts.includes(attempt);
  }

  /** Whether it is as good as the learner's best one; undefined while that is not known. */
  private isBest(outcome: ChallengeOutcome): boolean | undefined {
    const known = this.scores.get(outcome.lesson_id);
    return known === undefined ? undefined : rankOfOutcome(outcome) >= known;
  }

  /** The phone keeps the films of one dialogue of a lesson: the best, answered or not. */
  private deservesFilms(outcome: ChallengeOutcome): boolean {
    const isBetter = ({ outcome: other }: UploadAttempt) =>
      other?.lesson_id === outcome.lesson_id && rankOfOutcome(other) > rankOfOutcome(outcome);
    return (this.isBest(outcome) ?? true) && !this.attempts.some(isBetter);
  }

  /** The phone's recorder drops its films when the next dialogue begins. */
  private async moveFilms(attempt: UploadAttempt, outcome: ChallengeOutcome): Promise<void> {
    const { lessonId, films } = attempt;
    if (!this.isThere(attempt) || films.length === 0 || !this.deservesFilms(outcome)) return;
    if (this.current === attempt) this.stopHost();
    try {
      await VideoUploadPlugin.instance.callMethodWithParams("moveVideo4Upload", { lessonId });
      this.arrived.delete(lessonId);
      const kept = await keptFilms(lessonId);
      for (const film of films) {
        film.path = kept.find((path) => areSame(path, film.path)) ?? film.path;
      }
      await this.save(attempt);
      info(`move lesson ${lessonId} videos done.`);
    } catch (error) {
      logError(textOf(error));
    }
  }

  private tryAgain(): void {
    for (const attempt of this.attempts) attempt.hasFailed = false;
    void this.advance();
  }

  /** Starts the next upload, and posts what is complete. */
  private async advance(): Promise<void> {
    if (!this.isHere()) return;
    for (const each of this.attempts.filter(isComplete)) void this.postVideos(each);
    const attempt = this.attempts.find(isDue);
    const path = attempt?.films.find(isWaiting)?.path;
    if (this.current || !attempt || path === undefined) return;
    this.current = attempt;
    const step = ++this.steps;
    const isCurrent = () => this.current === attempt && this.steps === step;
    const params = this.signature ?? (await fetchUploadParams(isCurrent));
    if (!isCurrent()) return;
    if (typeof params === "string") {
      // Whatever comes next tries again.
      this.current = undefined;
      return;
    }
    this.signature = params;
    this.knownConnections = ReachabilityPlugin.instance.connections;
    info(`start upload:${path}`);
    try {
      await VideoUploadPlugin.instance.callMethodWithParams("uploadVideo", { path, ...params });
    } catch (error) {
      logError(textOf(error));
      if (isCurrent()) this.onEvent({ event: "uploadFailed" });
    }
  }

  private async postVideos(attempt: UploadAttempt): Promise<void> {
    attempt.isPosting = true;
    const { lessonId, timeStamp = "", films } = attempt;
    const ids = films.flatMap(({ vid }) => vid ?? []);
    const reply = await sendUntilAnswered(
      () => postChallengeVideos(lessonId, timeStamp, ids),
      () => this.isThere(attempt),
    );
    if (!reply || !this.isThere(attempt)) return;
    info(`post ${lessonId} vids done : ${timeStamp}`);
    if (reply.code === 0) this.noteArrived(lessonId);
    this.drop(attempt);
  }

  private onEvent(event: VideoUploadEvent): void {
    const attempt = this.current;
    if (!attempt) return;
    if (event.event === "uploadFailed") {
      logError("upload failed!!!");
      this.current = undefined;
      // It may have failed for want of a connection that is there by now.
      attempt.hasFailed = this.knownConnections === ReachabilityPlugin.instance.connections;
      // It may have run out.
      this.signature = undefined;
      void this.dropLost(attempt);
    } else {
      const { path, vid } = event;
      info(`upload done ${path} -> ${vid}`);
      const film = attempt.films.find((each) => isWaiting(each) && areSame(each.path, path));
      // An upload that was stopped may have come to its end.
      if (!film) return;
      this.current = undefined;
      film.vid = vid;
      if (attempt.isKept) void this.save(attempt);
    }
    void this.advance();
  }

  /** A film that the phone no longer has can never be sent. Its result still counts. */
  private async dropLost(attempt: UploadAttempt): Promise<void> {
    const path = attempt.films.find(isWaiting)?.path;
    if (attempt.timeStamp === undefined || path === undefined) return;
    if (!(await files.exists(path))) this.drop(attempt);
  }

  private stopHost(): void {
    if (!this.current) return;
    this.current = undefined;
    void VideoUploadPlugin.instance.callMethodWithParams("stopUpload", {});
  }

  private async save(attempt: UploadAttempt): Promise<void> {
    // A late film brings back none that was dropped.
    if (!this.attempts.includes(attempt)) return;
    const { key, lessonId, films, outcome, timeStamp } = attempt;
    const text = JSON.stringify({ lessonId, films, outcome, timeStamp });
    await (await this.store).setString(key, text);
  }

  private async forget({ key }: UploadAttempt): Promise<void> {
    (await this.store).remove(key);
  }
}

const rankOfOutcome = ({ score = 0, use_subtitle }: ChallengeOutcome) =>
  rankOf(score, use_subtitle === 1);

/** The films that the phone keeps of a lesson's best challenge. */
export async function keptFilms(lessonId: string): Promise<string[]> {
  const { callMethodWithParams: askHost } = VideoUploadPlugin.instance;
  return (await askHost("getVideosByLesson", { lessonId })) ?? [];
}

function isComplete({ films, timeStamp, isPosting }: UploadAttempt): boolean {
  return !isPosting && timeStamp !== undefined && films.length > 0 && !films.some(isWaiting);
}

function isDue({ films, timeStamp, hasFailed }: UploadAttempt): boolean {
  if (hasFailed || !films.some(isWaiting)) return false;
  return (
    timeStamp !== undefined || (films.length >= manyClips && FileDownloadUtils.instance.isIdle)
  );
}

function readAttempt(key: string, text = ""): UploadAttempt | undefined {
  try {
    const json = parseJson(text);
    const lessonId = isMap(json) && asText(json.lessonId);
    if (!lessonId) return undefined;
    return {
      lessonId,
      key,
      films: asList(json.films ?? json.videos, readFilm) ?? [],
      outcome: isMap(json.outcome) ? (json.outcome as unknown as ChallengeOutcome) : undefined,
      timeStamp: asText(json.timeStamp),
      isKept: true,
      hasFailed: false,
    };
  } catch {
    return undefined;
  }
}

/** Earlier versions have left only its path or its id. */
function readFilm(json: unknown): Film {
  if (isMap(json)) return { path: asText(json.path) ?? "", vid: asText(json.vid) };
  const text = asText(json) ?? "";
  return text.includes("/") ? { path: text } : { path: "", vid: text };
}
