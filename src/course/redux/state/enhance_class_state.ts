import type { CourseDetail } from "@/common/model/course_detail";
import { LessonInteractType, LessonStatusType } from "@/common/model/lesson_types";
import type { Lesson } from "@/course/model/lesson";
import { RecordSentenceLevel } from "@/course/model/speech_result";
import type { Subtitle } from "@/course/model/subtitle";
import type { Video, VideoPosition } from "@/course/model/video";

/** `Classing`: a clip plays until the learner's turn; `ScoreEnd`: what follows a score plays. */
type ClassStatus = "Classing" | "FollowReading" | "ScoreEnd" | "ClassEnd";

/** How far the learner is with the sentence of the clip that plays. */
export type Turn = "ahead" | "signal" | "recording" | "scoring" | "over";

/** What can lie over a lesson. It rests meanwhile. */
export type Cover = "question" | "popup" | "lessons" | "route" | "inactive" | "background";

export interface ScoreResult {
  score: number;
  level: RecordSentenceLevel;
  badWords: number[];
  english: string | undefined;
  chinese: string | undefined;
}

/** What a lesson is begun with. */
export interface ClassStart {
  enterFrom: string;
  courseDetail: CourseDetail;
  lesson: Lesson;
  /** Where the lesson goes on. */
  position: VideoPosition;
}

export interface PlayerFields {
  courseDetail: CourseDetail;
  turn: Turn;
  covers: readonly Cover[];
  /** The learner, or the end of what she wanted to hear again, has stopped the film. */
  isPaused: boolean;
  /** The phone is on mobile data, and the learner has not agreed to that yet. */
  mustAsk: boolean;
  areBarsVisible: boolean;
  /** The film has been played to its end. */
  playCompleted: boolean;
}

interface ClassFields extends PlayerFields {
  enterFrom: string;
  lesson: Lesson;
  /** The place in the graph of clips. */
  videoKey: string | undefined;
  /** The film that plays: that of the place, or one that answers a reading. */
  videoId: string | undefined;
  startPlayTime: number;
  status: ClassStatus;
  scoreResult: ScoreResult | undefined;
  /** Whether this very state has the film start, at `startPlayTime`. */
  replay: boolean;
  /** The sentence is only heard again, not read. */
  isListenAgain: boolean;
  /** The lesson has ended just now, not only on an earlier day. */
  hasEnded: boolean;
}

const quietEnd = 600;
const { feedback, welfare, videoPortrait, videoLandscape } = LessonInteractType;

/** A lesson while it is taken. */
export class EnhanceClassState implements ClassFields {
  declare readonly enterFrom: string;
  declare readonly courseDetail: CourseDetail;
  declare readonly lesson: Lesson;
  declare readonly videoKey: string | undefined;
  declare readonly videoId: string | undefined;
  declare readonly startPlayTime: number;
  declare readonly playCompleted: boolean;
  declare readonly status: ClassStatus;
  declare readonly scoreResult: ScoreResult | undefined;
  declare readonly replay: boolean;
  declare readonly turn: Turn;
  declare readonly covers: readonly Cover[];
  declare readonly isPaused: boolean;
  declare readonly mustAsk: boolean;
  declare readonly areBarsVisible: boolean;
  declare readonly isListenAgain: boolean;
  declare readonly hasEnded: boolean;

  private constructor(fields: ClassFields) {
    Object.assign(this, fields);
  }

  static initial({ position, ...rest }: ClassStart): EnhanceClassState {
    const { videoId: videoKey, beginMs = 0 } = position;
    const isOpen = (rest.lesson.status ?? 0) <= LessonStatusType.classing;
    return new EnhanceClassState({
      ...rest,
      videoKey,
      videoId: rest.lesson.videoForVideoKey(videoKey)?.vid,
      startPlayTime: beginMs,
      playCompleted: false,
      status: isOpen ? "Classing" : "ClassEnd",
      scoreResult: undefined,
      replay: true,
      turn: "ahead",
      covers: [],
      isPaused: false,
      mustAsk: false,
      areBarsVisible: true,
      isListenAgain: false,
      hasEnded: false,
    });
  }

