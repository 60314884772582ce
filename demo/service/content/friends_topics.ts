/*
 * Supplies five dialogues about getting to know people and keeping friends, from a first hello to
 * an argument about phones. Each line pairs the English with its Chinese meaning, and the order of
 * the lines is the order of the talk, so they can't be sorted or regrouped. The translations are
 * free where a literal one would sound odd, as in the last line of 1604, so they can't be matched
 * word by word with the starred English words. Both texts of a line must be filled, because the
 * content test rejects a dialogue with an empty one.
 */
import type { TopicCategory } from "./topic_category";

/**
 * The levels here are 0, 1, 2, 4 and 5. The gap at 3 is allowed, because the test asks for all six
 * levels only over the categories together, but a topic with a level above 5 would fail it. The
 * last topic has eleven lines, so with turns taken one by one the first speaker has six and the
 * other five, both above the least of four. Times and names recur inside a dialogue: in 1603 the
 * film is at eight and dinner comes first, so the friends meet at six, and a new time for one
 * needs a look at the other.
 */
export const friendsTopics: TopicCategory = {
  id: "16",
  name: "交朋友",
  nameEn: "Making Friends",
  topics: [
    {
      id: "1601",
      name: "初次见面",
      cover: "greeting",
      level: 0,
      lines: [
        ["Hello! What's your *name?", "你好！你叫什么名字？"],
        ["Hi, I'm *Jack. And you?", "嗨，我叫杰克。你呢？"],
        ["I'm Mia. Nice to *meet you.", "我叫米娅。很高兴认识你。"],
        ["Nice to meet you, *too.", "我也很高兴认识你。"],
        ["Where are you *from?", "你是哪里人？"],
        ["I'm from *Canada. How about you?", "我是加拿大人。你呢？"],
        ["I'm from *China. I live in *Shanghai.", "我是中国人，住在上海。"],
        ["Wow! I *love Chinese *food.", "哇！我特别喜欢中国菜。"],
      ],
    },
    {
      id: "1602",
      name: "聊聊爱好",
      cover: "sports",
      level: 1,
      lines: [
        ["What do you do in your *free *time?", "你空闲时间做什么？"],
        ["I play the *guitar, but I'm not very *good.", "我弹吉他，不过弹得不太好。"],
        ["That's cool! What *music do you play?", "真酷！你弹什么音乐？"],
        ["Mostly old *songs. What about you?", "大多是老歌。你呢？"],
        ["I love *dancing. I go to a class every *Friday.", "我喜欢跳舞，每周五都去上课。"],
        ["Is it *hard to learn?", "难学吗？"],
        [
          "A little, but it's a lot of *fun. You should *try it!",
          "有一点，但很有意思。你应该试试！",
        ],
        ["Me? I can't dance at *all!", "我？我完全不会跳舞！"],
        ["Nobody can at *first. Come with me next *week!", "一开始谁都不会。下周跟我一起来吧！"],
        ["Okay, but please don't *laugh.", "好吧，但你可别笑我。"],
      ],
    },
    {
      id: "1603",
      name: "约朋友看电影",
      cover: "series",
      level: 2,
      lines: [
        ["Are you doing anything on Saturday *night?", "你周六晚上有安排吗？"],
        ["Not really. *Why?", "没什么安排。怎么了？"],
        ["There's a *funny new movie. Do you want to *see it?", "有部新电影很搞笑。你想看吗？"],
        ["Sure! What time does it *start?", "好啊！几点开始？"],
        ["At *eight. We could have *dinner first.", "八点。我们可以先吃晚饭。"],
        ["Good idea. I know a great *noodle *shop nearby.", "好主意。我知道附近有家很棒的面馆。"],
        ["Perfect. Let's *meet there at *six.", "太好了。那我们六点在那儿见。"],
        ["Should I buy the *tickets *online?", "要我在网上买票吗？"],
        ["Yes, please. I'll *pay for the *popcorn.", "好呀，爆米花我请。"],
        ["Make it a *large one!", "要大桶的！"],
      ],
    },
    {
      id: "1604",
      name: "迟到之后",
      cover: "calendar",
      level: 4,
      lines: [
        [
          "There you are! I've been *sitting here for almost an *hour.",
          "你可来了！我在这儿坐了快一个小时了。",
        ],
        ["I'm *terribly sorry. I completely forgot the *time.", "真的非常抱歉，我完全忘了时间。"],
        [
          "You could at *least have *called. I was starting to worry.",
          "你至少可以打个电话吧。我都开始担心了。",
        ],
        [
          "You're right. My phone was *dead, but that's no *excuse.",
          "你说得对。我手机没电了，但这不是借口。",
        ],
        [
          "You know this is the *third time this *month, don't you?",
          "你知道这是这个月第三次了吧？",
        ],
        [
          "I do, and I feel *awful. How can I make it *up to you?",
          "知道，我也很过意不去。我怎么做才能弥补呢？",
        ],
        ["Well, you could *start by buying me another *coffee.", "嗯，你可以先请我再喝一杯咖啡。"],
        [
          "Of course. And from now on, I'll set an *alarm *before we meet.",
          "当然。从今以后，我们见面前我都会定闹钟。",
        ],
        ["I'll *believe it when I *see it. Come on, sit down.", "等你做到了我再信。好了，坐下吧。"],
        [
          "Thanks for *waiting. You're a *better friend than I deserve.",
          "谢谢你一直等我。有你这样的朋友，是我的福气。",
        ],
      ],
    },
    {
      id: "1605",
      name: "放下手机",
      cover: "calls",
      level: 5,
      lines: [
        [
          "I *deleted three apps last week, and I already feel *calmer.",
          "我上周删了三个应用，已经觉得平静多了。",
        ],
        [
          "Really? I'd *panic if I couldn't check the *news every hour.",
          "真的吗？要是不能每小时看看新闻，我会发慌的。",
        ],
        [
          "That's what I thought, but it *turns out I *hardly miss anything.",
          "我原来也这么想，结果发现几乎没错过什么。",
        ],
        [
          "But how do you *keep in *touch with your friends abroad?",
          "可你怎么跟国外的朋友保持联系呢？",
        ],
        [
          "I call them. One real *conversation is worth a hundred *likes.",
          "我给他们打电话。一次真正的交谈抵得上一百个赞。",
        ],
        [
          "You have a *point. I can't *remember the last time I finished a book.",
          "你说得有道理。我都不记得上次看完一本书是什么时候了。",
        ],
        [
          "Then why not *leave your phone in another room after *dinner?",
          "那为什么不在晚饭后把手机放到另一个房间呢？",
        ],
        [
          "That's *easier said than done. I even use it as my *alarm clock.",
          "说起来容易做起来难。我连闹钟都用它。",
        ],
        [
          "A real alarm clock costs *less than a pizza. No more *excuses!",
          "一个真正的闹钟比一个披萨还便宜。别再找借口了！",
        ],
        [
          "Fine, you've *convinced me. Let me look up where to *buy one.",
          "好吧，你说服我了。我查一下哪儿能买到。",
        ],
        ["On your *phone, I *suppose?", "用手机查，对吧？"],
      ],
    },
  ],
};
