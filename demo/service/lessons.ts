/*
 * Builds what a learner sees of the courses: the lessons, how the challenges stand and whether the
 * course has been bought. Lessons come from the content, and detailOf joins them with the course
 * card and the learner's results. The single course and the list of cards both go through it, so
 * their counts agree. A lesson's id is the course id followed by the lesson's place in two digits,
 * counted from 1.
 */
import type { Account } from "./accounts";
import { lessons as contents } from "./content/lessons";
import { courseCards } from "./courses";
import { coverAddress } from "./covers";
import { progress, resultOf } from "./results";

const freeToLearn = 2;
const comingSoon = 4;
/** The kinds of a lesson and of its challenge, which those to watch do not have. */
const kinds = { interactive: [1, 1], upright: [8, 2], sideways: [9, 2] } as const;
const prize = "￥1.5红包";

function lessonsOf(courseId: string) {
  const all = contents[courseId] ?? [];
  // The first lesson is free and the last one is still to come; an unknown course gives an empty
  // list.
  return all.map(({ name, cover, watched }, index) => {
    const [interact_type, interact_type_challenge] = kinds[watched ?? "interactive"];
    return {
      id: courseId + String(index + 1).padStart(2, "0"),
      name,
      status: index === all.length - 1 ? comingSoon : 1,
      seconds: 240 + 20 * index,
      difficulty: 1,
      cover_image: coverAddress(cover),
      free: index === 0 ? freeToLearn : 1,
      interact_type,
      interact_type_challenge,
    };
  });
}

/** A course as the learner sees it. */
export function courseDetailOf(courseId: string, account: Account | undefined) {
  const card = courseCards.find(({ id }) => id === courseId);
  return card && detailOf(card, account);
}

function detailOf(card: (typeof courseCards)[number], account: Account | undefined) {
  const hasBought = account?.boughtCourses.includes(card.id) ?? false;
  const lessons = lessonsOf(card.id);
  // Lessons to watch have 2 here and count as pure video lessons instead.
  const challenges = lessons.filter((lesson) => lesson.interact_type_challenge === 1);
  const learner = account?.id ?? "0";
  // A lesson still to come gets no entry in status, though challenge_lessons counts it.
  const open = challenges.filter((lesson) => lesson.status !== comingSoon);
  const statuses = open.map(({ id }) => {
    const { status, best } = resultOf(learner, id);
    const text = status >= progress.practised ? `挑战成功，已领取${prize}` : `挑战成功可得${prize}`;
    return [id, { status, score: best?.score ?? 0, text }] as const;
  });
  const done = statuses.filter(([, { status }]) => status >= progress.practised);
  return {
    count_info: {
      lessons: challenges.length,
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
    purchased_number: 800 + 137 * Number(card.id),
  };
}

/** The cards of all courses as the learner sees them. */
export const cardsFor = (account: Account | undefined) =>
  courseCards.map((card) => {
    const { has_bought, count_info } = detailOf(card, account);
    return { ...card, has_bought, count_info };
  });

/**
 * Relies on course ids of two characters: lesson 1104 belongs to course 11, and filmsOf reads the
 * rest as place 4, index 3.
 */
export const courseIdOf = (lessonId: string) => lessonId.slice(0, 2);

/** What somebody says in a lesson. */
export const filmsOf = (lessonId: string) =>
  contents[courseIdOf(lessonId)]?.[Number(lessonId.slice(2)) - 1]?.films ?? [];
