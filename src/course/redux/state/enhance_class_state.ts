import type { CourseDetail } from "@/common/model/course_detail";
import { LessonStatusType } from "@/common/model/lesson_types";
import type { Lesson } from "@/course/model/lesson";
import type { RecordSentenceLevel } from "@/course/model/speech_result";
import type { Subtitle } from "@/course/model/subtitle";
import type { Video, VideoPosition } from "@/course/model/video";

/** `Classing`: a clip plays until the learner's turn; `ScoreEnd`: what follows a score plays. */
export type ClassStatus = "Classing" | "FollowReading" | "ScoreEnd" | "ClassEnd";

export interface ScoreResult {
  score: number;
  level: RecordSentenceLevel;
  badWords: number[];
  english: string | undefined;
  chinese: string | undefined;
}

interface ClassFields {
  enterFrom: string;
  courseDetail: CourseDetail;
  lesson: Lesson;
  /** The place in the graph of clips. */
  videoKey: string | undefined;
  /** The film that plays: that of the place, or one that answers a reading. */
  videoId: string | undefined;
  startPlayTime: number;
  status: ClassStatus;
  scoreResult: ScoreResult | undefined;
  /** Whether the film starts anew although it plays already. */
  replay: boolean;
}

const quietEnd = 600;

/** A lesson while it is taken. */
export class EnhanceClassState implements ClassFields {
  declare readonly enterFrom: string;
  declare readonly courseDetail: CourseDetail;
  declare readonly lesson: Lesson;
  declare readonly videoKey: string | undefined;
  declare readonly videoId: string | undefined;
  declare readonly startPlayTime: number;
  declare readonly status: ClassStatus;
  declare readonly scoreResult: ScoreResult | undefined;
  declare readonly replay: boolean;

  private constructor(fields: ClassFields) {
    Object.assign(this, fields);
  }

  static initial(options: {
    enterFrom: string;
    courseDetail: CourseDetail;
    lesson: Lesson;
    position: VideoPosition;
  }): EnhanceClassState {
    const { position, ...rest } = options;
    const { videoId: videoKey, beginMs = 0 } = position;
    const isOpen = (rest.lesson.status ?? 0) <= LessonStatusType.classing;
    return new EnhanceClassState({
      ...rest,
      videoKey,
      videoId: rest.lesson.videoForVideoKey(videoKey)?.vid,
      startPlayTime: beginMs,
      status: isOpen ? "Classing" : "ClassEnd",
      scoreResult: undefined,
      replay: false,
    });
  }

  /** Another place brings its own film along. */
  copyWith(changes: Partial<ClassFields> = {}): EnhanceClassState {
    const { videoKey } = changes;
    const film = videoKey && {
      videoId: this.lesson.videoForVideoKey(videoKey)?.vid ?? this.videoId,
    };
    return new EnhanceClassState({ ...this, replay: false, ...film, ...changes });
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

  /** Nothing follows this clip. */
  get isLastVideo(): boolean {
    const { video } = this;
    if (!video) return false;
    return [video.goodBranches, video.normalBranches, video.badBranches].every(
      ({ size }) => size === 0,
    );
  }
}
