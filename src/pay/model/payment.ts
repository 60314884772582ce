import { Live } from "@/toolkit/live";

/** From the tap on "确认支付" until its outcome is known. */
export class Payment {
  /** Whether the host has been asked to pay and has not answered yet. */
  readonly isWithHost = new Live(false);
  /** The learner has come back before the host's answer, and may try again. */
  isGivenUp = false;

  get isUnderWay(): boolean {
    return !(this.isWithHost.value && this.isGivenUp);
  }
}
