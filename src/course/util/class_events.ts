import { onQZEvent } from "@/common/util/applog";
import { RecordSentenceLevel } from "@/course/model/speech_result";
import type { EnhanceClassState } from "@/course/redux/state/enhance_class_state";
import { elapsedSince } from "@/toolkit/timer";

const performances: Record<RecordSentenceLevel, string> = {
  [RecordSentenceLevel.excellent]: "good",
  [RecordSentenceLevel.middle]: "ordinary",
  [RecordSentenceLevel.bad]: "bad",
  [RecordSentenceLevel.fail]: "bad",
  [RecordSentenceLevel.noVoice]: "no_speaking",
};

const yesNo = (isSo: boolean) => (isSo ? "yes" : "no");

/** Tells the statistics what a learner does in a lesson. */
export class ClassEvents {
  private startTime = performance.now();
  private isFirstTime = true;

  constructor(private readonly stateOf: () => EnhanceClassState) {}

  /** A stay begins anew. */
  returnToApp(): void {
    this.startTime = performance.now();
  }

  start({ enterFrom, isFirstTime }: { enterFrom?: string; isFirstTime?: boolean }): void {
    this.isFirstTime = isFirstTime ?? this.isFirstTime;
    const enter_from = enterFrom ?? this.stateOf().enterFrom;
    this.send("start_learn", { ...this.learner, enter_from });
  }

  end(): void {
    this.send("end_learn", {
      ...this.learner,
      enter_from: this.stateOf().enterFrom,
      stay_time: elapsedSince(this.startTime),
      is_complete: yesNo(this.stateOf().isFinished),
    });
  }

  reading(): void {
    const { score, level } = this.stateOf().scoreResult ?? {};
    this.send("learn_read_follow", {
      ...this.learner,
      score,
      performance: level === undefined ? "no_english" : performances[level],
      sentence_id: this.sentenceId,
      result: level === RecordSentenceLevel.fail ? "fail" : "success",
    });
  }

  report(event: string, fields: Record<string, unknown> = { sentence_id: this.sentenceId }): void {
    this.send(event, event === "learn_pause" ? {} : fields);
  }

  private get sentenceId(): string {
    const { lesson, videoKey = "" } = this.stateOf();
    return String(lesson.textVideos?.indexOf(videoKey) ?? -1);
  }

  private get learner() {
    const { courseDetail, lesson } = this.stateOf();
    const row = courseDetail.lessons?.find(({ id }) => id === lesson.lessonId);
    return {
      is_free_trail: yesNo(row?.free ?? false),
      is_first_time: yesNo(this.isFirstTime),
    };
  }

  private send(event: string, fields: Record<string, unknown>): void {
    const { courseDetail, lesson } = this.stateOf();
    const { course, teacher } = courseDetail;
    onQZEvent(event, {
      extMap: {
        lesson_id: lesson.lessonId ?? "",
        course_id: course?.id ?? "",
        course_name: course?.name ?? "",
        lesson_name: lesson.name ?? "",
        teacher_id: teacher?.id ?? "",
        teacher_name: teacher?.name ?? "",
        ...fields,
      },
    });
  }
}
