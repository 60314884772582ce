/*
 * Writes a past for a user who has no chats yet. The account with the demo's own phone number gets
 * whole conversations, notices, friend requests and calls from the tables below; anybody else gets
 * a greeting and, with an account, one friend request. Times in the tables are relative and turned
 * into dates at the moment of writing, so the past always looks recent. Messages go in first and
 * read marks last, because the marks say how many stay unread.
 */
import { MessageType, serviceAccounts } from "@/channels/service/messages";
import { accounts, ownPhoneNumber } from "./accounts";
import { befriend } from "./friends";
import { chatIdOf, chatsOf, keep, markRead, textContent, write } from "./messages";
import { nowMs } from "./now";
import { invite, notify, tell } from "./tell";

/** Some minutes ago, or at a time of day some days ago. */
type Moment = number | readonly [daysAgo: number, time: string];

/** "<" is the friend's, ">" the learner's. */
type Line = string | { type: number } | { from: "<" | ">"; minutes: number };

/**
 * One friend's chat. Talks stand from oldest to newest, and their lines follow one another from
 * the moment the talk began. The unread number is how many messages at the end the user has not
 * read, such as 2 for both lines of Emma's last talk.
 */
interface FirstChat {
  friend: string;
  unread?: number;
  talks: readonly (readonly [begun: Moment, ...lines: Line[]])[];
}

/**
 * Notes without text, which are sent in the friend's name at the time the talk has reached.
 */
const liked: Line = { type: MessageType.mutualLike };
const accepted: Line = { type: MessageType.friendAccepted };
/**
 * The arrow tells who called. Minutes may have a fraction: 8.7 is a call of 522,000 milliseconds,
 * or 8 minutes 42 seconds.
 */
const call = (from: "<" | ">", minutes: number): Line => ({ from, minutes });

/**
 * A talk that begins some minutes ago needs enough of them for its lines, as writing time is added
 * to each line of text. Fourteen minutes are plenty for two lines; too few would date messages in
 * the future.
 */
const firstChats: readonly FirstChat[] = [
  {
    friend: "10011",
    unread: 2,
    talks: [
      [
        [8, "20:05"],
        liked,
        "< Hi! I'm Emma, from Leeds. Lovely to meet you 😊",
        "> Hi Emma! Nice to meet you too. 我叫小米粒, like a little grain of rice",
        "< Haha, that's easy to remember!",
        "< Are you learning English for work?",
        "> For travel. I want to see Scotland next summer",
        "< Ooh. Take an umbrella. And a second umbrella ☔️",
        "> 😂 My English is not so good, please talk slowly",
        "< It's better than my Chinese! 我的中文很烂",
        "> 哈哈，“很烂”说得特别地道",
      ],
      [
        [6, "19:40"],
        '< Do you have time for a call? We could do "点一杯咖啡"',
        "> Yes! Give me 5 minutes",
        call("<", 8.7),
        "> I was so nervous",
        '< You did great! You only lost the "a" in "a cup of coffee"',
        "> A cup of coffee. A cup of coffee. 记住了 ☕️",
        "< Can I ask you something about Chinese now?",
        "> Sure",
        "< 外卖 and 快递: what's the difference? I always mix them up",
        "> 外卖 is food. 快递 is a parcel, like the things you buy online",
        "< So my 快递 can't be noodles",
        "> It can, but they will be cold 😂",
      ],
      [
        [4, "21:12"],
        '> Emma, is it "I very like it" or "I like it very much"?',
        '< "I like it very much". Or just "I really like it" 👍',
        "> I really like it! Thank you, teacher",
        "< You're welcome, 同学",
      ],
      [
        [2, "20:31"],
        call(">", 15.1),
        "< 15 minutes! That's your record",
        "> And no subtitles in the last round!!",
        "< I noticed. So proud of you 🎉",
        '> Next time "入住酒店"?',
        "< Deal. I'll be the rude receptionist",
        "> Oh no 😱",
      ],
      [
        14,
        "< Hi! I've just made some tea, so I'm free for a while ☕️",
        `< Just write "call" when you're ready and I'll ring you`,
      ],
    ],
  },
  {
    friend: "10007",
    unread: 1,
    talks: [
      [
        [5, "21:30"],
        accepted,
        "< 嗨！我也在练口语，以后一起呀",
        "> 好呀好呀，你练多久了？",
        "< 两个月，还是不敢开口 😂",
        "> 我也是，一开视频就紧张",
        "< 那我们先打字？From now on, only English!",
        '> Good idea! …how do you say "打卡"?',
        "< Umm… check in?",
        "> Check in! 今天打卡成功 ✅",
      ],
      [
        [1, "20:32"],
        call("<", 12.6),
        "< 刚才“问路”我把左右全说反了 🤣",
        "> Turn left. I mean right. I mean left!",
        "< 笑死，老外要被我带到沟里去了",
        "> 明天继续？",
        "< 明天八点半！",
      ],
      [47, "< 我今晚加班，九点可以吗？🥺"],
    ],
  },
  {
    friend: "10001",
    unread: 1,
    talks: [[[1, "22:03"], "< Hi! 我也在练口语，有空一起聊聊吗？"]],
  },
  {
    friend: "10008",
    talks: [
      [
        [2, "07:26"],
        "< 早！跑了八公里，听完一集播客",
        "> 厉害了，听懂多少？",
        "< 一半吧。不对，百分之四十",
        "> 哪个播客？发我一下",
        "< 就叫 Slow Morning English，语速很慢，适合我们",
        "> 收到，明天上班路上听 🎧",
      ],
    ],
  },
  {
    friend: "10004",
    talks: [
      [
        [3, "15:30"],
        "< 小米粒你好，请教一下，“不要冰”怎么说？",
        "> 周叔好！No ice, please.",
        "< No ice, please. 好记",
        "< 上次在多伦多，人家给我一大杯冰",
        "> 哈哈哈哈，下次您就不怕了",
        "< 谢谢你，小老师 👍",
      ],
    ],
  },
  {
    friend: "10014",
    talks: [
      [
        [4, "12:48"],
        liked,
        "< ¡Hola! I mean, hello! ☕️",
        '> Hello Diego! "Hola" is 你好, right?',
        "< Exactly. Now you speak three languages",
        "> One and a half 😅",
      ],
    ],
  },
  {
    friend: "10009",
    talks: [
      [
        [6, "22:15"],
        "> Momo，你上次说不开字幕看的那部剧，难吗？",
        "< 每集才二十分钟，说的都是日常的话",
        "> 我怕一句都听不懂",
        "< 第一遍看热闹，第二遍再关字幕，真的有用",
        "> 学到了！今晚就试",
      ],
    ],
  },
  {
    friend: "10020",
    talks: [
      [
        [9, "18:20"],
        accepted,
        "< Have you ever tried jollof rice?",
        "> No! What is it?",
        "< Rice, tomatoes, pepper and a lot of love 🍚",
        "> Now I'm hungry…",
        "< I'll cook, you bring the 辣条",
        "> Deal!!",
      ],
    ],
  },
  {
    friend: "10015",
    talks: [
      [
        [12, "17:55"],
        "< 今天昆明的云也太好看了",
        "> Like cotton candy!",
        "< Cotton candy，棉花糖！记到小本本上了 ☁️",
      ],
    ],
  },
];

