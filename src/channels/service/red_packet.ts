/** A small reward: scholarship that the learner has from now on. */
export interface RedPacket {
  /**
   * 0 is for a challenge, 1 for one with a high score, 2 for a finished course; 4 for the day's new
   * words, 5 for the day's review, 6 and 7 for doing these for some days; 8 for a live quiz that was
   * passed, 9 for one that was not; 10 for the day's calls. 3 has nothing in it.
   */
  type: number;
  amount?: number;
  text?: string;
  /** What to read in one with nothing in it. */
  empty_red_packet_text?: string;
  /** How many days are left until there is one of type 6 or 7. */
  extra_diff?: number;
}

/** The learner's scholarship, and what has just come to it. */
export interface Earnings {
  total: number;
  has_red_packet: boolean;
  items?: RedPacket[];
}
