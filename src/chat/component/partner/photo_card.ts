import type { Screen } from "@/toolkit/screen";

/** How high the photos of people are for their width: what the deck had room for. */
export const photoCard = { ratio: 1.33 };

/** Name, labels and buttons of a profile. */
const roomBelow = 244;

/** Of the photos of a profile, which leave the rest its room. */
export const photoHeight = ({ width, height, padding }: Screen): number =>
  Math.min(width * photoCard.ratio, height - padding.bottom - roomBelow);
