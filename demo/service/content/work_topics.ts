/*
 * Supplies the workplace dialogues, from a first day to a talk about pay, one topic for each level
 * from 1 to 5. Every topic has ten lines, so each role speaks five times and B has the last word.
 * Since roles follow from position, A is the interviewer in 1503 and the manager in 1505, while B
 * is the applicant and the employee. The English goes two ways after dialogueOf removes the stars:
 * to the app as a line and to voices as the text of its clip, so an edit to the wording affects
 * both.
 */
import type { TopicCategory } from "./topic_category";

export const workTopics: TopicCategory = {
  id: "15",
  name: "职场",
  nameEn: "At Work",
  topics: [
    {
      id: "1501",
      name: "第一天上班",
      cover: "work",
      level: 1,
      lines: [
        ["Good morning! You must be *David.", "早上好！你就是大卫吧。"],
        ["Yes, today is my *first *day.", "是的，今天是我第一天上班。"],
        ["Welcome! I'm Anna. This is your *desk.", "欢迎！我是安娜。这是你的办公桌。"],
        ["Thank you. It's a nice *office.", "谢谢。办公室真不错。"],
        ["The *kitchen is over there. The coffee is *free.", "茶水间在那边，咖啡免费。"],
        ["That's good *news! When do we have *lunch?", "真是好消息！我们几点吃午饭？"],
        ["At *twelve. Would you like to *join us?", "十二点。要和我们一起吗？"],
        ["Yes, I'd *love to.", "好啊，非常乐意。"],
        ["Great. If you have any *questions, just *ask me.", "太好了。有问题尽管问我。"],
        ["I will. Thanks for your *help!", "好的，谢谢你的帮助！"],
      ],
    },
    {
      id: "1502",
      name: "约个时间开会",
      cover: "calendar",
      level: 2,
      lines: [
        ["Hi, Mark. Do you have a *minute?", "嗨，马克，现在有空吗？"],
        ["Sure. What's *up?", "有啊，怎么了？"],
        ["We need to *talk about the new *website.", "我们得谈谈新网站的事。"],
        ["Right. How about tomorrow *morning?", "对。明天上午怎么样？"],
        [
          "I have a *meeting until noon. Are you free in the *afternoon?",
          "我中午之前有会。你下午有空吗？",
        ],
        ["Yes, any time *after *three.", "有，三点以后都行。"],
        ["Let's meet at *four, then.", "那我们四点见吧。"],
        ["Okay. Should I *invite the *designers?", "好。要叫上设计师吗？"],
        [
          "Good idea. I'll *book a room and send everyone an *email.",
          "好主意。我来订会议室，再给大家发邮件。",
        ],
        ["Great. I'll *bring the *numbers from last month.", "太好了。我带上上个月的数据。"],
      ],
    },
    {
      id: "1503",
      name: "面试",
      cover: "meeting",
      level: 3,
      lines: [
        [
          "Thanks for coming in. Could you tell me a little about *yourself?",
          "谢谢你过来。能简单介绍一下自己吗？",
        ],
        [
          "Of course. I've worked as a *designer at a small *company for three years.",
          "当然。我在一家小公司做了三年设计师。",
        ],
        ["What do you like *most about your *job?", "你最喜欢这份工作的哪一点？"],
        [
          "I enjoy turning a *difficult idea into a *simple picture.",
          "我喜欢把复杂的想法变成简单的画面。",
        ],
        ["And why do you want to *leave?", "那你为什么想离开呢？"],
        [
          "I've *learned a lot, but I'd like to work on *bigger projects.",
          "我学到了很多，但我想做更大的项目。",
        ],
        [
          "What do you do when there's very *little *time left?",
          "时间所剩无几的时候，你会怎么做？",
        ],
        [
          "I do the most *important things first, and I ask for *help early.",
          "我先做最重要的事，并且尽早求助。",
        ],
        [
          "That's a good *answer. Do you have any *questions for us?",
          "回答得很好。你有什么问题要问我们吗？",
        ],
        ["Yes. What would I do in my first *month here?", "有。我来这里的第一个月会做什么？"],
      ],
    },
    {
      id: "1504",
      name: "项目要延期",
      cover: "feelings",
      level: 4,
      lines: [
        ["Do you have any *idea when the app will be *ready?", "你知道这个应用什么时候能做好吗？"],
        [
          "I was just about to *write to you. We're about a week *behind.",
          "我正要给你写邮件。我们大概落后了一周。",
        ],
        ["A week? The client is *expecting it on *Monday.", "一周？客户等着周一要呢。"],
        ["I know, but we found a *problem with the *payments.", "我知道，可是我们发现支付有问题。"],
        [
          "It's good that you *checked. What could we *deliver on time?",
          "幸好你们检查了。有什么能按时交付的吗？",
        ],
        [
          "Everything *except the payments. They could start *testing the rest.",
          "除了支付，其他都可以。他们可以先测试其余部分。",
        ],
        [
          "That might *work. I'll call them today and *explain the situation.",
          "这也许行得通。我今天给他们打电话说明情况。",
        ],
        ["Thank you. I should have *warned you *earlier.", "谢谢。我应该早点提醒你的。"],
        ["Next time, tell me as *soon as you see a *risk.", "下次一发现风险就告诉我。"],
        [
          "I will. And you'll get an *update every *evening this week.",
          "我会的。这周每天晚上你都会收到进展汇报。",
        ],
      ],
    },
    {
      id: "1505",
      name: "谈加薪",
      cover: "money",
      level: 5,
      lines: [
        [
          "You said you wanted to *discuss something. What's on your *mind?",
          "你说想谈件事。是什么事呢？",
        ],
        [
          "I've been *leading the team since March, and I'd like to talk about my *salary.",
          "我从三月起一直带团队，想谈谈我的薪水。",
        ],
        [
          "I see. You've *certainly done a great job. What did you *have in mind?",
          "明白了。你确实干得很出色。你的期望是多少？",
        ],
        [
          "*Considering my new responsibilities, I think fifteen percent would be *fair.",
          "考虑到我新增的职责，我认为涨百分之十五是合理的。",
        ],
        [
          "That's quite a *jump, and this year's *budget is tight.",
          "涨幅可不小，而且今年的预算很紧。",
        ],
        [
          "I understand. On the other *hand, we've *cut our costs by a third.",
          "我理解。不过另一方面，我们把成本降低了三分之一。",
        ],
        [
          "That's a strong *argument. What if I offered ten percent now and more in *summer?",
          "这个理由很有力。如果我现在给你涨百分之十，夏天再涨一些呢？",
        ],
        [
          "I could *accept that, as long as we put it in *writing.",
          "我可以接受，只要我们写成书面协议。",
        ],
        ["Of course. I'd *hate to *lose you.", "当然。我可不想失去你。"],
        [
          "Thank you. I'm really looking *forward to the next *project.",
          "谢谢您。我非常期待下一个项目。",
        ],
      ],
    },
  ],
};
