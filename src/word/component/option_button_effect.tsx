import type { ReactNode } from "react";
import { AnswerRightEffect } from "@/word/component/answer_right_effect";
import { AnswerWrongEffect } from "@/word/component/answer_wrong_effect";

interface OptionButtonEffectProps {
  /** Undefined while nothing is known, or for an option that was not chosen. */
  isRight: boolean | undefined;
  children: ReactNode;
}

/** A right choice swells, a wrong one shakes. */
export function OptionButtonEffect({ isRight, children }: OptionButtonEffectProps) {
  if (isRight === undefined) return children;
  const Effect = isRight ? AnswerRightEffect : AnswerWrongEffect;
  return <Effect>{children}</Effect>;
}
