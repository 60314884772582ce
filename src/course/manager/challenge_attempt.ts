import type { DuetRecordEvent } from "@/channels/duet_record";
import type { ChallengeOutcome } from "@/channels/service/challenge";
import { QZToast } from "@/common/component/toast";
import { LessonType } from "@/common/model/lesson_types";
import { DuetRecordPlugin } from "@/common/plugin/duet_record_plugin";
import { sendUntilAnswered } from "@/common/util/send_until_answered";
import type { DuetChallengeScheduler } from "@/course/manager/duet_challenge_scheduler";
import { type UploadAttempt, VideoUploadManager } from "@/course/manager/video_upload_manager";
import type { ChallengeNode } from "@/course/model/challenge_detail";
import type { ClipKind } from "@/course/model/challenge_types";
import { isWellRead, RecordSentenceLevel, type SpeechResult } from "@/course/model/speech_result";
import { RecorderPlugin } from "@/course/plugin/recorder_plugin";
import { askRecorder } from "@/course/util/ask_recorder";
import { postChallenge, readResult } from "@/course/util/challenge_api";
import { hasNetwork, NetworkWait } from "@/course/util/network_wait";
import { signalTurn } from "@/course/util/turn_signal";
import { Alog } from "@/packages/zr_alog/alog";
import { Completer } from "@/toolkit/completer";
import { platform } from "@/toolkit/platform";
import type { Subscription } from "@/toolkit/stream";
import { textOf } from "@/toolkit/text_of";
import { Timer, wait, within } from "@/toolkit/timer";

const tag = "duet_challenge";
const badScoreColor = 0xffe82424;
/** The task of the lesson goes so long before the teacher's first line comes. */
const infoLead = 2000;
const resumePause = 200;
const mostFailures = 3;
/** How long the recorder may take for a film, or tell nothing. */
const filmPatience = 10_000;
const notPosted = "网络错误";

const askHost = DuetRecordPlugin.instance.callMethodWithParams;

type Check = () => boolean;

/** What an attempt needs of its page. */
type Stage = Pick<
  DuetChallengeScheduler,
  | "bottomPanelKey"
  | "context"
  | "countDownKey"
  | "detail"
  | "ending"
  | "fail"
  | "findClip"
  | "isPaused"
  | "leaveWith"
  | "lessonId"
  | "pathsOf"
  | "show"
  | "showInfo"
  | "subtitleKey"
  | "tipsOn"
  | "tracker"
  | "uncovered"
>;

/** One run through the dialogue, from the count-down to its result. */
export class ChallengeAttempt {
  /** The films so far, in the order of the dialogue. */
  readonly clips: string[] = [];
  /** Who sees an English line only practises. */
  isPractice = false;
  lastLevel: RecordSentenceLevel | undefined;
  /** Whether the learner speaks, or her speech is being scored. */
  isRecording = false;
  /** Whether the last line has been said: the films stay, and go to the service. */
  isSpoken = false;

  private readonly uploads = VideoUploadManager.instance;
  private readonly upload: UploadAttempt;
  private readonly path: ChallengeNode[];
  /** Of the lines that were read well. */
  private readonly scores: number[] = [];
  private lastScore = 0;
  private node: ChallengeNode | undefined;
  private kind: ClipKind = "opening";
  /** Whoever waits for something goes on only if no move has come between. */
  private moves = 0;
  private isFilming = false;
  private readonly ended = new Completer();
  private isClipReady = false;
  /** The clip was ready during a pause. */
  private missedClip = false;
  private isLineDone = false;
  /** Whether the recorder has handed over the take. */
  private takeKept = new Completer();
  /** So many films are being made. */
  private filmsDue = 0;
  private isPosted = false;
  /** No film is waited for any more. */
  private readonly filmed = new Completer();
  private filmWait: Timer | undefined;
  /** What the recorder still makes after the page has gone. */
  private lateEvents: Subscription | undefined;
  private isPhoneFull = false;
  private isStoppedByPause = false;
  private timers: Timer[] = [];
  private stopSignal = () => {};
  private failures = 0;
  private networkWait: NetworkWait | undefined;

  constructor(private readonly page: Stage) {
    this.upload = this.uploads.open(page.lessonId);
    this.path = page.detail?.path ?? [];
    this.node = this.path[0];
  }

  private get isEnded(): boolean {
    return this.ended.isCompleted;
  }

  /** Counts the good lines, so that a line that is tried again keeps its number. */
  get sentenceId(): string {
    return String(this.scores.length);
  }

  get finalScore(): number {
    const sum = this.scores.reduce((all, score) => all + score, 0);
    return Math.round(sum / Math.max(this.scores.length, 1));
  }

