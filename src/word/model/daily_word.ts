/*
 * Reads a daily question from JSON text and either gives a complete one, with options and a right
 * answer, or throws.
 */
import type { DailyWordCard } from "@/channels/service/feed_item";
import { asInt, asText, isMap, parseJson } from "@/toolkit/json";
import { readOptions, resortOption, type WordOption } from "@/word/model/word_card_option";

/** The question on the word of a day. */
export class DailyWord {
  private constructor(
    readonly id: string | undefined,
    readonly question: string | undefined,
    readonly options: WordOption[],
    readonly answer: WordOption,
  ) {}

  /** Throws when the text holds no question with a right answer. */
  static fromJson(this: void, content: string): DailyWord {
    const json = parseJson(content);
    const sent =
      isMap<DailyWordCard>(json) && Array.isArray(json.options) && json.options.length > 0;
    if (!sent) throw new TypeError("The daily word has no options");
    const { options } = readOptions(json.options);
    // Picked before the options are resorted, because `right_answer` counts in the order sent; the
    // object stays right wherever it moves. A missing number becomes -1, finds nothing and throws
    // below.
    const answer = options[asInt(json.right_answer) ?? -1];
    if (!answer) throw new TypeError("The daily word has no right answer");
    resortOption(options);
    return new DailyWord(asText(json.id), asText(json.question), options, answer);
  }
}
