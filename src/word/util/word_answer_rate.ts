import type { WordOption } from "@/word/model/word_card_option";

/** The percentages of the options add up to 100; the first one takes the rounding. */
export function countRate(options: WordOption[], chosenIndex: number): void {
  const [first, ...others] = options;
  if (!first) return;
  const chosen = options.find(({ index }) => index === chosenIndex);
  if (chosen && options.every(({ selectCount }) => selectCount === 0)) chosen.selectCount = 1;
  const total = options.reduce((sum, { selectCount }) => sum + selectCount, 0) || 1;
  let rest = 100;
  for (const option of others) {
    // Several halves rounded up can come to more than there is.
    option.rate = Math.min(Math.round((option.selectCount * 100) / total), rest);
    rest -= option.rate;
  }
  first.rate = rest;
}
