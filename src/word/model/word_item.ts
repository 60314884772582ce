/** A word card. */
export interface WordItem {
  /** Of the word's pronunciation. */
  audioId?: string | undefined;
  /** Whether the card shows its video, not the word. */
  showVideo: boolean;
}
