interface Step {
  at: number;
  run: () => void;
}

export interface AgendaPorts {
  now(): number;
  /** Answers how to cancel. */
  after(time: number, run: () => void): () => void;
}

/** The clock may be set right while a timer runs. */
const longestWait = 1000;

/** What happens at which time. A timer only says when to look, since the app may sleep. */
export class HeroAgenda {
  private steps: Step[] = [];
  private isEnded = false;
  private cancelTimer: (() => void) | undefined;

  constructor(
    private readonly ports: AgendaPorts,
    private readonly onRun: () => void,
  ) {}

  /** Answers how to drop the step. */
  plan(at: number, run: () => void): () => void {
    const step = { at, run };
    this.steps.push(step);
    this.wait();
    return () => this.drop(step);
  }

  /** Does all that is due, in its order. */
  advance(): void {
    let hasRun = false;
    for (let step = this.next; step && step.at <= this.ports.now(); step = this.next) {
      this.drop(step);
      step.run();
      hasRun = true;
    }
    this.wait();
    if (hasRun) this.onRun();
  }

  /** Nothing happens any more, whatever is planned. */
  end(): void {
    this.isEnded = true;
    this.wait();
  }

  private get next(): Step | undefined {
    return [...this.steps].sort((one, other) => one.at - other.at)[0];
  }

  private drop(step: Step): void {
    this.steps = this.steps.filter((each) => each !== step);
  }

  private wait(): void {
    this.cancelTimer?.();
    const { next, ports } = this;
    if (!next || this.isEnded) return;
    const time = Math.min(Math.max(next.at - ports.now(), 0), longestWait);
    this.cancelTimer = ports.after(time, () => this.advance());
  }
}