  async begin(): Promise<void> {
    await askRecorder("clearCache", {});
    if (this.isEnded) return;
    await this.page.countDownKey.state?.startCountDown();
    await this.page.uncovered;
    if (this.isEnded) return;
    this.page.isPaused = false;
    this.page.show("started");
    this.isFilming = true;
    this.isClipReady = true;
    this.film();
  }

  take(event: DuetRecordEvent): void {
    if (!this.isFilming || this.isEnded) return;
    void Alog.info(tag, `_onEvent ${event.event}:${this.kind},${this.node?.key}`);
    switch (event.event) {
      case "recorderInited":
        this.onClipReady();
        break;
      case "recordDone":
        this.onClipEnd();
        break;
      case "copyDone": {
        const { videoPath, audioPath } = event;
        void this.makeFilm({ videoPath, audioPath });
        this.takeKept.complete();
        break;
      }
      case "previewDone":
        if (this.node?.next === undefined) void this.postFailure();
        else void this.moveTo(this.node.next, "follow");
        break;
      case "compileDone":
        this.addFilm(event.path);
        break;
    }
  }

  async pause(): Promise<void> {
    const { isRecording } = DuetRecordPlugin.instance;
    for (const timer of this.timers) timer.rest();
    if (this.kind === "feedback") {
      await askRecorder("stopPreview", {});
    } else if (this.kind === "follow") {
      if (isRecording) await askRecorder("stopRecord", {});
      this.page.bottomPanelKey.state?.pauseAll();
      RecorderPlugin.instance.endRecording();
    } else if (isRecording) {
      this.isStoppedByPause = true;
      await askRecorder("stopRecord", {});
    }
  }

  resume(): void {
    if (this.missedClip) return this.onClipReady();
    if (!this.isClipReady) return;
    for (const timer of this.timers) timer.goOn();
    if (this.kind === "feedback") {
      void askRecorder("previewVideo", {});
    } else if (this.kind === "follow") {
      if (!this.isLineDone) void this.giveUpLine();
    } else if (this.isStoppedByPause) {
      this.isStoppedByPause = false;
      void askRecorder("startRecord", {});
    }
  }

  /** Who has said all her lines has earned the result; if the page goes, her last films follow. */
  leave(): void {
    if (this.isSpoken && !this.filmed.isCompleted) {
      const { onEventStream } = DuetRecordPlugin.instance;
      this.lateEvents = onEventStream.listen((event) => this.takeLate(event));
    }
    this.end();
  }

  private takeLate(event: DuetRecordEvent): void {
    if (event.event === "compileDone") this.addFilm(event.path);
    // The next dialogue drops the films of this one.
    else if (event.event === "recorderInited") this.endFilms();
  }

  /** Nothing late moves the dialogue any more. */
  end(): void {
    if (this.isEnded) return;
    if (this.isSpoken && !this.lateEvents) this.endFilms();
    // Who leaves the page may leave the app next.
    else if (this.isSpoken) void this.postResult();
    this.ended.complete();
    this.page.countDownKey.state?.stop();
    this.endTimers();
    this.stopSignal();
    this.networkWait?.end();
    if (this.isRecording) RecorderPlugin.instance.cancelRecording();
    // A result takes the films with it.
    if (!this.isSpoken) this.uploads.drop(this.upload);
  }

  private here(): Check {
    const { moves } = this;
    return () => !this.isEnded && moves === this.moves;
  }

  private async moveTo(key: string, kind: ClipKind): Promise<void> {
    this.moves++;
    const isHere = this.here();
    const node = this.page.detail?.nodes.get(key);
    if (!node || (kind === "follow" && !node.line)) return this.refuseData(key);
    this.node = node;
    this.kind = kind;
    this.isClipReady = false;
    this.missedClip = false;
    this.isLineDone = false;
    this.isRecording = false;
    this.clearSubtitle();
    const isThere = await this.page.findClip(node);
    if (!isHere()) return;
    if (isThere) void askRecorder("changeResource", this.page.pathsOf(node));
    else this.refuseData(key);
  }

  private refuseData(key: string | undefined): void {
    void Alog.error(tag, `lesson ${this.page.lessonId} node ${key} null data`);
    void this.page.leaveWith("课程数据解析出错", 3000);
  }

  private onClipReady(): void {
    this.missedClip = this.page.isPaused;
    if (this.page.isPaused) return;
    this.isClipReady = true;
    if (this.kind === "follow") this.startTurn();
    else if (this.kind === "feedback") void askRecorder("previewVideo", {});
    else this.film();
  }

