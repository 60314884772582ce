import {
  chatIdOf,
  chatsOf,
  historyOf,
  keep,
  noticeType,
  partnerIn,
  send,
  textContent,
  write,
} from "./messages";
import { people } from "./people";
import { store } from "./store";

/** The account that sends the service's notices. */
const noticeAccount = "111055423425";
const firstFriend = "10001";

const answers = [
  "Haha, that's a good one! 😄",
  "Really? Tell me more!",
  "我也是！要不要用英语再说一遍？",
  "Sounds great. Do you have time for a call tonight?",
  "I'm on the subway now. Talk to you in a bit!",
  "好呀，那我们明天接着练。",
];

/** Long enough to read a line and type another. */
const answerTime = 1500;

/** Has the partner answer a message, unless another one follows it. */
export function letAnswer({ uuid, chat, place, sender }: Parameters<typeof send>[0]): void {
  const partner = partnerIn(chat, sender);
  setTimeout(async () => {
    await store.load();
    const [last] = historyOf(chat, partner, { most: 1 });
    const isLast = last?.uuid === uuid;
    if (!isLast || !people.get(partner)) return;
    send(write(chat, partner, textContent(answers[place % answers.length] ?? "")));
  }, answerTime);
}

/** Nobody begins with an empty list. */
export function welcome(user: string): void {
  if (chatsOf(user).length > 0) return;
  const notice = textContent("欢迎来到Mirelo！每天开口十分钟，和好友一起练口语。");
  const greeting = textContent("Hi! 我也在练口语，有空一起聊聊吗？");
  keep(write(chatIdOf(noticeAccount, user), noticeAccount, { type: noticeType, ...notice }));
  keep(write(chatIdOf(firstFriend, user), firstFriend, greeting));
}
