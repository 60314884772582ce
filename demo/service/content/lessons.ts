/*
 * Sets out which lessons each course has and which films each lesson shows. The courses are keyed
 * by id, and both the lessons in a course and the films in a lesson are ordered lists. The films
 * are references to the shared entries of films, so one film can serve several lessons and a
 * corrected sentence shows up in all of them. Nothing here gives a lesson an id.
 */
import type { Cover } from "../covers";
import { type Film, films } from "./films";

/**
 * The list below is typed with plain string keys, so the compiler accepts any course id, and an
 * unknown one yields undefined at run time in spite of the type. Code that looks up a course has
 * to check for that.
 */
interface Lesson {
  name: string;
  /**
   * Chosen for the lesson and not taken from its films: the first lesson of course 11 has the
   * cover flight, which is that of its first film, while the lesson on rebooking has calendar
   * though its films have passport and flight.
   */
  cover: Cover;
  /**
   * The order counts, as the clips of a lesson follow each other, and the list may not be empty,
   * because the lesson data always starts at clip0. A lesson marked as watched has just one film
   * in the list below, while the others have one to three.
   */
  films: Film[];
  /** How it is watched, if it has no challenge. */
  watched?: "upright" | "sideways";
}

/** The lessons of each course. */
export const lessons: Record<string, Lesson[]> = {
  "11": [
    { name: "第一次登机", cover: "flight", films: [films.seat, films.passport, films.airport] },
    { name: "机场常用句", cover: "travel", films: [films.airport], watched: "upright" },
    { name: "过海关", cover: "passport", films: [films.passport] },
    { name: "坐出租车", cover: "taxi", films: [films.taxi, films.change] },
    { name: "办理入住", cover: "hotel", films: [films.hotel, films.passport] },
    { name: "问路", cover: "directions", films: [films.station] },
    { name: "在餐厅点菜", cover: "restaurant", films: [films.menu, films.coffee] },
    { name: "小费怎么给", cover: "money", films: [films.change], watched: "upright" },
    { name: "买纪念品", cover: "shopping", films: [films.price, films.card] },
    { name: "生病了怎么办", cover: "doctor", films: [films.fever] },
    { name: "改签机票", cover: "calendar", films: [films.ticket, films.seat] },
    { name: "回家路上", cover: "home", films: [films.taxi] },
  ],
  "12": [
    { name: "你好，一杯拿铁", cover: "coffee", films: [films.coffee, films.card, films.thanks] },
    { name: "咖啡名字怎么读", cover: "exams", films: [films.coffee], watched: "upright" },
    { name: "聊聊天气", cover: "weather", films: [films.weather] },
    { name: "第一次见面", cover: "greeting", films: [films.hello] },
    { name: "约朋友出来", cover: "calendar", films: [films.free] },
    { name: "英国人爱说的话", cover: "series", films: [films.weather], watched: "sideways" },
    { name: "夸奖与感谢", cover: "heart", films: [films.thanks] },
    { name: "说再见", cover: "travel", films: [films.thanks] },
  ],
  "13": [
    { name: "自我介绍", cover: "greeting", films: [films.hello, films.job, films.together] },
    { name: "商务礼仪", cover: "meeting", films: [films.together], watched: "upright" },
    { name: "介绍公司", cover: "work", films: [films.company] },
    { name: "预约会议", cover: "calendar", films: [films.free] },
    { name: "参加会议", cover: "meeting", films: [films.begin, films.disagree] },
    { name: "表达不同意见", cover: "feelings", films: [films.disagree] },
    { name: "写一封邮件", cover: "mail", films: [films.reply, films.together] },
    { name: "邮件开头和结尾", cover: "exams", films: [films.reply], watched: "upright" },
    { name: "打电话", cover: "calls", films: [films.phone, films.message] },
    { name: "留言", cover: "mail", films: [films.message] },
    { name: "介绍产品", cover: "work", films: [films.company] },
    { name: "谈价格", cover: "money", films: [films.discount] },
    { name: "接待客人", cover: "greeting", films: [films.welcome] },
    { name: "出差", cover: "travel", films: [films.hotel, films.taxi] },
    { name: "请假", cover: "calendar", films: [films.leave] },
    { name: "下班后的闲聊", cover: "coffee", films: [films.free] },
  ],
  "14": [
    { name: "听懂第一句台词", cover: "series", films: [films.talk, films.here, films.belief] },
    { name: "连读的秘密", cover: "exams", films: [films.here], watched: "upright" },
    { name: "打招呼的花样", cover: "greeting", films: [films.reunion, films.hello] },
    { name: "生气的时候", cover: "feelings", films: [films.belief, films.talk] },
    { name: "片头曲里的英语", cover: "songs", films: [films.song], watched: "upright" },
    { name: "道歉", cover: "heart", films: [films.sorry] },
    { name: "开玩笑", cover: "feelings", films: [films.joke] },
    { name: "表白", cover: "heart", films: [films.love] },
    { name: "吵架与和好", cover: "home", films: [films.belief, films.sorry] },
    { name: "大结局", cover: "series", films: [films.reunion] },
  ],
};
