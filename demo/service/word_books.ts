export interface Word {
  word: string;
  phonetic: string;
  /** "v. 放弃" */
  meanings: string[];
  example: [english: string, chinese: string];
  /** A film in which somebody says the word. */
  film?: { id: string; english: string; chinese: string };
}

export interface WordBook {
  id: number;
  name: string;
  eng: string;
  fullName: string;
  category: string;
  words: Word[];
}

const word = (
  text: string,
  phonetic: string,
  meanings: string,
  english: string,
  chinese: string,
): Word => ({ word: text, phonetic, meanings: meanings.split("；"), example: [english, chinese] });

const dailyLife: WordBook = {
  id: 12,
  name: "日常生活",
  eng: "daily_life",
  fullName: "日常生活高频词",
  category: "生活",
  words: [
    word(
      "breakfast",
      "ˈbrekfəst",
      "n. 早餐",
      "I usually have eggs for breakfast.",
      "我早餐通常吃鸡蛋。",
    ),
    {
      ...word(
        "rain",
        "reɪn",
        "v. 下雨；n. 雨",
        "Take an umbrella, it may rain.",
        "带把伞，可能会下雨。",
      ),
      film: {
        id: "feed-rain",
        english: "It looks like it is going to rain.",
        chinese: "看起来要下雨了。",
      },
    },
    word(
      "neighbor",
      "ˈneɪbər",
      "n. 邻居",
      "Our neighbor waters the plants when we are away.",
      "我们不在家时，邻居会帮忙浇花。",
    ),
    word("borrow", "ˈbɑːroʊ", "v. 借入", "Can I borrow your pen?", "我能借用一下你的笔吗？"),
    word(
      "kitchen",
      "ˈkɪtʃɪn",
      "n. 厨房",
      "Something in the kitchen smells great.",
      "厨房里有什么东西闻着真香。",
    ),
    {
      ...word(
        "weekend",
        "ˈwiːkend",
        "n. 周末",
        "We went hiking last weekend.",
        "我们上个周末去徒步了。",
      ),
      film: {
        id: "feed-weekend",
        english: "Do you have any plans for the weekend?",
        chinese: "你周末有什么安排吗？",
      },
    },
    word("forget", "fərˈɡet", "v. 忘记", "Don't forget to lock the door.", "别忘了锁门。"),
    word("delicious", "dɪˈlɪʃəs", "adj. 美味的", "This soup is delicious.", "这汤真好喝。"),
    word(
      "library",
      "ˈlaɪbreri",
      "n. 图书馆",
      "The library closes at nine tonight.",
      "图书馆今晚九点关门。",
    ),
    word(
      "invite",
      "ɪnˈvaɪt",
      "v. 邀请",
      "They invited us to their wedding.",
      "他们邀请我们参加婚礼。",
    ),
    {
      ...word(
        "apple",
        "ˈæpl",
        "n. 苹果",
        "An apple a day keeps the doctor away.",
        "一天一苹果，医生远离我。",
      ),
      film: {
        id: "feed-market",
        english: "How much are these apples?",
        chinese: "这些苹果多少钱？",
      },
    },
    word(
      "comfortable",
      "ˈkʌmftəbl",
      "adj. 舒适的",
      "These shoes are really comfortable.",
      "这双鞋真舒服。",
    ),
    word(
      "message",
      "ˈmesɪdʒ",
      "n. 消息；n. 留言",
      "Did you get my message?",
      "你收到我的消息了吗？",
    ),
    word("hungry", "ˈhʌŋɡri", "adj. 饥饿的", "I'm hungry, let's eat.", "我饿了，我们吃饭吧。"),
    word(
      "promise",
      "ˈprɑːmɪs",
      "v. 承诺；n. 诺言",
      "I promise to call you tomorrow.",
      "我保证明天给你打电话。",
    ),
    word("weather", "ˈweðər", "n. 天气", "The weather is lovely today.", "今天天气真好。"),
    word("careful", "ˈkerfl", "adj. 小心的", "Be careful, the floor is wet.", "小心，地板是湿的。"),
    word(
      "habit",
      "ˈhæbɪt",
      "n. 习惯",
      "Reading before bed is a good habit.",
      "睡前阅读是个好习惯。",
    ),
    word(
      "remember",
      "rɪˈmembər",
      "v. 记得",
      "I can't remember where I parked.",
      "我不记得车停在哪儿了。",
    ),
    word("early", "ˈɜːrli", "adv. 早；adj. 早的", "She always gets up early.", "她总是起得很早。"),
  ],
};

export const wordBooks: readonly WordBook[] = [dailyLife];
