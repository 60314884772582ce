import type { Account } from "./accounts";
import { courseCards } from "./courses";
import { progress, resultOf } from "./results";

/**
 * The lessons of each course by name. Those with a mark are films to watch, without a challenge:
 * upright ones with a star, those with a tilde sideways.
 */
const names: Record<string, string> = {
  "11": "第一次登机,*机场常用句,过海关,坐出租车,办理入住,问路,在餐厅点菜,*小费怎么给,买纪念品,生病了怎么办,改签机票,回家路上",
  "12": "你好，一杯拿铁,*咖啡名字怎么读,聊聊天气,第一次见面,约朋友出来,~英国人爱说的话,夸奖与感谢,说再见",
  "13": "自我介绍,*商务礼仪,介绍公司,预约会议,参加会议,表达不同意见,写一封邮件,*邮件开头和结尾,打电话,留言,介绍产品,谈价格,接待客人,出差,请假,下班后的闲聊",
  "14": "听懂第一句台词,*连读的秘密,打招呼的花样,生气的时候,*片头曲里的英语,道歉,开玩笑,表白,吵架与和好,大结局",
};

const freeToLearn = 2;
const comingSoon = 4;
const interactive = [1, 1];
const films = new Map([
  ["*", [8, 2]],
  ["~", [9, 2]],
]);
const prize = "￥1.5红包";

function lessonsOf(courseId: string) {
  const all = (names[courseId] ?? "").split(",");
  return all.map((name, index) => {
    const [interact_type, interact_type_challenge] = films.get(name.charAt(0)) ?? interactive;
    const picture = ((Number(courseId) + index) % 4) + 1;
    return {
      id: courseId + String(index + 1).padStart(2, "0"),
      name: name.replace(/^[*~]/, ""),
      status: index === all.length - 1 ? comingSoon : 1,
      seconds: 240 + 20 * index,
      difficulty: 1,
      cover_image: `https://www.mirelo.example/cover/${picture}.svg`,
      free: index === 0 ? freeToLearn : 1,
      interact_type,
      interact_type_challenge,
    };
  });
}

/** A course as the learner sees it. */
export function courseDetailOf(courseId: string, account: Account | undefined) {
  const card = courseCards.find(({ id }) => id === courseId);
  if (!card) return undefined;
  const hasBought = account?.boughtCourses.includes(courseId) ?? false;
  const lessons = lessonsOf(courseId);
  const challenges = lessons.filter((lesson) => lesson.interact_type_challenge === 1);
  const learner = account?.id ?? "0";
  const statuses = challenges.map(({ id }) => {
    const { status, best } = resultOf(learner, id);
    const text = status >= progress.practised ? `挑战成功，已领取${prize}` : `挑战成功可得${prize}`;
    return [id, { status, score: best?.score ?? 0, text }] as const;
  });
  const done = statuses.filter(([, { status }]) => status >= progress.practised);
  return {
    count_info: {
      lessons: lessons.length,
      pure_video_lessons: lessons.length - challenges.length,
      challenge_complete: done.length,
      challenge_lessons: challenges.length,
    },
    course: card.course,
    teacher: card.teacher,
    lessons,
    stat_infos: Object.fromEntries(lessons.map(({ id }) => [id, { lesson_taken_count: 120 }])),
    status: Object.fromEntries(statuses),
    has_bought: hasBought ? 1 : 0,
    purchased_number: 800 + 137 * Number(courseId),
  };
}

/** The cards of all courses as the learner sees them. */
export function cardsFor(account: Account | undefined) {
  return courseCards.map((card) => {
    const { has_bought = 0, count_info } = courseDetailOf(card.id, account) ?? card;
    return { ...card, has_bought, count_info };
  });
}

export const courseIdOf = (lessonId: string) => lessonId.slice(0, 2);
