import { type CourseDetail, getLessonFromLessonID } from "@/common/model/course_detail";
import { ClassingStatus } from "@/common/model/lesson_types";
import { type RedPacket, RedPacketType } from "@/common/model/red_packet";
import { onQZEvent } from "@/common/util/applog";
import { homeKey } from "@/common/util/home_key";
import { RecordSentenceLevel } from "@/course/model/speech_result";
import { elapsedSince } from "@/toolkit/timer";

const tabs = ["home", "feed", "spoken_English", "message", "mine"];
const results = { finished: "success", failed: "fail", quit: "break" };
const performances: Partial<Record<RecordSentenceLevel, string>> = {
  [RecordSentenceLevel.excellent]: "good",
  [RecordSentenceLevel.middle]: "ordinary",
  [RecordSentenceLevel.bad]: "bad",
};
const yesNo = (isSo: boolean) => (isSo ? "yes" : "no");

interface TrackerFields {
  courseDetail: CourseDetail | undefined;
  lessonId: string;
  enterFrom: string | undefined;
  openTip: boolean;
}

/** Tells the statistics what a learner does in a challenge. */
export class DuetChallengeEventTracker {
  enterFrom: string | undefined;
  private openTip: boolean;
  private isRepeated = false;
  private moduleStart = 0;
  private attemptStart = 0;

  constructor(private readonly fields: TrackerFields) {
    this.enterFrom = fields.enterFrom;
    this.openTip = fields.openTip;
  }

  /** For another attempt on the same page. */
  reChangeWith({ enterFrom, openTip }: Pick<TrackerFields, "enterFrom" | "openTip">): void {
    this.enterFrom = enterFrom;
    this.openTip = openTip;
    this.isRepeated = true;
  }

  onEnterChallenge(startTime = performance.now()): void {
    this.moduleStart = startTime;
    this.send("enter_challenge", { enter_from: this.enterFrom });
  }

  onLeaveChallenge(): void {
    const stay_time = elapsedSince(this.moduleStart);
    this.send("leave_challenge", { enter_from: this.enterFrom, stay_time });
  }

  onStartChallenge(enterFrom?: string): void {
    this.attemptStart = performance.now();
    this.send("start_challenge", { type: this.tipType, enter_from: enterFrom });
  }

  onEndChallenge(
    end: keyof typeof results,
    sentenceId: string,
    redPackets: readonly RedPacket[] = [],
  ): void {
    const isAllPass = redPackets.some(({ type }) => type === RedPacketType.courseFinished);
    this.send("end_challenge", {
      sentence_id: sentenceId,
      stay_time: elapsedSince(this.attemptStart),
      type: this.tipType,
      result: results[end],
      is_all_pass: isAllPass ? 1 : 0,
      red_packet_num: redPackets.length,
      red_packet_amount: redPackets.reduce((sum, { amount = 0 }) => sum + amount, 0),
    });
  }

  onPauseChallenge(): void {
    onQZEvent("challenge_pause", { extMap: this.course });
  }

  onContinueChallenge(): void {
    onQZEvent("challenge_continue", { extMap: this.course });
  }

  /** Without a reading the recording has failed. */
  onChallengeReadFollow(
    sentenceId: string,
    reading?: { score: number; level: RecordSentenceLevel },
  ): void {
    const { score, level } = reading ?? { score: 0, level: RecordSentenceLevel.bad };
    this.send("challenge_read_follow", {
      score,
      performance: performances[level] ?? "unknown",
      sentence_id: sentenceId,
      result: reading ? "success" : "fail",
    });
  }

  onTipOpenOrClose(toOpen: boolean): void {
    this.openTip = toOpen;
    const tab = homeKey.state?.selectedIndex;
    const tab_name = tab === undefined ? undefined : tabs[tab];
    this.send(toOpen ? "open_tip" : "close_tip", { tab_name });
  }

  private get tipType(): string {
    return this.openTip ? "tip" : "no_tip";
  }

  private get course() {
    const { courseDetail, lessonId } = this.fields;
    return {
      course_id: courseDetail?.course?.id,
      course_name: courseDetail?.course?.name,
      teacher_id: courseDetail?.teacher?.id,
      teacher_name: courseDetail?.teacher?.name,
      lesson_id: lessonId,
      lesson_name: this.lesson?.name,
    };
  }

  private get lesson() {
    return getLessonFromLessonID(this.fields.courseDetail?.lessons, this.fields.lessonId);
  }

  private get isFirstTime(): boolean {
    const { courseDetail, lessonId } = this.fields;
    const status = courseDetail?.lessonsStatus?.get(lessonId)?.status;
    return !this.isRepeated && status !== undefined && status < ClassingStatus.challenging;
  }

  private send(event: string, fields: Record<string, unknown>): void {
    const learner = {
      is_free_trail: yesNo(this.lesson?.free ?? false),
      is_first_time: yesNo(this.isFirstTime),
    };
    onQZEvent(event, { extMap: { ...fields, ...this.course, ...learner } });
  }
}
