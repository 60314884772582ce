/*
 * Provides five dialogues set at home or around it: a morning, a new neighbor, a visit to the
 * doctor, a flat to rent and a loud party. As in the other categories, the entries are only
 * sentence pairs with starred words, and the meaning of the stars is left to the code that reads a
 * topic. Two starred words may stand side by side, as down and right do in 1205, and then each has
 * a star of its own. Punctuation follows a starred word directly, so a reader of these lines must
 * expect a comma or question mark at its end.
 */
import type { TopicCategory } from "./topic_category";

/**
 * The dialogues have 8, 10, 12, 11 and 11 lines, so their length doesn't simply grow with the
 * level, and no code should count on a fixed one. The shortest one still gives each speaker four
 * lines, which is just the least the test accepts: taking one line out of 1201 would fail it.
 * Level 4 is missing here and has to come from another category. The ids start with 12, which is
 * also the key of a course in the lessons, so an id alone doesn't tell which of the two is meant.
 */
export const homeTopics: TopicCategory = {
  id: "12",
  name: "生活·居家",
  nameEn: "At Home",
  topics: [
    {
      id: "1201",
      name: "早上好",
      cover: "home",
      level: 0,
      lines: [
        ["Good *morning! Did you *sleep well?", "早上好！睡得好吗？"],
        ["Yes, thanks. Is there any *coffee?", "很好，谢谢。有咖啡吗？"],
        ["Yes, it's on the *table.", "有，在桌上。"],
        ["Great. How's the *weather?", "太好了。天气怎么样？"],
        ["It's *sunny, but a bit *cold.", "晴天，不过有点冷。"],
        ["Then I'll take a *jacket.", "那我带件外套。"],
        ["Will you be home for *dinner?", "你回家吃晚饭吗？"],
        ["Yes, I'll be back at *six. See you!", "回来，我六点到家。回头见！"],
      ],
    },
    {
      id: "1202",
      name: "新邻居",
      cover: "greeting",
      level: 1,
      lines: [
        ["Hi! Are you the new *neighbor?", "你好！你是新来的邻居吗？"],
        ["Yes, I *moved in yesterday. I'm Tom.", "是的，我昨天搬来的。我叫汤姆。"],
        [
          "Nice to *meet you, Tom. I'm Lucy, from *upstairs.",
          "很高兴认识你，汤姆。我叫露西，住在楼上。",
        ],
        ["Nice to meet you, too. It's so *quiet here.", "我也很高兴认识你。这里真安静。"],
        ["It is. And the *park is just across the *street.", "是啊，而且公园就在马路对面。"],
        ["Wonderful! I like to *run in the *morning.", "太棒了！我喜欢早上跑步。"],
        ["Me, too. We can go *together sometime.", "我也是。改天我们可以一起去。"],
        ["I'd *love to. Is there a *supermarket near here?", "好啊。这附近有超市吗？"],
        [
          "Yes, there's one on the *corner. Do you need any *help?",
          "有，拐角就有一家。需要帮忙吗？",
        ],
        ["No, I'm fine. Thanks for *asking!", "不用，谢谢你的关心！"],
      ],
    },
    {
      id: "1203",
      name: "看医生",
      cover: "doctor",
      level: 2,
      lines: [
        ["Come in and have a *seat. What's the *matter?", "请进，请坐。哪里不舒服？"],
        ["I have a *sore throat and a *headache.", "我嗓子疼，头也疼。"],
        ["How *long have you felt like this?", "这样多久了？"],
        ["Since *Monday. It got *worse last night.", "从周一开始，昨晚更严重了。"],
        ["Do you have a *fever?", "发烧吗？"],
        ["A little. I felt very *hot this morning.", "有一点，今天早上觉得身上很烫。"],
        ["Let me take a look. Open your *mouth, please.", "我看一下，请张嘴。"],
        ["Is it anything *serious?", "严重吗？"],
        ["No, it's just a bad *cold. Drink a lot of *water.", "不严重，只是重感冒。多喝水。"],
        ["Can I go to *work tomorrow?", "我明天能上班吗？"],
        ["No, you need to *rest. Stay *home for two days.", "不行，你需要休息。在家待两天吧。"],
        ["Okay. Thank you, *doctor.", "好的，谢谢医生。"],
      ],
    },
    {
      id: "1204",
      name: "看房子",
      cover: "home",
      level: 3,
      lines: [
        [
          "Here we are. It has two *bedrooms and a small *balcony.",
          "到了。这里有两间卧室和一个小阳台。",
        ],
        ["It's much *brighter than it looked in the *pictures.", "比照片上看起来明亮多了。"],
        ["The windows face *south, so you get *sunlight all day.", "窗户朝南，所以整天都有阳光。"],
        ["Great. Is the *furniture included in the *rent?", "太好了。租金包含家具吗？"],
        ["Yes, everything you see, *except the *piano.", "包含，您看到的都算，钢琴除外。"],
        ["And how much are *water and *electricity?", "那水电费是多少？"],
        [
          "About sixty dollars a month, a little *more in *winter.",
          "每月大约六十美元，冬天稍微多一点。",
        ],
        ["I have a small *dog. Would that be a *problem?", "我有一只小狗，会不会不方便？"],
        ["Not at all, as long as the *neighbors don't *complain.", "没关系，只要邻居不投诉就行。"],
        ["Then I'd like to *take it. When could I *move in?", "那我想租下来。什么时候可以入住？"],
        [
          "On the *first of next month. I'll send you the *contract tonight.",
          "下个月一号。我今晚把合同发给您。",
        ],
      ],
    },
    {
      id: "1205",
      name: "深夜的音乐",
      cover: "songs",
      level: 5,
      lines: [
        [
          "Sorry to *bother you so late, but could we talk about the *music?",
          "抱歉这么晚打扰你，我们能谈谈音乐的事吗？",
        ],
        [
          "Oh no, is it that *loud? I honestly thought the walls were *thicker.",
          "哎呀，有那么吵吗？我真以为墙挺厚的。",
        ],
        [
          "I'm afraid they aren't. I can *practically sing along from my *bedroom.",
          "恐怕不厚。我在卧室里都快能跟着唱了。",
        ],
        [
          "How *embarrassing! It's my sister's *graduation party, and we forgot the time.",
          "真不好意思！这是我妹妹的毕业派对，我们忘了时间。",
        ],
        [
          "*Congratulations to her! I wouldn't *mind, but I have an early flight tomorrow.",
          "恭喜她！我本来不介意的，可我明天要赶早班飞机。",
        ],
        ["Say no more. I'll turn it *down *right away.", "不用多说，我马上把声音调小。"],
        ["Thank you. I didn't *mean to *spoil the party.", "谢谢。我并不想扫大家的兴。"],
        [
          "You didn't. I'd *rather hear it from you than from the *police.",
          "没有的事。我宁愿听你说，也不想等警察上门。",
        ],
        [
          "It would take more than a few *songs to make me *call them.",
          "就几首歌，我还不至于报警。",
        ],
        [
          "Good to know. Let me *make it up to you with some *cake tomorrow.",
          "那我就放心了。明天我请你吃蛋糕赔罪吧。",
        ],
        ["Make it the day *after, and it's a *deal.", "改成后天，就一言为定。"],
      ],
    },
  ],
};