  private onClipEnd(): void {
    DuetRecordPlugin.instance.isRecording = false;
    if (this.kind === "opening" || this.kind === "guide") void this.keepTake();
    this.clearSubtitle();
    RecorderPlugin.instance.endRecording();
  }

  /** A phone that cannot keep it costs the learner her film, not the dialogue. */
  private async keepTake(sound: { audioPath?: string } = {}): Promise<void> {
    const isHere = this.here();
    const kept = (this.takeKept = new Completer());
    const command = askHost("copyVideoAndAudio", sound);
    void this.hasRoom(command).then((isKept) => isKept || kept.complete());
    await within(filmPatience, kept.promise).catch(() => {});
    if (isHere()) this.onTakeEnd();
  }

  private async makeFilm(take: { videoPath: string; audioPath: string }): Promise<void> {
    this.filmsDue++;
    if (await this.hasRoom(askHost("mergeResource", take))) return;
    this.filmsDue--;
    this.awaitFilms();
  }

  /** Whether the recorder could write what it was asked for. */
  private async hasRoom(command: Promise<unknown>): Promise<boolean> {
    try {
      await command;
      return true;
    } catch (error) {
      void Alog.error(tag, textOf(error));
      // The next lines would say it again.
      if (!this.isPhoneFull && !this.isEnded) QZToast.showErrorToast("手机存储空间不足");
      this.isPhoneFull = true;
      return false;
    }
  }

  /** The result waits for the films that are being made, but not for one that never comes. */
  private awaitFilms(): void {
    if (!this.isSpoken || this.filmed.isCompleted) return;
    this.filmWait?.cancel();
    if (this.filmsDue === 0) this.endFilms();
    else this.filmWait = Timer.once(filmPatience, () => this.endFilms());
  }

  private endFilms(): void {
    this.filmWait?.cancel();
    this.lateEvents?.cancel();
    this.filmed.complete();
    if (!this.isPosted) void this.postResult();
  }

  /** Moves on by the way without a mistake. */
  private onTakeEnd(): void {
    const { replay } = this.page.ending;
    const [first] = this.clips;
    if (first && this.clips.length === this.path.length - 2) replay.showStill(first);
    this.clearSubtitle();
    const { key, next, good, line } = this.node ?? {};
    const follower = this.kind === "follow" ? good : next;
    if (follower === undefined) {
      this.isSpoken = true;
      void this.uploads.keepResult(this.upload, this.success);
      this.page.show("finished");
      return this.awaitFilms();
    }
    if (!line) this.refuseData(key);
    else void this.moveTo(follower, this.kind === "follow" ? "guide" : "follow");
  }

  /** The teacher speaks. */
  private film(): void {
    void askRecorder("startRecord", {});
    this.endTimers();
    const { start = 0, english, chinese } = this.node?.line ?? {};
    if (!this.node?.line || start < 0) return;
    const showLine = () => {
      if (this.page.tipsOn) this.page.subtitleKey.state?.setText(english, chinese, true);
    };
    this.timers.push(Timer.once(start, showLine));
    const hideInfo = () => this.page.showInfo("none");
    this.timers.push(Timer.once(Math.max(start - infoLead, 0), hideInfo));
  }

  private startTurn(): void {
    const isHere = this.here();
    this.isRecording = true;
    this.page.bottomPanelKey.state?.setVisible(false, { forceSet: true });
    this.stopSignal = signalTurn(() => {
      if (isHere() && !this.page.isPaused) this.record(isHere);
    });
  }

  private record(isHere: Check): void {
    const { node, page } = this;
    if (!node?.line) return;
    const { english, chinese, start = 0, end = 0 } = node.line;
    page.subtitleKey.state?.setText(english, chinese, false);
    page.bottomPanelKey.state?.switch2Mode("recordEffect", { duration: end - start });
    void askRecorder("startRecord", {});
    RecorderPlugin.instance.startSentenceRecording({
      lessonId: page.lessonId,
      videoId: node.videoName,
      lessonType: LessonType.challengeType,
      subtitle: node.line,
      save2File: true,
      onResult: (result) => void this.onScored(result, isHere),
      onFailure: (error) => void this.onNotScored(error, isHere),
    });
  }