/**
 * The page may bring its own query, as in the course link below.
 */
const link = (page: string) => `plorbkit1555://${page}`;

/**
 * Listed from oldest to newest, so the one that stays unread is the last. The optional third part
 * is handed to notify as it stands, and its values are text, even the numbers.
 */
const firstNotices: readonly [Moment, text: string, ext?: Record<string, string>][] = [
  [[21, "10:02"], "欢迎来到Mirelo！每天开口十分钟，和好友一起练口语。"],
  [
    [20, "20:16"],
    "你已购买《旅行口语：从登机到回家》，随时可以开始上课。",
    { buttons: "去上课", schema: link("CourseDetailPage?courseId=11") },
  ],
  [[14, "09:00"], "上周你闪聊了5次，开口42分钟，超过了76%的同学。这周也继续加油！"],
  [
    [10, "21:08"],
    "看看你的英语等级：每升一级，都会解锁更难的对话。",
    { buttons: "查看", schema: link("showEnglishLevelCards") },
  ],
  [[7, "09:00"], "上周你闪聊了3次，开口28分钟。约上好友，更容易坚持。"],
  [[5, "12:00"], "这条通知只在弹窗里出现。", { no_im_display: "1" }],
  [
    [4, "18:30"],
    "积分可以兑换奖学金了，奖学金能抵扣一半学费。",
    { buttons: "去兑换", schema: link("CreditInfoPage") },
  ],
  [
    [2, "11:00"],
    "新玩法“单词英雄”来了，和好友比一比谁记得牢。",
    { buttons: "立即参加", schema: link("WordHeroPage"), update_version_code: "99999" },
  ],
  [
    [1, "10:20"],
    "你邀请的好友完成了第一次闪聊，10元奖学金已经到账。",
    { buttons: "查看", schema: link("BalancePage2") },
  ],
  [
    190,
    "本周话题“夜市砍价”上线了。找个好友，一个当老板，一个来砍价！",
    { buttons: "去闪聊", schema: link("SpokenEnglishPage") },
  ],
];

/** Who has asked to be a friend, and who has called without being one. */
const firstRequests: readonly [Moment, person: string][] = [
  [[11, "19:12"], "10013"],
  [[6, "08:40"], "10021"],
  [130, "10019"],
  [35, "10017"],
];
/**
 * With minutes the call took place and gets an end; without them there is just the invitation.
 */
const firstInvitations: readonly [Moment, person: string, minutes?: number][] = [
  [[7, "16:05"], "10022"],
  [[3, "20:48"], "10006", 9.4],
  [[1, "19:20"], "10023"],
];

