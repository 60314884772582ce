/*
 * Supplies the dialogues about getting around, from asking the way to a canceled flight, in rising
 * order of level from 0 to 4. The pairs become spoken lines in dialogueOf, which derives speaker,
 * clip id, time and left-out words from the position and the stars alone. The Chinese half passes
 * through unchanged, so a star there would reach the app as text. The category's name has the same
 * part before the middle dot as the one in sights_topics.ts, which puts both under one main
 * category, so that part has to be spelled alike in both.
 */
import type { TopicCategory } from "./topic_category";

/**
 * The id 13 and topic ids such as 1301 are unique among topics only: courses.ts has a course 13
 * whose first lesson is also "1301". A star has to be the first character of a word, because
 * dialogueOf tests startsWith; one placed later would vanish from the text without marking
 * anything. "Go *straight, then turn *left." is the second line of 1301, so it gets role B and Vid
 * "line-1301-2". Its five words give 2 + 3, exactly 5000 ms, and places 1 and 4, counted from 0,
 * are left out. Punctuation stays attached to its word.
 */
export const transportTopics: TopicCategory = {
  id: "13",
  name: "旅行·出行",
  nameEn: "Getting Around",
  topics: [
    {
      id: "1301",
      name: "问路",
      cover: "directions",
      level: 0,
      lines: [
        ["Excuse me. Where is the *station?", "请问，车站在哪儿？"],
        ["Go *straight, then turn *left.", "直走，然后左转。"],
        ["Is it *far?", "远吗？"],
        ["No, it's about five *minutes.", "不远，大约五分钟。"],
        ["Can I *walk there?", "可以走过去吗？"],
        ["Yes, it's very *easy.", "可以，很好走。"],
        ["Thank you so *much!", "太感谢了！"],
        ["You're *welcome. Have a nice *day!", "不客气，祝你愉快！"],
      ],
    },
    {
      id: "1302",
      name: "坐出租车",
      cover: "taxi",
      level: 1,
      lines: [
        ["Hi. To the *airport, please.", "你好，去机场。"],
        ["Sure. How many *bags do you have?", "好的。您有几件行李？"],
        ["Just *one. How *long does it take?", "就一件。要多久？"],
        ["About forty *minutes. There's a lot of *traffic today.", "大约四十分钟，今天车很多。"],
        ["That's okay. My *flight is at *noon.", "没关系，我的航班是中午的。"],
        ["Then we have *time. Where are you *going?", "那来得及。您去哪儿？"],
        ["I'm going home to *visit my *parents.", "我回家看父母。"],
        ["That's nice. They must be *happy!", "真好，他们一定很高兴！"],
        ["They are. Can I pay by *card?", "是啊。可以刷卡吗？"],
        ["Of course. Here we are. Don't *forget your bag!", "当然。到了，别忘了您的包！"],
      ],
    },
    {
      id: "1303",
      name: "办理登机",
      cover: "passport",
      level: 2,
      lines: [
        ["Good morning. May I see your *passport, please?", "早上好，请出示您的护照。"],
        ["Here it is. I'm *flying to *London.", "给您。我飞伦敦。"],
        ["Do you have any *bags to check?", "您有行李要托运吗？"],
        ["Just this *suitcase. I'll keep my *backpack.", "就这个行李箱，背包我随身带。"],
        ["I'm sorry, but it's a little too *heavy.", "不好意思，它有点超重。"],
        ["Oh, no. What can I *do?", "哎呀，那怎么办？"],
        [
          "You can take something *out, or pay twenty *dollars.",
          "您可以拿点东西出来，或者付二十美元。",
        ],
        ["I'll put these *shoes in my *backpack.", "我把这双鞋放进背包里。"],
        ["That's *better. Would you like a *window seat?", "这样就好了。您想要靠窗的座位吗？"],
        ["Yes, please, if you still *have one.", "好的，如果还有的话。"],
        ["Here's your boarding pass. *Boarding starts at *ten.", "这是您的登机牌，十点开始登机。"],
        ["Great. Thank you for your *help.", "太好了，谢谢您的帮助。"],
      ],
    },
    {
      id: "1304",
      name: "行李没到",
      cover: "travel",
      level: 3,
      lines: [
        [
          "Hello. You look *worried. Didn't your bag *arrive?",
          "您好，您看起来很着急。行李没到吗？",
        ],
        ["No. I've been *waiting for almost an *hour.", "没有，我等了快一个小时了。"],
        ["I'm sorry. Can you *describe your *suitcase?", "很抱歉。您能描述一下您的行李箱吗？"],
        [
          "It's dark *blue, with a yellow *ribbon on the handle.",
          "深蓝色的，把手上系着一条黄丝带。",
        ],
        [
          "Let me *check. It seems your bag is *still in Paris.",
          "我查一下。您的行李好像还在巴黎。",
        ],
        ["In Paris? But I only *changed *planes there!", "在巴黎？可我只是在那儿转机！"],
        [
          "It's on the *next flight. We'll *bring it to your hotel.",
          "它会搭下一班飞机来，我们会送到您的酒店。",
        ],
        [
          "When will that be? I'm going to a *wedding *tomorrow.",
          "那是什么时候？我明天要参加婚礼。",
        ],
        [
          "By nine tonight. Please write down your *address here.",
          "今晚九点前。请在这里写下您的地址。",
        ],
        ["All right. And what if it doesn't *come?", "好吧。那要是没送到呢？"],
        [
          "Then call this *number, and we'll *pay for some new clothes.",
          "那就打这个电话，我们会承担您买新衣服的费用。",
        ],
      ],
    },
    {
      id: "1305",
      name: "航班取消了",
      cover: "flight",
      level: 4,
      lines: [
        [
          "I'm sorry, but all flights to Chicago have been *canceled because of the *storm.",
          "很抱歉，由于暴风雨，所有飞往芝加哥的航班都取消了。",
        ],
        [
          "You're *kidding. I have to give a *speech there tomorrow morning.",
          "不会吧。我明天早上要在那儿演讲。",
        ],
        [
          "I understand. The *earliest flight I can *offer leaves at six tomorrow.",
          "我理解。我能安排的最早航班是明天六点起飞。",
        ],
        ["That's too *risky. Is there a *train tonight?", "那太冒险了。今晚有火车吗？"],
        [
          "There's one at nine, but the seats are *going *fast.",
          "九点有一班，不过座位很快就要卖完了。",
        ],
        [
          "Then I'd *rather take the train. Can I get a *refund for my ticket?",
          "那我还是坐火车吧。机票能退款吗？",
        ],
        ["Yes, you'll get all your money *back *within a week.", "可以，一周内全额退还给您。"],
        ["Good. And what about the *bag I've already *checked?", "好。那我已经托运的行李怎么办？"],
        [
          "Go to the desk *downstairs, and they'll *return it to you.",
          "您去楼下的柜台，他们会还给您。",
        ],
        [
          "Thanks for *sorting this out. You've been very *patient.",
          "谢谢您帮我安排好，您真有耐心。",
        ],
      ],
    },
  ],
};
