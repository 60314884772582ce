import type { LessonContent, LessonStatus } from "@/common/model/course_detail";
import { ClassingStatus, LessonInteractType } from "@/common/model/lesson_types";

const learning = "学习中";

const purple = 0xff7525ff;
const colors = { 福利课: purple, 挑战成功: 0xff2a4dff, 待挑战: 0xffff782a };

export function isChallengePassed(status: LessonStatus | undefined): boolean {
  const { practice_success, challenge_success, high_score_challenge_success } = ClassingStatus;
  const passed = [practice_success, challenge_success, high_score_challenge_success];
  return status !== undefined && passed.includes(status.status);
}

/** What stands on a lesson, and in which colour. */
export function lessonStatusText(
  lesson: LessonContent,
  status: LessonStatus | undefined,
  isLearning: boolean,
): { text: string; color: number } | undefined {
  const state = stateOf(lesson, status);
  const color = state ? colors[state] : purple;
  if (isLearning) return { text: state ? `${learning} • ${state}` : learning, color };
  return state && { text: state, color };
}

function stateOf(
  { interactType, hasChallenge }: LessonContent,
  status: LessonStatus | undefined,
): keyof typeof colors | undefined {
  if (interactType === LessonInteractType.welfare) return "福利课";
  if (!hasChallenge) return undefined;
  return isChallengePassed(status) ? "挑战成功" : "待挑战";
}
