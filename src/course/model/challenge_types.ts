/** Where a challenge is. The statistics also know that the learner quits. */
export type ChallengeState =
  | "loading"
  | "downloadingFile"
  | "started"
  | "paused"
  | "finished"
  | "failed"
  | "redPacketShow"
  | "playback"
  | "quit"
  | "reset";

/** Who has seen an English line only practises. */
export type DuetChallengeType = "practice" | "challenge";

/** What a clip is for: the teacher begins and answers, the learner follows, a comment says why not. */
export type ClipKind = "opening" | "guide" | "follow" | "feedback";

/** What can be done after a challenge. */
export type ActionType =
  | "goBackClass"
  | "gotoChallenge"
  | "gotoChallengeForHighScore"
  | "reChallenge"
  | "continueLearn"
  | "gotoBonusDetail";

export type ReChallengeType = "none" | "reChallenge" | "highScore";

/** What the service advises after a challenge; it sends the number. */
export enum ChallengeBottomArrow {
  none,
  challengeImmediately,
  challengeForHighScore,
  shareToWeChatTimeline,
  nextLesson,
}

/** How the lesson's task is shown: not at all, still, or pointing at the button that starts it. */
export type InfoType = "none" | "pause" | "start";

/** What the bottom panel shows above its buttons. */
export type Mode = "none" | "recordEffect" | "scoreEffect";
