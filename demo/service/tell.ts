import { type ExtOf, MessageType, type Sender, serviceAccounts } from "@/channels/service/messages";
import { cardOf, comeOnline } from "./cards";
import { ask, befriend, circleOf, part } from "./friends";
import { chatIdOf, keep, send, sendUnkept, textContent, write } from "./messages";

/** From here on apps send a lost score again. */
export const versionCode = "22201";

type Ext = Record<string, string>;

interface Options<Type extends MessageType> {
  /** What `tell` does not know by itself. */
  ext?: Omit<ExtOf<Type>, keyof Sender> | undefined;
  /** Of a message that has long been there: nobody is told of it. */
  createdAt?: number;
}

/** What a message says and offers when it pops up over the app. */
const popups: Record<number, Ext> = {
  [MessageType.chatInvitation]: { pop_window_title: "邀请你聊英文", buttons: "立刻闪聊" },
  [MessageType.friendRequest]: { pop_window_title: "想加你为好友", buttons: "拒绝,同意" },
  [MessageType.mutualLike]: { pop_window_title: "也喜欢你，打个招呼吧", buttons: "发消息,闪聊" },
  [MessageType.friendAccepted]: { pop_window_title: "同意了你的好友申请", buttons: "知道了" },
  [MessageType.challengeOnTopic]: { pop_window_title: "想和你换个主题聊", buttons: "拒绝,同意" },
  [MessageType.exchangeRoles]: { pop_window_title: "想和你互换角色", buttons: "拒绝,同意" },
  [MessageType.retry]: { pop_window_title: "想和你重来一次", buttons: "拒绝,同意" },
  [MessageType.retryWithoutSubtitle]: {
    pop_window_title: "想关掉字幕重来一次",
    buttons: "关字幕聊,开字幕聊,拒绝",
  },
  [MessageType.exchangeRolesWithoutSubtitle]: {
    pop_window_title: "想关掉字幕，和你互换角色",
    buttons: "关字幕聊,开字幕聊,拒绝",
  },
  [MessageType.challenge]: { pop_window_title: "想继续挑战" },
};

/** What stands in chats. */
const kept = new Set([
  MessageType.linkNotice,
  MessageType.chatInvitation,
  MessageType.friendRequest,
  MessageType.mutualLike,
  MessageType.friendshipEnded,
  MessageType.chatEnded,
  MessageType.friendAccepted,
]);

const effects: Record<number, (sender: string, receiver: string) => void> = {
  [MessageType.friendRequest]: ask,
  [MessageType.mutualLike]: befriend,
  [MessageType.friendAccepted]: befriend,
  [MessageType.friendshipEnded]: part,
};

/**
 * Has one user tell another what is no text: that she invites her, likes her, has left the call.
 * It changes their friendship as well, where that is what it says.
 */
export function tell<Type extends MessageType>(
  sender: string,
  receiver: string,
  type: Type,
  { ext, createdAt }: Options<Type> = {},
) {
  if (!createdAt) comeOnline(sender);
  effects[type]?.(sender, receiver);
  const all = { ...introductionOf(sender, receiver), ...popups[type], ...ext };
  const draft = { type, content: "{}", ext: all, createdAt };
  if (!kept.has(type)) return sendUnkept(chatIdOf(sender, receiver), sender, draft);
  return deliver(write(chatFor(sender, receiver, type), sender, draft), createdAt);
}

/** Has somebody call a user, and wait for her. */
export function invite(sender: string, receiver: string, createdAt?: number) {
  return tell(sender, receiver, MessageType.chatInvitation, {
    ext: { room_id: `${sender}-${crypto.randomUUID()}`, scene: "1" },
    createdAt,
  });
}

/** Puts a notice among those of a user, or tells her something that is in no chat. */
export function notify<Type extends MessageType = MessageType.linkNotice>(
  user: string,
  text: string,
  options: Options<Type> & { type?: Type | undefined } = {},
) {
  const { type = MessageType.linkNotice, createdAt } = options;
  const { notices } = serviceAccounts;
  const chat = chatIdOf(notices, user);
  const ext: Ext = { ...options.ext };
  const draft = { type, ...textContent(text), createdAt };
  if (!kept.has(type)) return sendUnkept(chat, notices, { ...draft, ext });
  const all = { hide_pop_window: "1", ...ext };
  return deliver(write(chat, notices, { ...draft, ext: all }), createdAt);
}

const deliver = (message: ReturnType<typeof write>, createdAt: number | undefined) =>
  createdAt ? keep(message) : send(message);

/** Requests have a chat of their own, as have the calls of who is no friend. */
function chatFor(sender: string, receiver: string, type: MessageType): string {
  const { requests, invitations } = serviceAccounts;
  if (type === MessageType.friendRequest) return chatIdOf(requests, receiver);
  const isCall = type === MessageType.chatInvitation || type === MessageType.chatEnded;
  const isFriend = circleOf(receiver).friends.includes(sender);
  return chatIdOf(isCall && !isFriend ? invitations : sender, receiver);
}

function introductionOf(sender: string, receiver: string): Ext {
  const { nick_name = "", avatar, gender = 0 } = cardOf(sender) ?? {};
  return {
    from_user: sender,
    target_user: `12:${sender}`,
    nick_name,
    ...(avatar && { avatar }),
    gender: String(gender),
    is_friend: circleOf(receiver).friends.includes(sender) ? "1" : "0",
    target_update_version_code: versionCode,
  };
}