/** Gives a user who comes for the first time what she would have by now. */
export function welcome(user: string): void {
  // Any chat at all stops this, so calling it again for the same user adds nothing. Without the
  // check, the whole past would be written twice.
  if (chatsOf(user).length > 0) return;
  const account = accounts.get(user);
  if (account?.phone === ownPhoneNumber) {
    for (const chat of firstChats) tellPast(user, chat);
    fillServiceChats(user);
    return;
  }
  // The greeting is dated one minute ago and the friend request now, which keeps them in this
  // order. The request needs an account; the greeting does not.
  notify(user, "欢迎来到Mirelo！每天开口十分钟，和好友一起练口语。", { createdAt: momentOf(1) });
  if (account) tell("10001", user, MessageType.friendRequest, { createdAt: momentOf(0) });
}

function tellPast(user: string, { friend, unread, talks }: FirstChat): void {
  // Chat, friendship and messages are all made for the same pair, and the read marks at the end
  // use this id too.
  const chat = chatIdOf(friend, user);
  befriend(user, friend);
  for (const [begun, ...lines] of talks) {
    // A running clock for the talk: text and calls move it on, notes do not. A talk that opens
    // with a note therefore has the note exactly at its beginning and the first text some seconds
    // later.
    let createdAt = momentOf(begun);
    for (const line of lines) {
      if (typeof line === "string") {
        // As long as it takes to write it.
        createdAt += 8000 + 400 * line.length;
        // The first two characters are the arrow and a space. The arrow picks the sender, and the
        // slice below keeps both out of the message. They do count in the length above: "> Sure"
        // has 6 characters and takes 8000 + 6 * 400 = 10,400 milliseconds.
        const sender = line.startsWith(">") ? user : friend;
        keep(write(chat, sender, { ...textContent(line.slice(2)), createdAt }));
      } else if ("type" in line) {
        tell(friend, user, line.type, { createdAt });
      } else {
        // Turns the arrow into who calls whom.
        const [caller, called] = line.from === ">" ? [user, friend] : [friend, user];
        // The clock jumps to the end of the call, so the lines after it are not dated while the
        // two were still talking.
        createdAt = addCall(caller, called, createdAt, line.minutes);
      }
    }
  }
  // The friend has read everything, while the user keeps the given number unread. Both marks wait
  // until all talks are written, so that they cover the newest message.
  markRead(chat, friend);
  markRead(chat, user, unread);
}

/**
 * Fills the three chats of the service accounts: notices, friend requests and invitations. The
 * lists are worked through in their own order, from oldest to newest.
 */
function fillServiceChats(user: string): void {
  const { notices, requests, invitations } = serviceAccounts;
  for (const [moment, text, ext] of firstNotices) {
    notify(user, text, { ext, createdAt: momentOf(moment) });
  }
  for (const [moment, person] of firstRequests) {
    tell(person, user, MessageType.friendRequest, { createdAt: momentOf(moment) });
  }
  for (const [moment, person, minutes] of firstInvitations) {
    // Of the three, the call from 10006 lasted 9.4 minutes and gets an end; the other two remain
    // invitations.
    if (minutes) addCall(person, user, momentOf(moment), minutes);
    else invite(person, user, momentOf(moment));
  }
  // After all writing, as the numbers count from the end: the newest notice, the two requests of
  // 130 and 35 minutes ago, and yesterday's invitation stay unread.
  markRead(chatIdOf(notices, user), user, 1);
  markRead(chatIdOf(requests, user), user, 2);
  markRead(chatIdOf(invitations, user), user, 1);
}

/** Answers when the call was over. */
function addCall(caller: string, called: string, begun: number, minutes: number): number {
  // The id of the invitation goes into the message that ends the call, which ties the two
  // together.
  const { messageId } = invite(caller, called, begun);
  // Rounded, since a fraction of a minute may not multiply to a whole number of milliseconds.
  const time = Math.round(minutes * 60_000);
  const createdAt = begun + time;
  tell(caller, called, MessageType.chatEnded, {
    ext: { chat_time: String(time), msg_id: messageId },
    createdAt,
  });
  // The caller's clock goes on from here: a call of 15.1 minutes returns its beginning plus
  // 906,000 milliseconds.
  return createdAt;
}

/**
 * A plain number counts minutes back from now; a pair names a time of day in the server's time
 * zone. Both give whole milliseconds since 1970.
 */
function momentOf(moment: Moment): number {
  if (typeof moment === "number") return Math.trunc(nowMs()) - moment * 60_000;
  const [daysAgo, time] = moment;
  const [hours = 0, minutes] = time.split(":").map(Number);
  const day = new Date(nowMs());
  // Setting the day works across months: 8 days before 3 May is set as day -5 and becomes 25
  // April. Going by calendar days also keeps the time of day right when the clocks change in
  // between.
  day.setDate(day.getDate() - daysAgo);
  // setHours returns the new time in milliseconds, and the zeros clear the seconds and
  // milliseconds left over from now.
  return day.setHours(hours, minutes, 0, 0);
}
