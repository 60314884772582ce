/** What changes the picture of a running camera. Paths lead to downloaded effects. */
export interface EffectCommands {
  /** An empty path takes the sticker off. */
  setEffect(args: { path: string }): void;
  /** An empty path takes the filter off. */
  switchFilter(args: { path: string }): void;
  /** Only on iOS. */
  setBeautify(args: { path: string; type: string }): void;
}
