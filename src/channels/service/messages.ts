/**
 * From these the service writes in the messenger, and from those that are named when the app is
 * built. It may write for a learner, whom `from_user` names then.
 */
export const serviceAccounts = {
  /** The chat "系统通知", and all that is in no chat. */
  notices: "111055423425",
  /** Who would like to be a friend. */
  requests: "1363021547705341",
  /** Calls of who is no friend. */
  invitations: "4072220911212782",
  /** What shows in no list of chats. */
  silent: "1556548600466384",
};

/** What a message tells the app; those of a call are not shown in chats. */
export enum MessageType {
  text = 10001,
  linkNotice = 10010,
  chatInvitation = 20001,
  matchSuccess = 20003,
  friendRequest = 20004,
  score = 20005,
  matchFailed = 20006,
  challengeOnTopic = 20007,
  exchangeRoles = 20009,
  retry = 20010,
  helpFinished = 20011,
  ready = 20012,
  topicSwitched = 20013,
  mutualLike = 20014,
  friendshipEnded = 20015,
  chatEnded = 20018,
  civilityWarning = 20019,
  notice = 20020,
  chatForbidden = 20021,
  accountForbidden = 20022,
  systemPopup = 20023,
  continueFreeChat = 20025,
  partnerPaused = 20026,
  topicOfDialogue = 20027,
  freeChatEnded = 20028,
  newCallId = 20029,
  retryWithoutSubtitle = 20030,
  exchangeRolesWithoutSubtitle = 20031,
  confirmTopic = 20034,
  partnerElsewhere = 20035,
  playSentence = 20036,
  challenge = 20037,
  scoreOverdue = 20040,
  friendAccepted = 30004,
  topicSwitchAccepted = 30007,
  exchangeRolesAccepted = 30009,
  retryAccepted = 30010,
  retryWithoutSubtitleAccepted = 30030,
  exchangeRolesWithoutSubtitleAccepted = 30031,
  challengeAccepted = 30037,
  scoreReceived = 40005,
}

/** Whoever agrees to a request of a call says so with its type and this. */
export const agreed = 10_000;

/** Whom a message is from. The service adds it to all that one learner tells another. */
export interface Sender {
  /** Her id; without it an account of the service speaks for itself. */
  from_user?: string;
  /** She as well, as a `User` of `calls.ts`. */
  target_user: string;
  nick_name: string;
  avatar?: string;
  /** 0 is unknown, 1 male, 2 female. */
  gender: string;
  /** "1": the two are friends. */
  is_friend: string;
  /** The number of her app's version. */
  target_update_version_code: string;
}

/** What pops up. Requests of learners need it only for older apps: others have words of their own. */
interface Popup {
  pop_window_title?: string;
  /** With commas between them. */
  buttons?: string;
  /** "1": it does not pop up. */
  hide_pop_window?: string;
}

interface Links {
  /** What each of the buttons opens, with commas between them. */
  schema?: string;
}

/** A partner, and the room to meet in; as `Match` in `calls.ts`. */
interface MatchNews {
  /** Takes the place of the `ChannelId`. */
  room_id: string;
  live_core_params: string;
  uuid?: string;
  tid?: string;
  target_did?: string;
  target_nickname?: string;
  user_type?: string;
  user_role?: string;
  target_user_role?: string;
  target_eng_level?: string;
  /** "1": it says that somebody has accepted; where the service speaks for itself, in these words. */
  show_toast?: string;
  toast_text?: string;
}

/**
 * What the service writes: the `ext` of each type, all of it texts. The words stand in the `content`,
 * the JSON `{ "text": … }`.
 */
interface ServiceMessages {
  /** A notice in its chat. With an `avatar` it pops up as if that person had written it. */
  [MessageType.linkNotice]: Popup &
    Links & {
      avatar?: string;
      nick_name?: string;
      /** The least version of the app that can open the link. */
      update_version_code?: string;
      /** "1": it only pops up. */
      no_im_display?: string;
      /** "true": it does not count as unread. */
      "s:do_not_increase_unread"?: string;
    };
  /** Somebody calls. */
  [MessageType.chatInvitation]: Sender & Popup & { room_id: string; scene?: string; tid?: string };
  /**
   * A partner is found, or has accepted. Whom a search has found comes without `from_user`: with it the
   * learner is asked first.
   */
  [MessageType.matchSuccess]: Sender & MatchNews;
  [MessageType.friendRequest]: Sender & Popup;
  /** Nobody is found; without it a search goes on. */
  [MessageType.matchFailed]: object;
  /** Both like each other, and are friends from now on. */
  [MessageType.mutualLike]: Sender & Popup;
  [MessageType.friendshipEnded]: Sender;
  /** How long a call was, in milliseconds, and the message by which it was begun. */
  [MessageType.chatEnded]: Sender & { chat_time?: string; msg_id?: string };
  /** In a call: its words ask for good manners. */
  [MessageType.civilityWarning]: object;
  /** Ends a search or a call, and says why. */
  [MessageType.notice]: Popup;
  /** As well, and she may have no calls from now on. Her profile has the same words. */
  [MessageType.chatForbidden]: Popup;
  /** As well, and she may not use the app from now on. Her profile has the same words. */
  [MessageType.accountForbidden]: Popup;
  /** A dialog that only its buttons close. With the `scene` "1" it comes before others. */
  [MessageType.systemPopup]: Popup & Links & { scene?: string };
  /** From now on the call has another `uuid`. */
  [MessageType.newCallId]: { uuid: string };
  /** In a search: whether another topic will do. */
  [MessageType.confirmTopic]: Popup;
  [MessageType.friendAccepted]: Sender & Popup;
}

/**
 * All else is what two apps tell each other in a call. The service passes it on as it came, with
 * `Sender`, and from the account of who has told it: from any other it does not count. It may have these
 * fields.
 */
type CallField =
  | "failed"
  | "index"
  | "msg_id"
  | "need_help"
  | "ready_time"
  | "request_time"
  | "role"
  | "score"
  | "star"
  | "tid"
  | "time";

export type ExtOf<Type extends MessageType> = Type extends keyof ServiceMessages
  ? ServiceMessages[Type]
  : Sender & Popup & { [Field in CallField]?: string };

type FieldIn<Ext> = Ext extends object ? keyof Ext : never;
export type ExtField = FieldIn<ServiceMessages[keyof ServiceMessages]> | CallField;
