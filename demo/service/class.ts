/*
 * Builds a lesson as a chain of numbered clips. The films come from filmsOf in playing order, each
 * becomes a clip keyed clip0, clip1 and so on, and its branches name the clip after it. The root
 * is fixed to clip0, so a lesson needs at least one film.
 */
import type { Branches } from "@/channels/service/course";
import { saidAt } from "./content/films";
import { type courseDetailOf, filmsOf } from "./lessons";

type Detail = NonNullable<ReturnType<typeof courseDetailOf>>;

/** When the learner is to speak. */
const turn = 7900;
/** After a weak reading the learner says how to go on. */
const readAndChoose = 4;

/** A lesson as its clips follow each other. */
export function lessonDataOf({ course }: Detail, lesson: Detail["lessons"][number]) {
  const isFilm = lesson.interact_type_challenge === 2;
  const shown = filmsOf(lesson.id);
  const videos = shown.map(({ id, width, height, english, chinese }, index) => {
    // With three films clip0 leads to clip1, clip1 to clip2, and clip2 gets an empty object, which
    // ends the chain. The three branches below share this one object, so the way on doesn't depend
    // on the reading.
    const next: Branches = index + 1 < shown.length ? { "-1": [`clip${index + 1}`] } : {};
    const times = { start: turn, end: turn + 2500, type: 1, countdown: 1500 };
    return {
      vid: id,
      size: { width, height },
      type: 1,
      subtitle: isFilm ? [] : [{ English: english, Chinese: chinese, ...times }],
      follow_slice: { begin_ms: saidAt[0], end_ms: turn },
      good_branches: next,
      normal_branches: next,
      bad_branches: next,
    };
  });
  return {
    name: lesson.name,
    course_id: course.id,
    interact_type: isFilm ? lesson.interact_type : readAndChoose,
    interact_type_challenge: lesson.interact_type_challenge,
    lesson_root_id: "clip0",
    lesson_videos: Object.fromEntries(videos.map((video, index) => [`clip${index}`, video])),
    challenge_videos: {},
    text_videos: isFilm ? [] : videos.map((_, index) => `clip${index}`),
  };
}
