/*
 * Joins a short list of course seeds with their teachers into the cards the app gets, and draws a
 * poster for a course from the same seeds.
 */
import { type Cover, drawPoster } from "./covers";

const week = 7 * 24 * 3600;
/**
 * In seconds, like week. The course at index 2 is created two weeks after this and updated six
 * weeks after it.
 */
const start = 1_780_000_000;

interface Teacher {
  /**
   * Sent as the teacher's id and user_id, while the avatar's path uses person.
   */
  id: string;
  name: string;
  intro: string;
  /** Whose picture it is. */
  person: string;
}

/**
 * Using satisfies checks each entry but keeps the literal keys, so a seed can name only a teacher
 * listed here.
 */
const teachers = {
  anna: {
    id: "301",
    person: "10023",
    name: "Anna Brooks",
    intro: "来自温哥华，教了十年口语，最爱聊旅行和美食。",
  },
  leo: {
    id: "302",
    person: "10021",
    name: "Leo Carter",
    intro: "伦敦人，前广播主持，专治不敢开口。",
  },
  mei: {
    id: "303",
    person: "10017",
    name: "林美老师",
    intro: "英语教研十二年，擅长把复杂的句子讲简单。",
  },
} satisfies Record<string, Teacher>;

interface CourseSeed {
  /**
   * Also the start of the first lesson's id: "11" gives "1101".
   */
  id: string;
  name: string;
  foreignName: string;
  target: string;
  teacher: keyof typeof teachers;
  price: number;
  cover: Cover;
}

/**
 * The order sets the dates on the cards, so a new course belongs at the end.
 */
const seeds: CourseSeed[] = [
  {
    id: "11",
    name: "旅行口语：从登机到回家",
    foreignName: "Travel English",
    target: "一个人出国也能问路、点餐、办入住",
    teacher: "anna",
    price: 9900,
    cover: "travel",
  },
  {
    id: "12",
    name: "咖啡馆里的英语",
    foreignName: "Coffee Talk",
    target: "学会自然地寒暄和接话",
    teacher: "leo",
    price: 6900,
    cover: "coffee",
  },
  {
    id: "13",
    name: "职场第一句",
    foreignName: "First Words at Work",
    target: "自我介绍、开会、写邮件都不慌",
    teacher: "mei",
    price: 12800,
    cover: "work",
  },
  {
    id: "14",
    name: "看剧学口语",
    foreignName: "Talk Like TV",
    target: "听懂地道表达，并且用得出来",
    teacher: "leo",
    price: 8900,
    cover: "series",
  },
];

/** The cards of all courses, as the app gets them. */
export const courseCards = seeds.map(({ teacher, ...seed }, index) => {
  const { id, name, intro, person } = teachers[teacher];
  return {
    id: seed.id,
    first_lesson: `${seed.id}01`,
    latest_taken_lesson: "",
    latest_taken_vid: "",
    has_bought: 0,
    teacher: {
      id,
      name,
      intro,
      user_id: id,
      avatar: `https://www.mirelo.example/avatar/${person}.svg`,
      label: ["发音地道", "耐心"],
    },
    course: {
      id: seed.id,
      name: seed.name,
      foreign_name: seed.foreignName,
      target: seed.target,
      teacher_id: id,
      create_time: start + index * week,
      last_update_time: start + (index + 4) * week,
      status: 1,
      cover_image: `https://www.mirelo.example/poster/${seed.id}.svg`,
      price: seed.price,
      no_red_packet: 0,
      description: [],
    },
  };
});

export function posterOf(courseId: string): string | undefined {
  const seed = seeds.find(({ id }) => id === courseId);
  if (!seed) return undefined;
  // Splits at the full-width colon, so course 11 gets both halves; "咖啡馆里的英语" has none and takes
  // "Coffee Talk" as its subtitle.
  const [title = "", subtitle = seed.foreignName] = seed.name.split("：");
  return drawPoster(seed.cover, title, subtitle);
}
