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
}
