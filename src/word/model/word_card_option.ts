import type { CardOption } from "@/channels/service/feed_item";
import { asInt, asText, fieldsOf } from "@/toolkit/json";

const labels = ["A", "B", "C", "D"];
const placeholders = [{ text: "正确答案" }, { text: "错误答案1" }, { text: "错误答案2" }];

export class WordOption {
  label: string | undefined;
  /** The percentage of learners who chose it, shown after an answer. */
  rate: number | undefined;

  constructor(
    /** The place in the service's list, by which answers and counts know the option. */
    readonly index: number,
    readonly text: string | undefined,
    public selectCount = 0,
  ) {}
}

/** The first option of the service's list is the right one. */
export function readOptions(json: unknown): { options: WordOption[]; answer?: WordOption } {
  const list: unknown[] = Array.isArray(json) && json.length > 0 ? json : placeholders;
  const options = list.map((item, index) => {
    const { text, count } = fieldsOf<CardOption>(item);
    return new WordOption(index, asText(text), asInt(count));
  });
  const [answer] = options;
  return answer ? { options, answer } : { options };
}

/** Shuffles the list in place and labels it. */
export function resortOption(options: WordOption[]): void {
  const randomIndex = () => Math.floor(Math.random() * options.length);
  for (let round = 0; round < 10; round++) {
    const [a, b] = [randomIndex(), randomIndex()];
    const [first, second] = [options[a], options[b]];
    if (first && second) [options[a], options[b]] = [second, first];
  }
  for (const [index, label] of labels.entries()) {
    const option = options[index];
    if (option) option.label = label;
  }
}
