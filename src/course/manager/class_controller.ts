import { VideoPlayManager } from "@/common/manager/video_play_manager";
import { learnerStore } from "@/common/util/learner";
import type { ClassFilm } from "@/course/manager/class_film";
import { ClassProgressManager } from "@/course/manager/class_progress_manager";
import { CourseManager } from "@/course/manager/course_manager";
import { RecordSentenceLevel } from "@/course/model/speech_result";
import { VideoPosition } from "@/course/model/video";
import { RecorderPlugin } from "@/course/plugin/recorder_plugin";
import {
  ChangeEnterFromAction,
  ChangePlayerAction,
  ChangeSentenceIndexAction,
  EndClassAction,
  FollowReadAction,
  FollowReadResultAction,
  JumpToPlayVideoAction,
  ListenAgainAction,
  NextAction,
  ReadAgainAction,
  SeekToPlayVideoAction,
  StartRecordAction,
} from "@/course/redux/action/enhance_class_action";
import { createEnhanceClassStore } from "@/course/redux/enhance_class_store";
import type {
  ClassStart,
  Cover,
  EnhanceClassState,
  PlayerFields,
} from "@/course/redux/state/enhance_class_state";
import { ClassEvents } from "@/course/util/class_events";
import { signalTurn } from "@/course/util/turn_signal";
import type { Store } from "@/packages/kw_redux/store";
import { Alog } from "@/packages/zr_alog/alog";
import { Live } from "@/toolkit/live";
import type { LifecycleState } from "@/toolkit/platform_channel";
import type { Subscription } from "@/toolkit/stream";
import { Timer } from "@/toolkit/timer";

/** The film tells its position every half second: so near the learner's turn it is asked. */
const nearTurn = 600;
const afterTurn = 50;
const panelEntrance = 300;
const scoringWait = 1500;
/** The recorder has told a score by then, if it tells one at all. */
const scorePatience = 13_000;
/** How long a score stays at least, and how long after a clip that was over already. */
const scoreStay = 1500;
const scoreStayAlone = 2000;

const infoLog = (text: string) => void Alog.info("QZClass", text);

/** What the rules need of the film. */
export type Film = Pick<
  ClassFilm,
  "play" | "setResting" | "lookAtPosition" | "position" | "duration" | "onProgress" | "onComplete"
>;

/** The rules of a lesson: when its film plays and rests, when the learner reads, and what follows. */
export class ClassController {
  readonly store: Store<EnhanceClassState>;
  readonly events = new ClassEvents(() => this.state);
  /** Where the film is, and where its bar ends. */
  readonly progress = new Live({ time: 0, total: 0 });
  /** The lesson is over and its challenge comes next. */
  onChallenge: () => void = () => {};
  /** Of whoever opened the lesson, which may end with her stay. */
  private readonly records = learnerStore();
  private readonly changes: Subscription;
  private seen: EnhanceClassState | undefined;
  /** They end when the lesson moves on. */
  private timers: Timer[] = [];
  private look: Timer | undefined;
  private stopSignal = () => {};
  private scoreSeenAt = 0;
  private networkCheck: Promise<boolean> | undefined;
  private isEndTold = false;
  private owesChallenge = false;
  private hasLeft = false;
  private isDisposed = false;

  /** `ask` has the learner say whether films may play on mobile data. */
  constructor(
    start: ClassStart,
    private readonly film: Film,
    private readonly ask: () => Promise<boolean>,
  ) {
    film.onProgress = (position) => this.onProgress(position);
    film.onComplete = () => this.onComplete();
    this.store = createEnhanceClassStore(start);
    this.changes = this.store.onChange.listen((state) => this.follow(state));
    this.follow(this.state);
  }

  get state(): EnhanceClassState {
    return this.store.state;
  }

  dispose(): void {
    // Pages are also closed from outside, as at the end of a session.
    if (!this.hasLeft) this.events.end();
    void this.recordProgress();
    this.isDisposed = true;
    this.changes.cancel();
    this.endTimers();
    RecorderPlugin.instance.cancelRecording();
  }

