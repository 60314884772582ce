import type { Cover } from "../covers";

export interface Topic {
  id: string;
  name: string;
  cover: Cover;
  /** From 0, the easiest, to 5. */
  level: number;
  /**
   * Said by the two roles in turn. A star stands before each word that is left out where the learner
   * reads with hints alone.
   */
  lines: [english: string, chinese: string][];
}

export interface TopicCategory {
  id: string;
  /** A middle dot parts the main category from its own: "生活·美食". */
  name: string;
  nameEn: string;
  topics: Topic[];
}

/** The two sides of a call swap topics but keep their roles, so all topics share these. */
export const roles = ["A", "B"] as const;

/** The lines of a topic as the app gets them. */
export const dialogueOf = ({ id, lines }: Topic) =>
  lines.map(([marked, Chinese], index) => {
    const words = marked.split(" ");
    return {
      English: marked.replaceAll("*", ""),
      Chinese,
      Role: index % 2 === 0 ? roles[0] : roles[1],
      Vid: `line-${id}-${index + 1}`,
      // For a learner, who takes a moment to begin.
      Duration: 1000 * Math.ceil(2 + 0.6 * words.length),
      ExcludeWordsIdx: words.flatMap((word, place) => (word.startsWith("*") ? [place] : [])),
    };
  });
