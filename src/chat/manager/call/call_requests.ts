import { MessageType } from "@/channels/service/messages";

/** What the two sides of a call can ask each other for between dialogues. */
export const requests: ReadonlySet<number | undefined> = new Set([
  MessageType.challengeOnTopic,
  MessageType.challenge,
  MessageType.exchangeRoles,
  MessageType.retry,
  MessageType.exchangeRolesWithoutSubtitle,
  MessageType.retryWithoutSubtitle,
]);
