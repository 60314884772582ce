const pictograph = /\p{Extended_Pictographic}|\p{Regional_Indicator}|\u20e3/u;

/**
 * Cleans what is typed of emoji: in a piece of text that holds one, whatever matches `pattern` is
 * replaced. `pattern` may match more than emoji, so that other texts stay as they are.
 */
export function blacklistingTextInputFormatter(
  pattern: RegExp,
  replacement = "",
): (text: string) => string {
  return (text) => (pictograph.test(text) ? text.replace(pattern, replacement) : text);
}