  change(changes: Partial<PlayerFields>): void {
    this.store.dispatch(new ChangePlayerAction(changes));
  }

  /** What lies over the lesson has it rest; it goes on by itself, unless it was paused before. */
  cover(cover: Cover, isThere: boolean): void {
    const others = this.state.covers.filter((each) => each !== cover);
    this.change({ covers: isThere ? [...others, cover] : others });
  }

  async coverWhile<T>(cover: Cover, show: () => Promise<T>): Promise<T> {
    this.cover(cover, true);
    try {
      return await show();
    } finally {
      this.cover(cover, false);
    }
  }

  pause(isPaused: boolean): void {
    this.change({ isPaused });
    this.events.report("learn_pause");
    // Without a network the challenge has not come.
    if (!isPaused && this.state.isChallengeNext) this.leadOn();
  }

  seekTo(milliseconds: number): void {
    this.store.dispatch(new SeekToPlayVideoAction(milliseconds));
  }

  goToSentence(index: number, fromSentenceList = false): void {
    this.store.dispatch(new ChangeSentenceIndexAction(index, fromSentenceList));
    infoLog("用户点击，发送ChangeSentenceIndexAction");
  }

  /** Answers false where nothing follows. */
  goToNextSentence(): boolean {
    const { isLastVideo, subtitleIndex, lesson } = this.state;
    if (isLastVideo) return false;
    const next = subtitleIndex + 1;
    if (next === lesson.subtitleList.length) this.takeBranch();
    else this.goToSentence(next);
    return true;
  }

  goToPreviousSentence(): boolean {
    const { isLastVideo, subtitleIndex, lesson } = this.state;
    // A closing clip without a sentence follows the last one.
    const isClosing = isLastVideo && subtitleIndex < 0;
    const target = (isClosing ? lesson.subtitleList.length : subtitleIndex) - 1;
    if (target >= 0) this.goToSentence(target);
    return target >= 0;
  }

  listenAgain(): void {
    this.store.dispatch(new ListenAgainAction());
    this.events.report("learn_relisten");
    infoLog("上课状态: 发送重听action");
  }

  readAgain(): void {
    this.store.dispatch(new ReadAgainAction());
    infoLog("上课状态: 发送再读一遍action");
    this.events.report("learn_reread");
  }

  /** The learner does not want to read the sentence again. */
  goOnAfterScore(): void {
    this.events.report("learn_continue");
    infoLog("上课状态: 发送继续action");
    this.moveOn();
  }

  startAgain(): void {
    const videoKey = this.state.lesson.startVideoIndex;
    this.isEndTold = false;
    this.change({ areBarsVisible: false });
    this.store.dispatch(new JumpToPlayVideoAction(videoKey));
    this.events.start({ enterFrom: "re_learn" });
    infoLog(`重新开始上课, startVideoKey = ${videoKey}`);
  }

  /** The learner goes away from the lesson. What closes with her keeps its looks. */
  leave({ isClosing = false } = {}): void {
    this.hasLeft = true;
    this.events.end();
    void this.recordProgress();
    if (isClosing) this.cover("route", true);
    else this.change({ isPaused: true });
  }

  onLifecycle(lifecycle: LifecycleState): void {
    const { covers } = this.state;
    const isActive = !covers.includes("inactive");
    if (lifecycle === "resumed") {
      if (isActive) return;
      const wasAway = covers.includes("background");
      this.cover("inactive", false);
      this.cover("background", false);
      this.store.dispatch(new ChangeEnterFromAction("backstage"));
      this.events.returnToApp();
      if (wasAway) this.events.start({ enterFrom: "backstage" });
      return;
    }
    if (isActive) {
      void this.recordProgress();
      this.cover("inactive", true);
      this.giveUpReading(RecordSentenceLevel.bad);
    }
    if (lifecycle === "paused") {
      this.cover("background", true);
      this.events.end();
    }
  }