  copyWith(changes: Partial<ClassFields> = {}): EnhanceClassState {
    return new EnhanceClassState({ ...this, replay: false, ...changes });
  }

  /** The same lesson with a film that starts now. Another place brings its own film along. */
  playFrom(startPlayTime: number, changes: Partial<ClassFields> = {}): EnhanceClassState {
    const { videoKey = this.videoKey } = changes;
    return this.copyWith({
      videoId: this.lesson.videoForVideoKey(videoKey)?.vid ?? this.videoId,
      startPlayTime,
      replay: true,
      turn: "ahead",
      isPaused: false,
      playCompleted: false,
      isListenAgain: false,
      ...changes,
    });
  }

  /** A lesson to be watched only. */
  get isFilm(): boolean {
    const { interactType } = this.lesson;
    return [welfare, videoPortrait, videoLandscape].some((each) => each === interactType);
  }

  /** The learner reads after each sentence and chooses how to go on. */
  get isInteractive(): boolean {
    return this.lesson.interactType === feedback;
  }

  get video(): Video | undefined {
    return this.lesson.videoForVideoKey(this.videoKey);
  }

  /** Whether the film answers a reading. */
  isFeedbackVideoId(id: string | undefined): boolean {
    return id !== undefined && id !== this.video?.vid;
  }

  /** What the learner reads at this place. */
  get subtitle(): Subtitle | undefined {
    return this.video?.subtitles[0];
  }

  get followReadStartTime(): number | undefined {
    return this.subtitle?.start;
  }

  get followReadDuration(): number {
    const { start = 0, end = 0, countdown = 0 } = this.subtitle ?? {};
    return end + countdown - start;
  }

  /** Where the teacher has finished, when the clip is heard again. */
  get classEndTime(): number | undefined {
    const start = this.followReadStartTime;
    return start === undefined ? undefined : start - quietEnd;
  }

  get classStartTime(): number {
    return this.video?.followSlice.begin ?? 0;
  }

  /** The place of the sentence in the lesson; -1 where there is none. */
  get subtitleIndex(): number {
    const { subtitle } = this;
    if (!subtitle) return -1;
    return this.lesson.subtitleList.findIndex(
      ({ english, chinese }) => english === subtitle.english && chinese === subtitle.chinese,
    );
  }

  get isLastSentence(): boolean {
    return this.subtitleIndex === this.lesson.subtitleList.length - 1;
  }

  get isLastVideo(): boolean {
    return this.video?.isLast ?? false;
  }

  /** Whether the learner chooses what follows her score. */
  get showsOptions(): boolean {
    const isGood = this.scoreResult?.level === RecordSentenceLevel.excellent;
    return this.isInteractive && this.status === "ScoreEnd" && !isGood;
  }

  /** Whether the sentence or its score takes the place of the bars, which a film that was stopped needs. */
  get showsPanel(): boolean {
    if (this.status === "ScoreEnd") return this.showsOptions || !this.isPaused;
    return this.status === "FollowReading";
  }

  get isFinished(): boolean {
    return this.status === "ClassEnd" && (this.isLastVideo || this.hasEnded);
  }

  get showsEnd(): boolean {
    return this.isFinished && !this.lesson.hasChallenge && (!this.isFilm || this.playCompleted);
  }

  /** Whether nothing is left but the challenge. */
  get isChallengeNext(): boolean {
    return this.status === "ClassEnd" && this.lesson.hasChallenge && this.playCompleted;
  }

  /** Whether the film stands still. */
  get isResting(): boolean {
    return this.isPaused || this.covers.length > 0 || this.showsEnd;
  }

  toString(): string {
    const { videoKey, videoId, startPlayTime, playCompleted, status, replay, lesson } = this;
    return [
      `videoKey = ${videoKey}`,
      `videoId = ${videoId}`,
      `startPlayTime = ${startPlayTime}`,
      `videoPlayCompleted = ${playCompleted}`,
      `status = ${status}`,
      `replay = ${replay}`,
      `lessonId = ${lesson.lessonId}`,
    ].join(", ");
  }
}
