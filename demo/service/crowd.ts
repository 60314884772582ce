/*
 * Fills the message store with sample data in bulk: a long chat between two people, or a crowd of
 * friends with one message apiece. Both functions cycle through the same fixed sentences, write
 * messages oldest first with dates counted back from the present, and set the read marks after
 * writing.
 */
import { befriend } from "./friends";
import { chatIdOf, keep, markRead, textContent, write } from "./messages";
import { nowMs } from "./now";
import { people } from "./people";

const sentences = [
  "Have you finished today's words?",
  "还差五个，马上！",
  'I tried "办理登机" with the machine. 三颗星 ⭐️⭐️⭐️',
  "厉害了，我还卡在第二句",
  "Which sentence? I can read it to you.",
  '"Could I have a window seat, please?" 一紧张就念成 winter seat 😂',
  "A winter seat! That's a cold one.",
  "哈哈哈哈，那我要一个 summer seat",
  "Let's do it together tomorrow, I'll be the clerk and you can be late for your plane again.",
  "好，明天老时间",
];

const minute = 60_000;

/** Adds read messages to a chat, from weeks ago to now. */
export function fillChat(user: string, partner: string, count: number): void {
  const chat = chatIdOf(user, partner);
  const now = Math.trunc(nowMs());
  for (let left = count; left > 0; left--) {
    // Counting down makes the dates rise: with a count of 3 the messages are 21, 14 and 7 minutes
    // old. The last one has left = 1, which is odd, so the partner has the final word.
    const sender = left % 2 ? partner : user;
    const text = sentences[(count - left) % sentences.length] ?? "";
    keep(write(chat, sender, { ...textContent(text), createdAt: now - left * 7 * minute }));
  }
  markRead(chat, user);
  markRead(chat, partner);
}

/**
 * Without the trim, the line break that opens both lists would give an empty first word.
 */
const words = (text: string) => text.trim().split(/\s+/);
const names = words(`
  小鱼 阿杰 栗子 Coco 大白 木木 Yuki 阿宁 土豆 Leo
  团子 小北 七七 Mia 老陈 乐乐 Ivy 橙子 阿飞 糯米`);
const habits = words(`
  爱早起 背单词 不吃辣 去看海 的日常 开口了 慢慢来 爱听歌 喝咖啡 在路上 要加油 爱画画 睡不醒
  学英语 看日落 练口语 跑得快 爱做饭 数星星 不熬夜 养了猫 爱看书 在发呆 去旅行 不迷路`);

/** Adds people who are friends of the user. Each has written something; every tenth is unread. */
export function addFriends(user: string, count: number): void {
  const looks = people.all();
  for (let index = 0; index < count; index++) {
    const id = String(20_001 + index);
    const like = looks[index % looks.length];
    if (!like) return;
    // The habit changes after a full round of the 20 names: index 0 gives 小鱼爱早起 and index 20 gives
    // 小鱼背单词. With 25 habits, a nickname first repeats at index 500.
    const habit = habits[Math.floor(index / names.length) % habits.length];
    const nickname = `${names[index % names.length]}${habit}`;
    const avatar = `https://www.mirelo.example/avatar/${id}.svg`;
    people.put({ ...like, id, nickname, avatar });
    befriend(user, id);
    const chat = chatIdOf(user, id);
    const content = textContent(sentences[index % sentences.length] ?? "");
    const createdAt = Math.trunc(nowMs()) - (count - index) * 97 * minute;
    keep(write(chat, id, { ...content, createdAt }));
    markRead(chat, user, index % 10 ? 0 : 1);
  }
}
