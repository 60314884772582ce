const texts = new Map<number, string>();

/** The CSS text of a colour 0xAARRGGBB. */
export function css(color: number): string {
  let text = texts.get(color);
  if (text === undefined) {
    const hex = (color >>> 0).toString(16).padStart(8, "0");
    text = `#${hex.slice(2)}${hex.slice(0, 2)}`;
    // An animated colour passes through thousands of values.
    if (texts.size === 1000) texts.clear();
    texts.set(color, text);
  }
  return text;
}

/** The colour with another opacity, from 0 to 1; a spring may overshoot both. */
export function withOpacity(color: number, opacity: number): number {
  const alpha = Math.round(Math.min(Math.max(opacity, 0), 1) * 255);
  return ((alpha << 24) | (color & 0xffffff)) >>> 0;
}
