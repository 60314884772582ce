/*
 * Lists the films that lessons and other content refer to, each with its sentence in two
 * languages. A small factory is first bound to a speaker and a kind, which settles the person, the
 * size and the start of the id; each entry then adds only its name, cover and texts. Other code
 * picks films by key from the one exported object, so a film used in several lessons is the same
 * object everywhere and must not be changed by one of them.
 */
import type { Cover } from "../covers";

/** A film of nine seconds in which somebody says one sentence twice, the second time slowly. */
export interface Film {
  /**
   * Made of the kind and the name, as in lesson-seat or feed-market. The media are looked up by
   * ids of this form, with -bare added for word cards, so renaming a film here means renaming its
   * media too.
   */
  id: string;
  width: number;
  height: number;
  /** The id of the person who says it. */
  speaker: string;
  cover: Cover;
  /**
   * When a word of a word book points to this film, the tests want that word in this sentence, so
   * a rewording can break a word far from here.
   */
  english: string;
  chinese: string;
}

/** When the sentence begins, in milliseconds. */
export const saidAt = [600, 4700] as const;

/** The film without its bubble, for word cards: they write the sentence over it. */
export const bareIdOf = ({ id }: Film) => `${id}-bare`;

/**
 * Feed films are upright, 9 to 16, and lesson films lie on their side, 16 to 9. The keys are also
 * the first part of the film ids, so a renamed key changes the id of each film of that kind.
 */
const sizes = {
  feed: { width: 540, height: 960 },
  lesson: { width: 960, height: 540 },
};

/**
 * Takes its arguments in two steps, so that a speaker is named once and not with each film.
 * Without a kind the film is a lesson film: filmsBy("10023") called with "seat" gives the id
 * lesson-seat at 960 by 540.
 */
const filmsBy =
  (speaker: string, kind: keyof typeof sizes = "lesson") =>
  (name: string, cover: Cover, english: string, chinese: string): Film => ({
    ...{ id: `${kind}-${name}`, ...sizes[kind] },
    ...{ speaker, cover, english, chinese },
  });

const xiaolu = filmsBy("10001", "feed");
const luna = filmsBy("10005", "feed");
const emma = filmsBy("10011", "feed");
const anna = filmsBy("10023");
const leo = filmsBy("10021");
const mei = filmsBy("10017");

/**
 * The object has no type annotation, so its exact keys stay known and a misspelt one in a lesson
 * doesn't compile. The id comes from the name passed in and not from the key, so the two have to
 * be kept equal by hand.
 */
export const films = {
  market: xiaolu("market", "shopping", "How much are these apples?", "这些苹果多少钱？"),
  rain: luna("rain", "weather", "It looks like it is going to rain.", "看样子要下雨了。"),
  weekend: emma(
    "weekend",
    "calendar",
    "Do you have any plans for the weekend?",
    "你周末有什么安排吗？",
  ),

  seat: anna("seat", "flight", "Can I have a window seat, please?", "请给我一个靠窗的座位，好吗？"),
  passport: anna("passport", "passport", "Here is my passport.", "这是我的护照。"),
  airport: anna(
    "airport",
    "travel",
    "Excuse me, where is the boarding gate?",
    "请问登机口在哪里？",
  ),
  taxi: anna("taxi", "taxi", "Can you take me to this hotel?", "能送我去这家酒店吗？"),
  change: anna("change", "money", "Thank you. Keep the change.", "谢谢，不用找了。"),
  hotel: anna("hotel", "hotel", "I have a reservation for tonight.", "我订了今晚的房间。"),
  station: anna("station", "directions", "How do I get to the station?", "去车站怎么走？"),
  menu: anna("menu", "restaurant", "Could we see the menu, please?", "能给我们看一下菜单吗？"),
  price: anna("price", "shopping", "How much is this one?", "这个多少钱？"),
  fever: anna("fever", "doctor", "I don't feel well. I have a fever.", "我不太舒服，有点发烧。"),
  ticket: anna(
    "ticket",
    "passport",
    "Can I change my flight to Friday?",
    "我可以把航班改到星期五吗？",
  ),

  coffee: leo(
    "coffee",
    "coffee",
    "Can I have a cup of coffee, please?",
    "请给我来一杯咖啡，好吗？",
  ),
  card: leo("card", "money", "Can I pay by card?", "可以刷卡吗？"),
  thanks: leo("thanks", "heart", "Thank you! That's very kind of you.", "谢谢！你人真好。"),
  weather: leo("weather", "weather", "Lovely weather today, isn't it?", "今天天气真好，是吧？"),
  free: leo("free", "calendar", "Are you free on Friday evening?", "你星期五晚上有空吗？"),

  hello: mei("hello", "greeting", "Hello! Nice to meet you.", "你好！很高兴认识你。"),
  job: mei("job", "work", "I'm the new designer on the team.", "我是团队新来的设计师。"),
  together: mei("together", "meeting", "I look forward to working with you.", "期待和你共事。"),
  company: mei("company", "work", "We make apps for learning English.", "我们做学英语的应用。"),
  begin: mei(
    "begin",
    "meeting",
    "Is everyone here? Let's get started.",
    "人都到齐了吗？我们开始吧。",
  ),
  disagree: mei(
    "disagree",
    "feelings",
    "I see your point, but I don't agree.",
    "我明白你的意思，但我不同意。",
  ),
  reply: mei("reply", "mail", "Thank you for your quick reply.", "感谢您这么快回复。"),
  phone: mei("phone", "calls", "May I speak to Ms. Lin, please?", "请问林女士在吗？"),
  message: mei("message", "calls", "Can I leave a message for her?", "我可以给她留个言吗？"),
  discount: mei("discount", "money", "Can you give us a better price?", "价格可以再优惠一点吗？"),
  welcome: mei("welcome", "greeting", "Welcome! How was your trip?", "欢迎！路上顺利吗？"),
  leave: mei("leave", "calendar", "Can I take Friday off?", "我星期五可以请假吗？"),

  talk: leo("talk", "series", "We need to talk.", "我们得谈谈。"),
  here: leo("here", "series", "What are you doing here?", "你怎么在这儿？"),
  belief: leo("belief", "feelings", "I can't believe you did that!", "真不敢相信，你竟然这么做！"),
  reunion: leo("reunion", "greeting", "Long time no see! How are you?", "好久不见！你好吗？"),
  song: leo("song", "songs", "I can't get this song out of my head.", "这首歌一直在我脑子里转。"),
  sorry: leo("sorry", "heart", "I'm so sorry. It was my fault.", "真对不起，是我的错。"),
  joke: leo("joke", "feelings", "Relax! I'm just kidding.", "放松！我开玩笑的。"),
  love: leo("love", "heart", "I think I'm in love with you.", "我想我爱上你了。"),
};
