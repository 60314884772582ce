/** Where a challenge is; "ready" until the count-down has ended. */
export type ChallengeState =
  | "loading"
  | "downloadingFile"
  | "ready"
  | "started"
  | "finished"
  | "failed"
  | "redPacketShow"
  | "playback"
  | "reset";

/** What a clip is for: the teacher begins and answers, the learner follows, a comment says why not. */
export type ClipKind = "opening" | "guide" | "follow" | "feedback";

/** What can be done after a challenge. */
export type ActionType =
  | "goBackClass"
  | "reChallenge"
  | "challengeForHighScore"
  | "continueLearn"
  | "gotoBonusDetail";

/** What the service advises after a challenge; it sends the number. */
export enum ChallengeBottomArrow {
  none,
  challengeImmediately,
  challengeForHighScore,
  shareToWeChatTimeline,
  nextLesson,
}

/** What a failed challenge leaves to say. */
export interface ChallengeTip {
  text: string;
  /** Takes the place of the text when the English lines are switched. */
  otherText: string;
  arrow: ChallengeBottomArrow;
  score: number;
}

/** What is to be seen beside the camera before the start. */
export type Opening = { type: "film"; videoId: string } | { type: "still"; path: string };

/** How the lesson's task is shown: not at all, still, or pointing at the button that starts it. */
export type InfoType = "none" | "pause" | "start";

/** What the bottom panel shows above its buttons. */
export type Mode = "none" | "recordEffect" | "scoreEffect";
