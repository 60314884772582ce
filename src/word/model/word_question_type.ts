import type { QuestionKind } from "@/channels/service/word_lists";
import { asInt, asText, fieldsOf } from "@/toolkit/json";

const eventNames = ["recommend", "word", "translate", "listening", "sentence"];

/** A kind of question that a review can be done with. */
export class WordQuestionType {
  constructor(
    readonly type = 0,
    readonly name = "默认题型",
  ) {}

  static fromJson(this: void, json: unknown): WordQuestionType {
    const { type_value, type_name } = fieldsOf<QuestionKind>(json);
    return new WordQuestionType(asInt(type_value), asText(type_name));
  }

  /** As analytics name it. */
  get eventName(): string {
    return eventNames[this.type] ?? "unknown";
  }
}