  private async onScored({ score, level }: SpeechResult, isHere: Check): Promise<void> {
    void Alog.info(tag, `record done ${RecordSentenceLevel[level]},${score}`);
    this.isRecording = false;
    this.page.tracker?.onChallengeReadFollow(this.sentenceId, { score, level });
    if (!isHere()) return;
    this.lastLevel = level;
    this.lastScore = score;
    if (this.page.isPaused) return;
    this.failures = 0;
    const isGood = isWellRead(level);
    const scoreColor = isGood ? undefined : badScoreColor;
    this.page.bottomPanelKey.state?.switch2Mode("scoreEffect", { score, scoreColor });
    await askRecorder("stopRecord", {});
    if (!isHere()) return;
    if (!isGood) return this.takeBadBranch();
    this.isLineDone = true;
    this.scores.push(score);
    if (platform.isIOS) {
      const audioPath = await RecorderPlugin.instance
        .saveCurrentAudio2File()
        .catch(() => undefined);
      void this.keepTake(audioPath === undefined ? {} : { audioPath });
    } else {
      void this.keepTake();
    }
  }

  /** Without a network nothing can be scored: the line is read again once there is one. */
  private async onNotScored(error: Error, isHere: Check): Promise<void> {
    void Alog.error(tag, `record error:${textOf(error)}`);
    this.isRecording = false;
    this.page.tracker?.onChallengeReadFollow(this.sentenceId);
    if (!isHere()) return;
    // Who looks for a network outside the app gives up nothing.
    this.isLineDone = true;
    await askRecorder("stopRecord", {});
    await this.dropTake();
    if (!isHere() || !(await this.mayRetry("语音识别出错")) || !isHere()) return;
    this.page.bottomPanelKey.state?.switch2Mode("none");
    if (this.node) void this.moveTo(this.node.key, "follow");
  }

  /** A line that was interrupted counts as a bad one. */
  private async giveUpLine(): Promise<void> {
    this.moves++;
    const isHere = this.here();
    this.lastLevel = undefined;
    this.lastScore = 0;
    this.page.bottomPanelKey.state?.switch2Mode("none");
    await wait(resumePause);
    if (isHere()) await this.takeBadBranch();
  }

  private async takeBadBranch(): Promise<void> {
    const isHere = this.here();
    await this.dropTake();
    if (!isHere()) return;
    const { key, bad } = this.node ?? {};
    if (bad === undefined) this.refuseData(key);
    else void this.moveTo(bad, "feedback");
  }

  private async dropTake(): Promise<void> {
    if (platform.isIOS) RecorderPlugin.instance.deleteCurrentAudio();
    else await askRecorder("clearVideoFragment", {});
  }

  private addFilm(path: string): void {
    if (this.filmed.isCompleted) return;
    this.uploads.addVideo(this.upload, path);
    this.clips.push(path);
    this.filmsDue--;
    this.awaitFilms();
  }

  /** The learner is not kept waiting for ever: the result also arrives without its page. */
  private async postResult(): Promise<void> {
    this.isPosted = true;
    this.failures = 0;
    const posted = this.uploads.postResult(this.upload, this.success, {
      lateFilms: this.filmed.isCompleted ? undefined : this.filmed.promise,
      beforeRetry: () => this.mayRetry(notPosted),
    });
    const result = (await Promise.race([posted, this.ended.promise])) ?? undefined;
    this.page.tracker?.onEndChallenge("finished", this.sentenceId, result?.redPackets);
    if (this.isEnded) return;
    if (result) this.page.ending.begin(result, this);
    else void this.page.leaveWith(notPosted);
  }

  private async postFailure(): Promise<void> {
    // A pause no longer shows the comment again.
    this.isClipReady = false;
    this.failures = 0;
    this.page.tracker?.onEndChallenge("failed", this.sentenceId);
    const outcome: ChallengeOutcome = { ...this.outcome, status: 1 };
    const send = () => postChallenge(outcome);
    const reply = await sendUntilAnswered(send, () => this.mayRetry(notPosted));
    const result = reply && (await readResult(reply, outcome));
    if (this.isEnded) return;
    if (result) this.page.fail(result, this.lastScore);
    else void this.page.leaveWith(notPosted);
  }

  private get success(): ChallengeOutcome {
    return { ...this.outcome, status: 0, score: this.finalScore, vids: [] };
  }

  private get outcome(): Pick<ChallengeOutcome, "lesson_id" | "use_subtitle"> {
    return { lesson_id: this.page.lessonId, use_subtitle: this.isPractice ? 1 : 0 };
  }

  /** After so many failures with a network there, the page goes. */
  private async mayRetry(text: string): Promise<boolean> {
    const isConnected = await hasNetwork();
    if (this.isEnded) return false;
    if (isConnected && ++this.failures === mostFailures) {
      void this.page.leaveWith(text);
      return false;
    }
    this.networkWait = new NetworkWait(this.page.context);
    await this.networkWait.run();
    return !this.isEnded;
  }

  private clearSubtitle(): void {
    this.page.subtitleKey.state?.setText(undefined, undefined, false);
  }

  private endTimers(): void {
    for (const timer of this.timers.splice(0)) timer.cancel();
  }
}
