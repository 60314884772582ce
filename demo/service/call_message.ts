/** What the two sides of a call tell each other. */
export const callMessage = {
  /** From the service: somebody has accepted. */
  matched: 20003,
  score: 20005,
  otherTopic: 20007,
  otherRoles: 20009,
  again: 20010,
  helpFinished: 20011,
  ready: 20012,
  topicSwitched: 20013,
  left: 20018,
  freeChat: 20025,
  topicOfDialogue: 20027,
  againWithoutText: 20030,
  otherRolesWithoutText: 20031,
  elsewhere: 20035,
  playSentence: 20036,
  challenge: 20037,
  scoreMissed: 20040,
  scoreReceived: 40005,
};

/** Whoever agrees to a request says so with the type of it, and this. */
export const agreed = 10_000;
