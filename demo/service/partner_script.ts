type Reading = number | "silent";
type Answer = "accept" | "ignore";

/** The partner of the call that runs. */
interface Actor {
  tell(type: number, ext?: Record<string, string>): void;
  hangUp(): void;
  loseNetwork(time: number): void;
}

/** Most lines go well at once. */
const usualReading = (_: number, attempt: number): Reading =>
  attempt === 0 && Math.random() < 0.1 ? 48 : 72 + Math.round(26 * Math.random());

/** What the partners of calls do when a tester wants it, now and in calls to come. */
class PartnerScript {
  actor: Actor | undefined;
  /** How a line is read: its score. Who is silent reads nothing. */
  readingOf: (line: number, attempt: number) => Reading = usualReading;
  /** Whether a request is agreed to; the learner is not told of a refusal. */
  answerTo: (type: number) => Answer = () => "accept";

  reads(how: PartnerScript["readingOf"]): void {
    this.readingOf = how;
  }

  answers(how: PartnerScript["answerTo"]): void {
    this.answerTo = how;
  }

  say(type: number, ext?: Record<string, string>): void {
    this.actor?.tell(type, ext);
  }

  leave(): void {
    this.actor?.hangUp();
  }

  /** What is said to her and by her gets lost for so many milliseconds. */
  offline(time: number): void {
    this.actor?.loseNetwork(time);
  }

  reset(): void {
    this.actor = undefined;
    this.readingOf = usualReading;
    this.answerTo = () => "accept";
  }
}

export const partnerScript = new PartnerScript();
