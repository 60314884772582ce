/**
 * Holds scripted English and Chinese dialogues in one table keyed by course id, while each scene's
 * own id, such as "desk" for course 11, serves to name its clips. The type fixes the same set of
 * lines for every scene, so code that plays one can play the others without checking for gaps.
 * Nothing is computed here: text, translation and length are typed in by hand and have to change
 * together. A lookup with an id that has no entry yields undefined at run time, although the
 * Record type promises a scene.
 */
interface Line {
  /**
   * Plain text without the stars that mark words in the topics' lines, since nothing here strips
   * them.
   */
  english: string;
  /**
   * Translates the whole line, so it has to be edited along with the English.
   */
  chinese: string;
  /** How long the clip is, in milliseconds. */
  length: number;
}

/** A dialogue of the learner with a teacher. Each line has a clip: "scene-coffee-opening". */
export interface Scene {
  /**
   * Names the task of this one scene in Chinese, such as asking the way at an airport. The course
   * has its own, broader target in courses.ts.
   */
  target: string;
  /** Said before the start. */
  welcome: Line;
  /**
   * The conversation runs opening, first, answer, second, end; again and failure stand outside
   * that run, to ask for a repeat or to break off. The closed set of keys makes a forgotten or
   * misspelt line a compile error. The keys are also part of the clip names, so renaming one means
   * renaming its clips.
   */
  lines: Record<"opening" | "first" | "answer" | "second" | "end" | "again" | "failure", Line>;
}

/** The scenes of the courses, by the courses' ids. */
export const scenes: Record<string, Scene & { id: string }> = {
  "11": {
    id: "desk",
    target: "在机场问路",
    welcome: {
      english: "Hi! Let's find our way at the airport.",
      chinese: "你好！我们一起在机场问路吧。",
      length: 3800,
    },
    lines: {
      opening: {
        english: "Good morning! How can I help you?",
        chinese: "早上好！有什么可以帮您？",
        length: 3200,
      },
      first: { english: "Where is gate twelve?", chinese: "请问12号登机口在哪里？", length: 3500 },
      answer: {
        english: "Go straight on, then turn left.",
        chinese: "一直往前走，然后左转。",
        length: 3200,
      },
      second: {
        english: "Thank you. Is it far from here?",
        chinese: "谢谢。离这里远吗？",
        length: 4000,
      },
      end: {
        english: "No, just five minutes. Have a good flight!",
        chinese: "不远，五分钟就到。旅途愉快！",
        length: 3900,
      },
      again: {
        english: "Sorry, I didn't hear you. Once more, please.",
        chinese: "抱歉，没听清，请再说一遍。",
        length: 3700,
      },
      failure: {
        english: "I'm sorry, I have to go now. Good luck!",
        chinese: "不好意思，我得走了。祝你好运！",
        length: 3700,
      },
    },
  },
  "12": {
    id: "coffee",
    target: "在咖啡馆点单",
    welcome: {
      english: "Hi! Let's order a coffee together.",
      chinese: "你好！我们一起点杯咖啡吧。",
      length: 3600,
    },
    lines: {
      opening: {
        english: "Hi there! What can I get you?",
        chinese: "你好！想喝点什么？",
        length: 3000,
      },
      first: { english: "Can I have a latte, please?", chinese: "请给我一杯拿铁。", length: 3800 },
      answer: {
        english: "Sure! Anything else with that?",
        chinese: "好的！还要别的吗？",
        length: 3000,
      },
      second: {
        english: "No, thank you. That's all.",
        chinese: "不用了，谢谢，就这些。",
        length: 3600,
      },
      end: {
        english: "Great! That will be four pounds.",
        chinese: "好的！一共四英镑。",
        length: 3300,
      },
      again: {
        english: "Sorry, what was that? Say it again, please.",
        chinese: "不好意思，你说什么？请再说一遍。",
        length: 3800,
      },
      failure: {
        english: "Hmm, I can't hear you. Next, please!",
        chinese: "嗯，我听不清。下一位！",
        length: 3600,
      },
    },
  },
  "13": {
    id: "office",
    target: "第一天上班打招呼",
    welcome: {
      english: "Hi! Let's play your first day at work.",
      chinese: "你好！我们来演上班第一天吧。",
      length: 3800,
    },
    lines: {
      opening: {
        english: "Hello! Are you the new designer?",
        chinese: "你好！你是新来的设计师吗？",
        length: 3100,
      },
      first: {
        english: "Yes, I am. Nice to meet you.",
        chinese: "是的，很高兴认识你。",
        length: 3800,
      },
      answer: {
        english: "Nice to meet you too. How was your trip?",
        chinese: "我也很高兴认识你。路上顺利吗？",
        length: 3700,
      },
      second: {
        english: "It was fine. The train was fast.",
        chinese: "挺好的，火车很快。",
        length: 4000,
      },
      end: {
        english: "Good! Let me show you your desk.",
        chinese: "好的！我带你去看看你的座位。",
        length: 3300,
      },
      again: {
        english: "Pardon? Could you say that again?",
        chinese: "不好意思，能再说一遍吗？",
        length: 3300,
      },
      failure: {
        english: "Sorry, I have a meeting. Talk to you later!",
        chinese: "抱歉，我要去开会了。回头聊！",
        length: 3700,
      },
    },
  },
};
