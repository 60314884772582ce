import type { courseDetailOf } from "./lessons";

type Detail = NonNullable<ReturnType<typeof courseDetailOf>>;

const size = { width: 960, height: 540 };
/** The teacher says each sentence twice, then waits. */
const begin = 600;
const turn = 7900;
/** After a weak reading the learner says how to go on. */
const readAndChoose = 4;

const clips = [
  { vid: "lesson-hello", English: "Hello! Nice to meet you.", Chinese: "你好！很高兴认识你。" },
  {
    vid: "lesson-coffee",
    English: "Can I have a cup of coffee, please?",
    Chinese: "请给我一杯咖啡，好吗？",
  },
  {
    vid: "lesson-airport",
    English: "Excuse me, where is the boarding gate?",
    Chinese: "请问登机口在哪里？",
  },
];

/** A lesson as its clips follow each other. All lessons have the same ones. */
export function lessonDataOf({ course }: Detail, lesson: Detail["lessons"][number]) {
  const isFilm = lesson.interact_type_challenge === 2;
  const shown = isFilm ? clips.slice(0, 1) : clips;
  const videos = shown.map(({ vid, English, Chinese }, index) => {
    const next = index + 1 < shown.length ? { "-1": [`clip${index + 1}`] } : {};
    const subtitle = { English, Chinese, start: turn, end: turn + 2500, type: 1, countdown: 1500 };
    return {
      vid,
      size,
      type: 1,
      subtitle: isFilm ? [] : [subtitle],
      follow_slice: { begin_ms: begin, end_ms: turn },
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
