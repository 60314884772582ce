/** How far the messenger has got with a message of the learner's own. */
export enum MessageStatus {
  beingSent = 0,
  failed = 3,
}
