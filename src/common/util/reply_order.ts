/** For requests whose replies may overtake each other: an older reply never replaces a later one. */
export class ReplyOrder {
  private asked = 0;
  private taken = 0;

  /** Answers, once the reply is there, whether it may be taken. */
  next(): () => boolean {
    const own = ++this.asked;
    return () => {
      if (own < this.taken) return false;
      this.taken = own;
      return true;
    };
  }

  /** For a change that was made here: no reply to an earlier request knows of it. */
  outdate(): void {
    this.taken = this.asked + 1;
  }
}
