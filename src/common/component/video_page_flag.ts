/** Marks pages in the table of pages, by which the phone's screen is set up for them. */
export const PageFlag = {
  /** Plays videos: keeps the screen on, has a light status bar. */
  video: "VideoPageFlag",
  screenKeepOn: "ScreenKeepOnFlag",
  whiteStatusBar: "WhiteStatusBarFlag",
} as const;
