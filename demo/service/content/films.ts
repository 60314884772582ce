/** A film of nine seconds in which somebody says one sentence twice, the second time slowly. */
export interface Film {
  id: string;
  width: number;
  height: number;
  english: string;
  chinese: string;
}

const upright = { width: 540, height: 960 };
const sideways = { width: 960, height: 540 };

export const films = {
  market: {
    id: "feed-market",
    ...upright,
    english: "How much are these apples?",
    chinese: "这些苹果多少钱？",
  },
  rain: {
    id: "feed-rain",
    ...upright,
    english: "It looks like it is going to rain.",
    chinese: "看样子要下雨了。",
  },
  weekend: {
    id: "feed-weekend",
    ...upright,
    english: "Do you have any plans for the weekend?",
    chinese: "你周末有什么安排吗？",
  },
  airport: {
    id: "lesson-airport",
    ...sideways,
    english: "Excuse me, where is the boarding gate?",
    chinese: "请问，登机口在哪儿？",
  },
  coffee: {
    id: "lesson-coffee",
    ...sideways,
    english: "Can I have a cup of coffee, please?",
    chinese: "请给我来一杯咖啡，好吗？",
  },
  hello: {
    id: "lesson-hello",
    ...sideways,
    english: "Hello! Nice to meet you.",
    chinese: "你好！很高兴认识你。",
  },
} satisfies Record<string, Film>;
