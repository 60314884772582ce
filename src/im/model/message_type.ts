import { MessageType } from "@/channels/service/messages";

// For scripts that play with a running app.
export { MessageType };

/** The service, the partner of the running call, either of the two, or anybody who is not blocked. */
type Senders = "service" | "partner" | "either" | "anybody";

const sentBy: Readonly<Record<MessageType, Senders>> = {
  [MessageType.text]: "anybody",
  [MessageType.linkNotice]: "service",
  [MessageType.chatInvitation]: "anybody",
  [MessageType.matchSuccess]: "anybody",
  [MessageType.friendRequest]: "anybody",
  [MessageType.score]: "partner",
  // Without it a search never ends, and it has no words.
  [MessageType.matchFailed]: "anybody",
  [MessageType.challengeOnTopic]: "partner",
  [MessageType.exchangeRoles]: "partner",
  [MessageType.retry]: "partner",
  [MessageType.helpFinished]: "partner",
  [MessageType.ready]: "partner",
  [MessageType.topicSwitched]: "partner",
  [MessageType.mutualLike]: "anybody",
  [MessageType.friendshipEnded]: "anybody",
  [MessageType.chatEnded]: "anybody",
  [MessageType.civilityWarning]: "either",
  [MessageType.notice]: "service",
  [MessageType.chatForbidden]: "service",
  [MessageType.accountForbidden]: "service",
  [MessageType.systemPopup]: "service",
  [MessageType.continueFreeChat]: "partner",
  [MessageType.partnerPaused]: "partner",
  [MessageType.topicOfDialogue]: "partner",
  [MessageType.freeChatEnded]: "partner",
  [MessageType.newCallId]: "either",
  [MessageType.retryWithoutSubtitle]: "partner",
  [MessageType.exchangeRolesWithoutSubtitle]: "partner",
  [MessageType.confirmTopic]: "service",
  [MessageType.partnerElsewhere]: "partner",
  [MessageType.playSentence]: "partner",
  [MessageType.challenge]: "partner",
  [MessageType.scoreOverdue]: "partner",
  [MessageType.friendAccepted]: "anybody",
  [MessageType.topicSwitchAccepted]: "partner",
  [MessageType.exchangeRolesAccepted]: "partner",
  [MessageType.retryAccepted]: "partner",
  [MessageType.retryWithoutSubtitleAccepted]: "partner",
  [MessageType.exchangeRolesWithoutSubtitleAccepted]: "partner",
  [MessageType.challengeAccepted]: "partner",
  [MessageType.scoreReceived]: "partner",
};

/** Who may send a message of this type; undefined for one that only newer apps know. */
export const sendersOf = (msgType: number | undefined): Senders | undefined =>
  sentBy[msgType as MessageType];
