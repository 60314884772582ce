/**
 * Numbers the states and kinds of lessons from 0 in the order written. The lesson models take some
 * of these numbers straight from JSON, so moving a member changes what stored and received data
 * mean.
 */
export enum LessonStatusType {
  unStarted,
  classing,
  classFinished,
  challenging,
  challengeFailed,
  practiceFinished,
  challengeFinished,
  highScoreChallengeFinished,
}

export enum LessonInteractType {
  unknown,
  normal,
  enhancedExceptGood,
  enhanced,
  feedback,
  welfare,
  appLaunch,
  noClass,
  videoPortrait,
  videoLandscape,
}

export enum ChallengeInteractType {
  unknown,
  normal,
  noChallenge,
}

export enum ClassingStatus {
  not_yet_classing,
  classing,
  ready_to_challenge,
  challenging,
  challenge_failed,
  practice_success,
  challenge_success,
  high_score_challenge_success,
}

export enum LessonType {
  classType,
  challengeType,
  duetChallengeType,
}
