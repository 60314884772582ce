import { Alog } from "@/packages/zr_alog/alog";

/** A service that a higher module offers to a lower one: it fills the slot when it loads. */
export interface Slot<F extends (...args: never[]) => unknown> {
  /** Answers null, and says so in the log, while nobody has filled the slot. */
  (...args: Parameters<F>): ReturnType<F> | null;
  fill(answer: F): void;
}

export function slot<F extends (...args: never[]) => unknown>(name: string): Slot<F> {
  let answer: F | undefined;
  const call = (...args: Parameters<F>): ReturnType<F> | null => {
    if (answer) return answer(...args) as ReturnType<F>;
    void Alog.warn("slot", `nobody answers ${name}`);
    return null;
  };
  return Object.assign(call, {
    fill: (newAnswer: F) => {
      answer = newAnswer;
    },
  });
}
