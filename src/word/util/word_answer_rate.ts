import type { WordOption } from "@/word/model/word_card_option";

/** The percentages of the options add up to 100; the largest one takes the rounding. */
export function countRate(options: WordOption[], chosenIndex: number): void {
  const [first] = options;
  if (!first) return;
  const chosen = options.find(({ index }) => index === chosenIndex);
  if (chosen && options.every(({ selectCount }) => selectCount === 0)) chosen.selectCount = 1;
  const total = options.reduce((sum, { selectCount }) => sum + selectCount, 0) || 1;
  const largest = options.reduce((a, b) => (b.selectCount > a.selectCount ? b : a), first);
  let rest = 100;
  for (const option of options) {
    option.rate = Math.round((option.selectCount * 100) / total);
    rest -= option.rate;
  }
  largest.rate = (largest.rate ?? 0) + rest;
}