  /** Whether films may play on the connection that the phone has. */
  async checkNetwork(): Promise<void> {
    const check = VideoPlayManager.instance.autoPlayVideo();
    this.networkCheck = check;
    const mustAsk = !(await check);
    // The connection may have changed meanwhile.
    if (check === this.networkCheck) this.change({ mustAsk });
  }

  /** Does what a new state asks for. */
  private follow(state: EnhanceClassState): void {
    const before = this.seen;
    this.seen = state;
    const { status, replay, videoId, startPlayTime } = state;
    const isMove = status !== before?.status;
    if (replay || isMove) this.endTimers();
    if (replay && videoId) {
      this.film.play(videoId, startPlayTime);
      const isSameFilm = videoId === before?.videoId;
      const total = isSameFilm ? this.progress.value.total : (this.totalOf(state) ?? 0);
      this.progress.value = { time: startPlayTime, total };
    }
    this.settle();
    if (isMove && before?.status === "FollowReading") RecorderPlugin.instance.cancelRecording();
    if (isMove && status === "FollowReading") {
      this.beginTurn(before?.status === "ScoreEnd" ? 0 : panelEntrance);
    }
    if (state.scoreResult !== before?.scoreResult) this.afterScore(state);
    if (this.owesChallenge && state.covers.length === 0) {
      this.owesChallenge = false;
      // What has gone may have been the choice of another sentence, which ends this timer.
      this.later(0, () => this.leadOn());
    }
  }

  /** Has the film play or rest as things are now. */
  private settle(): void {
    const { isResting, mustAsk } = this.state;
    this.film.setResting(isResting || mustAsk);
    if (mustAsk && !isResting) void this.askToPlay();
  }

  private later(delay: number, run: () => void): Timer {
    const timer = Timer.once(delay, run);
    this.timers.push(timer);
    return timer;
  }

  private endTimers(): void {
    for (const timer of this.timers.splice(0)) timer.cancel();
    this.stopSignal();
  }

  /** Where a clip's bar ends that does not run to the end of its film. */
  private totalOf({ isLastVideo, followReadStartTime }: EnhanceClassState): number | undefined {
    return isLastVideo ? undefined : followReadStartTime;
  }

  private onProgress(position: number): void {
    const { state } = this;
    const { followReadStartTime: start, classEndTime = Infinity } = state;
    const total = this.totalOf(state) ?? this.film.duration ?? 0;
    this.progress.value = { time: position, total };
    if (!this.networkCheck) void this.checkNetwork();
    if (state.isListenAgain && position >= classEndTime) this.change({ isPaused: true });
    if (state.isFilm || start === undefined || state.turn !== "ahead") return;
    const way = start - position;
    if (way <= 0) this.store.dispatch(new FollowReadAction());
    else if (way <= nearTurn && !this.look?.isActive) {
      this.look = this.later(way + afterTurn, () => this.film.lookAtPosition());
    }
  }

  private onComplete(): void {
    const { state } = this;
    this.change({ playCompleted: true });
    // Who has gone on from the last sentence meanwhile is not asked again.
    if (state.status !== "ClassEnd" && state.isFeedbackVideoId(state.videoId)) {
      this.afterFeedback(state);
      return;
    }
    // Who still reads or chooses is not interrupted.
    if (state.status === "FollowReading" || state.showsOptions) return;
    const missedTurn = state.turn === "ahead" && state.subtitle && !state.isFilm;
    if (missedTurn) this.store.dispatch(new FollowReadAction());
    else this.later(this.scoreSeenAt + scoreStay - performance.now(), () => this.moveOn());
  }

  private afterFeedback({ scoreResult }: EnhanceClassState): void {
    if (scoreResult?.level === RecordSentenceLevel.excellent) {
      this.events.report("learn_continue");
      infoLog("上课状态: 反馈模式，播完好反馈之后，直接往下走");
      this.moveOn();
    } else {
      infoLog("上课状态: 播完中、差反馈之后，自动开始录音");
      this.readAgain();
    }
  }

