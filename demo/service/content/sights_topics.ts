/*
 * Supplies the sightseeing dialogues as plain data, which topics.ts puts into the full list and
 * dialogueOf turns into spoken lines. Position carries meaning: the first pair of a topic belongs
 * to role A, the second to B and so on, with no speaker written down. A role is not tied to a kind
 * of person: A is the tourist in 1401 but the hotel's receptionist in 1402. Two pairs in a row
 * can't have the same speaker, so everything said in one turn has to stay in one string.
 */
import type { TopicCategory } from "./topic_category";

export const sightsTopics: TopicCategory = {
  id: "14",
  name: "旅行·游玩",
  nameEn: "Seeing the World",
  topics: [
    {
      id: "1401",
      name: "帮忙拍张照",
      cover: "camera",
      level: 0,
      lines: [
        ["Excuse me, can you take a *photo of me?", "打扰一下，能帮我拍张照吗？"],
        ["Sure! Where do you want to *stand?", "当然！你想站在哪儿？"],
        ["Here, by the *bridge.", "这儿，桥旁边。"],
        ["Okay. One, two, three, *smile!", "好的。一、二、三，笑一个！"],
        ["Thank you! How does it *look?", "谢谢！拍得怎么样？"],
        ["Very *nice. Are you from *here?", "很好看。你是本地人吗？"],
        ["No, I'm from *China.", "不是，我从中国来。"],
        ["Welcome! *Enjoy your trip!", "欢迎！祝你旅途愉快！"],
      ],
    },
    {
      id: "1402",
      name: "入住酒店",
      cover: "hotel",
      level: 1,
      lines: [
        ["Welcome! Do you have a *reservation?", "欢迎光临！您有预订吗？"],
        ["Yes, for two *nights. My name is Wang.", "有，两晚。我姓王。"],
        ["Here it is, a room for *two.", "找到了，一间双人房。"],
        ["That's right. Is *breakfast included?", "对。含早餐吗？"],
        ["Yes, it's from *seven to *ten.", "含，七点到十点。"],
        ["Great. Do you have free *internet?", "太好了。有免费网络吗？"],
        ["Of course. The *password is on your *key card.", "当然，密码在您的房卡上。"],
        ["Thanks. Where's the *elevator?", "谢谢。电梯在哪儿？"],
        ["Right *behind you. Enjoy your *stay!", "就在您身后。祝您住得愉快！"],
      ],
    },
    {
      id: "1403",
      name: "买博物馆门票",
      cover: "money",
      level: 2,
      lines: [
        ["Hello. How many *tickets would you like?", "您好，要几张票？"],
        ["Two *adults and one *child, please.", "两张成人票，一张儿童票。"],
        ["How *old is the child?", "孩子多大了？"],
        ["She's *five.", "五岁。"],
        ["Then she can go in for *free. That's thirty *dollars.", "那她可以免费进。一共三十美元。"],
        ["Here you go. Is there a *tour in *Chinese?", "给您。有中文讲解吗？"],
        ["Yes, the *next one starts at *two.", "有，下一场两点开始。"],
        ["Great. Can we take *pictures inside?", "太好了。里面可以拍照吗？"],
        ["Yes, but please don't *touch anything.", "可以，但请不要触摸展品。"],
        ["No problem. What should we see *first?", "没问题。我们应该先看什么？"],
        ["The *dinosaurs, on the second *floor. Children love them!", "二楼的恐龙，孩子们都喜欢！"],
      ],
    },
    {
      id: "1404",
      name: "夜市砍价",
      cover: "shopping",
      level: 3,
      lines: [
        ["Have a *look! These scarves are all made by *hand.", "看一看！这些围巾都是手工做的。"],
        ["They're *beautiful. How much is the *green one?", "真漂亮。绿色那条多少钱？"],
        ["*Forty dollars. It's real *silk.", "四十美元，是真丝的。"],
        ["That's more than I wanted to *spend. How about *twenty?", "超出我的预算了。二十怎么样？"],
        ["Twenty? I'd *lose money! Let's say *thirty-five.", "二十？那我就赔钱了！三十五吧。"],
        [
          "What if I take *two? My mother would *love the red one.",
          "我要是买两条呢？我妈妈会喜欢红色那条。",
        ],
        ["Then I can give you a better *price. Sixty for *both.", "那可以便宜些，两条一共六十。"],
        ["*Fifty, and I'll *tell all my friends about you.", "五十，我会向所有朋友推荐你。"],
        ["You're good at this! All right, it's a *deal.", "你可真会讲价！好吧，成交。"],
        ["Thank you. Could you *wrap them as *gifts?", "谢谢。能帮我包成礼物吗？"],
      ],
    },
    {
      id: "1405",
      name: "跟团还是自由行",
      cover: "travel",
      level: 5,
      lines: [
        [
          "So, have you *decided yet? The group tour is *filling up fast.",
          "怎么样，你决定了吗？跟团的名额快满了。",
        ],
        [
          "To be *honest, I hate being told when to eat and when to take *pictures.",
          "说实话，我讨厌什么时候吃饭、什么时候拍照都听人安排。",
        ],
        [
          "Fair *enough, but think of all the *planning it would save us.",
          "有道理，但你想想，能省掉我们多少做攻略的工夫。",
        ],
        [
          "For me, planning is *half the fun. I even like getting a little *lost.",
          "对我来说，做攻略就是一半的乐趣。我甚至喜欢稍微迷点路。",
        ],
        [
          "You say that *now. Remember when we *missed the last ferry?",
          "你现在说得轻松。还记得我们错过末班渡轮那次吗？",
        ],
        [
          "And a *fisherman invited us to dinner? That was the *highlight of the trip!",
          "然后有位渔夫请我们吃晚饭？那可是整趟旅行最精彩的部分！",
        ],
        ["I have to *admit, his soup was *unforgettable.", "我得承认，他的汤令人难忘。"],
        [
          "How about a *compromise? Three days with the group, then we *explore on our own.",
          "要不折中一下？先跟团三天，然后我们自己逛。",
        ],
        [
          "That *actually makes *sense. We'd know our way around by then.",
          "这倒真有道理。到那时我们也熟悉路了。",
        ],
        [
          "*Exactly. And if we do get lost, at least we'll have a *story to tell.",
          "没错。就算真的迷路了，至少也有故事可讲。",
        ],
      ],
    },
  ],
};
