/*
 * Plays the other people in the messenger: they read and answer messages, accept requests, and a
 * stranger may ask for friendship. Their reactions are put off with later, which loads the store
 * before it acts, so conditions are checked against the state at that moment and not at the time
 * of the call. An answer comes from the first pattern that fits the text and goes out through say.
 */
import { MessageType, serviceAccounts } from "@/channels/service/messages";
import { comeOnline } from "./cards";
import { circleOf } from "./friends";
import {
  chatIdOf,
  chats,
  historyOf,
  markRead,
  partnerIn,
  send,
  textIn,
  textContent,
  unreadOf,
  write,
} from "./messages";
import { partnerScript } from "./partner_script";
import { people } from "./people";
import { store } from "./store";
import { invite, tell } from "./tell";

type Message = ReturnType<typeof write>;

interface Answers {
  to: RegExp;
  english: readonly string[];
  chinese: readonly string[];
}

/**
 * letAnswer compares with this very object: an answer taken from it is followed by a call from the
 * partner.
 */
const calls: Answers = {
  to: /闪聊|打给我|打电话|\bcall\b|\bring me\b/i,
  english: ["Sure! I'm calling you now 📞", "Yes, let's do it. Calling!"],
  chinese: ["好呀，我现在打给你 📞", "来！我拨过去了"],
};

/**
 * The first alternative also takes a blank message, so that one is greeted too.
 */
const greetings: Answers = {
  to: /^\s*$|^(hi|hello|hey)\b|^(你好|嗨|哈喽|早上好|晚上好)/i,
  english: ["Hi there! How was your day?", "Hello! Nice to hear from you 😊"],
  chinese: ["嗨！今天开口练了吗？", "Hi! 终于等到你啦 😄"],
};

/**
 * Has no pattern because it is the fallback when no entry of answers fits.
 */
const smallTalk: Omit<Answers, "to"> = {
  english: [
    "Haha, that's a good one! 😄",
    "Really? Tell me more!",
    "Sounds great.",
    "I'm on the subway now. Talk to you in a bit!",
  ],
  chinese: [
    "哈哈哈哈真的假的",
    "我也是！要不要用英语再说一遍？",
    "好呀，那我们明天接着练。",
    "Same here! 一起加油 💪",
  ],
};

/** The first that fits is taken. */
const answers: readonly Answers[] = [
  calls,
  greetings,
  {
    to: /晚安|\bgood ?night\b|\bbye\b|拜拜|明天见/i,
    english: ["Good night! Sleep well 🌙", "See you tomorrow!"],
    chinese: ["晚安，明天见 🌙", "Bye~ 明天继续！"],
  },
  {
    to: /谢|\bthank/i,
    english: ["You're welcome!", "Any time 😊"],
    chinese: ["不客气～", "My pleasure! 客气啥"],
  },
  {
    to: /[?？]|吗|呢/,
    english: [
      "Good question! Let me think…",
      "Yes, I think so. What about you?",
      "Hmm, not really. Why do you ask?",
    ],
    chinese: ["我觉得可以！", "让我想想，用英语怎么说来着…", "Yes! 你也是吗？"],
  },
];

/** Long enough to read a line and type another. */
const answerTime = 1500;
/**
 * Three minutes.
 */
const strangerTime = 180_000;

/** Has the partner read a message and answer it, unless another one follows it. */
export function letAnswer(message: Message): void {
  const { uuid, chat, place, sender: user } = message;
  const partner = partnerIn(chat, user);
  later(answerTime, () => {
    const person = people.get(partner);
    // Of two messages within 1.5 seconds only the second is answered, since the first timer finds
    // another uuid here. The uuid serves for this because sending replaces messageId but keeps the
    // uuid.
    const [last] = historyOf(chat, partner, { most: 1 });
    if (!person || last?.uuid !== uuid || circleOf(user).blocked.includes(partner)) return;
    markRead(chat, partner);
    const text = textIn(message);
    const fitting = answers.find(({ to }) => to.test(text)) ?? smallTalk;
    // The partner's signature decides the language, whatever the learner writes in.
    const isChinese = /\p{Script=Han}/u.test(person.signature);
    const words = isChinese ? fitting.chinese : fitting.english;
    // The place grows with each message, so the answers take turns: place 7 with three answers
    // gives index 1.
    say(partner, user, words[place % words.length] ?? "");
    if (fitting === calls) later(answerTime, () => invite(partner, user));
  });
}

/** Has somebody whom the user has asked become her friend. */
export function letAccept(user: string, person: string): void {
  later(answerTime, () => {
    // The request must still be waiting when the time is up.
    if (!people.get(person) || !circleOf(person).asking.includes(user)) return;
    if (partnerScript.answerTo(MessageType.friendRequest) === "ignore") return;
    tell(person, user, MessageType.friendAccepted);
  });
}

/** After a while somebody new asks, unless there are requests that the user has not seen yet. */
export function letStrangerAsk(user: string): void {
  later(strangerTime, () => {
    const requests = chats.get(chatIdOf(serviceAccounts.requests, user));
    if (requests && unreadOf(requests, user) > 0) return;
    const { friends, blocked, asking } = circleOf(user);
    const known = new Set([...friends, ...blocked, ...asking]);
    // Whoever knows everybody already is asked by nobody.
    const stranger = people.all().find(({ id }) => !known.has(id));
    if (stranger) tell(stranger.id, user, MessageType.friendRequest);
  });
}

/** Has somebody write to a user. */
export function say(person: string, user: string, text: string): void {
  comeOnline(person);
  send(write(chatIdOf(person, user), person, textContent(text)));
}

/**
 * The time is the least delay, as loading the store comes on top.
 */
export function later(time: number, act: () => void): void {
  setTimeout(async () => {
    await store.load();
    act();
  }, time);
}
