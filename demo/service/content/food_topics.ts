/*
 * Holds five dialogues about food and drink as plain data, each line a pair of an English sentence
 * and its Chinese translation. In the English a star stands straight before a word, with no space
 * between, and each line has one or two of them. The lines read as two people speaking in turn, so
 * a single line put in or taken out would shift the turns of those after it. Nothing is worked out
 * here: dialogueOf turns a topic into lines with roles and left-out words, and the content test
 * checks that result for the topics it gets.
 */
import type { TopicCategory } from "./topic_category";

/**
 * A topic id is the category id and two digits for the place, so the fifth topic is 1105 and a
 * sixth would be 1106. The test compares the ids of all categories in one list, so they may not
 * repeat elsewhere. The key 11 in the lessons is a course and has nothing to do with this
 * category. Later lines lean on earlier ones: in 1102 two boxes cost five dollars and the customer
 * then takes two boxes, and in 1105 the wish for no nuts leads to the allergy. Change such details
 * together, and in both languages.
 */
export const foodTopics: TopicCategory = {
  id: "11",
  name: "生活·美食",
  nameEn: "Food and Drink",
  topics: [
    {
      id: "1101",
      name: "点一杯咖啡",
      cover: "coffee",
      level: 0,
      lines: [
        ["Hi! What can I *get you?", "你好！想喝点什么？"],
        ["A *latte, please.", "请给我一杯拿铁。"],
        ["*Hot or *iced?", "热的还是冰的？"],
        ["*Hot, please.", "热的，谢谢。"],
        ["What *size would you like?", "要多大杯的？"],
        ["*Medium, please.", "中杯。"],
        ["That's *four *dollars.", "一共四美元。"],
        ["Here you are. *Thank you!", "给你，谢谢！"],
      ],
    },
    {
      id: "1102",
      name: "逛超市",
      cover: "shopping",
      level: 1,
      lines: [
        ["Excuse me, where's the *milk?", "请问，牛奶在哪儿？"],
        ["It's in the back, next to the *eggs.", "在最里面，鸡蛋旁边。"],
        ["Thanks. Do you have any *fresh *bread?", "谢谢。有新鲜面包吗？"],
        ["Yes, it just came out of the *oven.", "有，刚出炉的。"],
        ["Great! How much are the *strawberries?", "太好了！草莓多少钱？"],
        ["They're on *sale today. Two boxes for *five dollars.", "今天特价，两盒五美元。"],
        ["I'll *take two boxes, then.", "那我要两盒。"],
        ["Do you need a *bag?", "需要袋子吗？"],
        ["No, thanks. I *brought my own.", "不用了，谢谢，我自己带了。"],
        ["Great. You can *pay over there.", "好的，请到那边付款。"],
      ],
    },
    {
      id: "1103",
      name: "打电话订位",
      cover: "calls",
      level: 2,
      lines: [
        [
          "Good evening, Garden Kitchen. How can I *help you?",
          "晚上好，这里是花园厨房。有什么可以帮您？",
        ],
        ["Hi, I'd like to *book a *table for Saturday night.", "你好，我想订周六晚上的位子。"],
        ["Sure. For how *many *people?", "好的，请问几位？"],
        ["*Four, including a *child.", "四位，其中有一个孩子。"],
        ["What *time would you like to come?", "您想几点来？"],
        ["Around *seven, if that's *possible.", "可以的话，七点左右。"],
        [
          "I'm afraid seven is *full. Would seven *thirty be okay?",
          "抱歉，七点已经订满了。七点半可以吗？",
        ],
        [
          "Seven thirty is *fine. Could we sit by the *window?",
          "七点半可以。我们能坐靠窗的位子吗？",
        ],
        ["Of *course. May I have your *name, please?", "当然可以。请问怎么称呼您？"],
        ["It's *Chen. Thank you very much.", "我姓陈，非常感谢。"],
      ],
    },
    {
      id: "1104",
      name: "今晚谁做饭",
      cover: "restaurant",
      level: 3,
      lines: [
        ["I'm *starving. Whose *turn is it to cook tonight?", "我快饿死了。今晚轮到谁做饭？"],
        ["Yours, I think. I made *dinner *yesterday.", "应该是你。昨天的晚饭是我做的。"],
        [
          "Fine, but we've got almost *nothing in the *fridge.",
          "好吧，可是冰箱里几乎什么都没有了。",
        ],
        ["There are still some *tomatoes and six *eggs.", "还有几个西红柿和六个鸡蛋。"],
        [
          "Then I'll make my mom's *favorite, tomatoes with *scrambled eggs.",
          "那我就做我妈最爱的西红柿炒鸡蛋。",
        ],
        ["Sounds good. Do you want me to *wash the *rice?", "听起来不错。要我淘米吗？"],
        ["Yes, please, and could you *chop an *onion?", "好呀，再帮我切个洋葱行吗？"],
        ["Sure, but onions always make me *cry.", "行，不过我一切洋葱就流泪。"],
        ["Just keep the *window open. It really *helps.", "把窗户开着就好，真的管用。"],
        ["Okay, chef. Call me if you *need *anything else.", "好的，大厨。还需要什么就叫我。"],
      ],
    },
    {
      id: "1105",
      name: "菜上错了",
      cover: "restaurant",
      level: 4,
      lines: [
        ["Excuse me, I'm *afraid this isn't what I *ordered.", "不好意思，这好像不是我点的菜。"],
        ["I'm so sorry about that. May I ask what you *ordered?", "非常抱歉。请问您点的是什么？"],
        [
          "The *grilled fish with vegetables, but this looks like *chicken.",
          "烤鱼配蔬菜，可这看着像是鸡肉。",
        ],
        [
          "You're *absolutely right. I must have *mixed up the tables.",
          "您说得对，我一定是把桌号弄混了。",
        ],
        ["It *happens. How long will the fish *take?", "没关系，难免的。鱼要等多久？"],
        [
          "About ten minutes. Can I bring you a *salad while you *wait?",
          "大约十分钟。您等的时候，我先给您上一份沙拉好吗？",
        ],
        [
          "That would be nice, as *long as there are no *nuts in it.",
          "那太好了，只要里面没有坚果就行。",
        ],
        [
          "Don't worry. I'll *tell the kitchen about your *allergy.",
          "您放心，我会告诉厨房您对坚果过敏。",
        ],
        ["Thank you. I really *appreciate it.", "谢谢，真是太感谢了。"],
        [
          "It's the *least I can do. The salad is on the *house, of course.",
          "这是我应该做的。沙拉当然由本店赠送。",
        ],
      ],
    },
  ],
};