  /** After a clip or a score that asks nothing more of the learner. */
  private moveOn(): void {
    if (this.state.isLastVideo) this.endClass();
    else if (this.state.isInteractive) this.goToNextSentence();
    else this.takeBranch();
  }

  private takeBranch(): void {
    this.store.dispatch(new NextAction());
    if (this.state.status === "ClassEnd") this.endClass();
  }

  /** `stay` is how long the last score is still to be seen. */
  private endClass(stay?: number): void {
    if (!this.isEndTold) {
      this.isEndTold = true;
      CourseManager.instance.endClass(this.state.lesson.lessonId);
      infoLog("课程结束，引导弹窗");
    }
    this.store.dispatch(new EndClassAction());
    void this.recordProgress();
    if (!this.state.isChallengeNext) return;
    if (stay === undefined) this.leadOn();
    else this.later(stay, () => this.leadOn());
  }

  /** The challenge takes the place of the lesson, not of what lies over it. */
  private leadOn(): void {
    this.owesChallenge = this.state.covers.length > 0;
    if (!this.owesChallenge) this.onChallenge();
  }

  private beginTurn(wait: number): void {
    infoLog("上课状态: 跟读中");
    this.later(wait, () => (this.stopSignal = signalTurn(() => this.record())));
  }

  /** Goes on also while something lies over the lesson. */
  private record(): void {
    const { followReadDuration } = this.state;
    this.change({ turn: "recording" });
    this.store.dispatch(new StartRecordAction());
    infoLog("上课状态: 发送开始录音action");
    this.later(followReadDuration, () => RecorderPlugin.instance.endRecording());
    this.later(followReadDuration + scoringWait, () => this.change({ turn: "scoring" }));
    this.later(followReadDuration + scorePatience, () =>
      this.giveUpReading(RecordSentenceLevel.fail),
    );
  }

  private giveUpReading(level: RecordSentenceLevel): void {
    const { status, subtitle } = this.state;
    if (status !== "FollowReading") return;
    const { english, chinese } = subtitle ?? {};
    this.store.dispatch(
      new FollowReadResultAction({ score: 0, level, badWords: [], english, chinese }),
    );
  }

  /** A score that no film follows stays for a while, or until the learner chooses. */
  private afterScore(state: EnhanceClassState): void {
    infoLog("上课状态: 打分完");
    this.events.reading();
    if (state.status === "ClassEnd") this.endClass(scoreStayAlone);
    if (state.status !== "ScoreEnd" || state.replay || state.showsOptions) return;
    this.scoreSeenAt = performance.now();
    if (state.playCompleted) this.later(scoreStayAlone, () => this.moveOn());
  }

  private async askToPlay(): Promise<void> {
    this.change({ mustAsk: false });
    this.events.report("learn_pause");
    const mayPlay = await this.coverWhile("question", async () => {
      const answer = await this.ask();
      if (!answer) this.change({ isPaused: true });
      return answer;
    });
    if (this.isDisposed) return;
    if (mayPlay) this.events.report("learn_pause");
    else await this.checkNetwork();
  }

  /** A sentence that was begun is heard again from its start. */
  private async recordProgress(): Promise<void> {
    const { lesson, videoKey, videoId, classStartTime, isFilm, playCompleted } = this.state;
    const played = Math.trunc(this.film.position);
    const position = new VideoPosition();
    position.videoId = videoKey;
    position.playCompleted = playCompleted || this.state.showsEnd;
    if (isFilm) position.beginMs = playCompleted ? 0 : played;
    else if (this.state.isFeedbackVideoId(videoId)) position.beginMs = classStartTime;
    else position.beginMs = Math.min(played, classStartTime);
    await ClassProgressManager.instance.recordLessonProgress(
      lesson.lessonId,
      position,
      this.records,
    );
  }
}
