import { zipSync } from "fflate";
import type { Context } from "hono";
import type { ChallengeOutcome, ChallengeRoutes } from "@/channels/service/challenge";
import { payScholarship } from "./accounts";
import { type Scene, scenes } from "./content/scenes";
import { failure, success } from "./envelope";
import { courseDetailOf, courseIdOf } from "./lessons";
import { media } from "./media";
import { type Best, learnerOf, progress, putResult, resultOf } from "./results";
import { serve } from "./serve";

type Part = keyof Scene["lines"];

/** The first archive is enough to begin with. */
const archives: Part[][] = [
  ["opening", "first", "again"],
  ["answer", "second", "end", "failure"],
];
/** Who reads badly may try the first line again; the second one ends the scene. */
const follows: Record<Part, { next?: Part; good?: Part; bad?: Part }> = {
  opening: { next: "first" },
  first: { good: "answer", bad: "again" },
  again: { next: "first" },
  answer: { next: "second" },
  second: { good: "end", bad: "failure" },
  end: {},
  failure: {},
};
const learnersLines = new Set<Part>(["first", "second"]);
const highScore = 90;
/** In fen. */
const prizes = { passed: 150, high: 350 };
const noNextLesson = "-1";
const advice = { challengeNow: 1, highScore: 2, nextLesson: 4 };

const sceneOf = (courseId: string) => scenes[courseId] ?? scenes["12"];

/** A challenge without subtitles counts more than any with them. */
const rankOf = ({ score, usedSubtitle }: Best) => score + (usedSubtitle ? 0 : 100);

/** Dialogues that learners take a part in, and what they make of them. */
export const challenge = serve<ChallengeRoutes>({
  "GET /qz_course/v2/challenge": (context) => {
    const lessonId = context.req.query("lesson_id") ?? "";
    const found = findLesson(lessonId);
    const scene = sceneOf(courseIdOf(lessonId));
    if (!found || !scene) return failure(context, 1004, "课程不存在");
    const { detail, next } = found;
    return success(context, {
      teacher: { avatar: detail.teacher.avatar, name: detail.teacher.name },
      lesson_data: {
        course_id: detail.course.id,
        interact_type: found.lesson.interact_type,
        target: scene.target,
        teaching_vid: `scene-${scene.id}-welcome`,
        challenge_root_id: "opening",
        challenge_videos: Object.fromEntries(
          Object.keys(scene.lines).map((part) => [part, nodeOf(scene, part as Part)]),
        ),
      },
      next_lesson: next,
      has_taken_class:
        resultOf(learnerOf(context), lessonId).status >= progress.classFinished ? 1 : 0,
      zip_urls: archives.map(
        (_, index) => `https://cdn1.mirelo.example/challenge/${scene.id}${index}_v1.zip`,
      ),
    });
  },
  "POST /qz_course/v1/challenge": (context) => success(context, {}),
  "POST /qz_course/v2/end_challenge": async (context) => {
    const attempt = await context.req.json<ChallengeOutcome>();
    return attempt.status === 1 ? fail(context, attempt) : pass(context, attempt);
  },
  "GET /qz_course/v2/challenge_share/:id": (context) => {
    const { best, status, paid } = resultOf(learnerOf(context), context.req.param("id"));
    if (!best) return success(context, {});
    const isHigh = status === progress.passedHigh;
    const wish = best.usedSubtitle
      ? "关闭英文提示，挑战更高分"
      : `再来一次，挑战${highScore}分以上`;
    return success(context, {
      challenge_info: {
        score: best.score,
        use_subtitle: best.usedSubtitle ? 1 : 0,
        videos: best.vids.map((vid) => ({ vid })),
        bottom_arrow: isHigh ? advice.nextLesson : advice.highScore,
        share_text: isHigh ? "太棒了！继续挑战下一节课" : wish,
        scholarship: paid,
        status,
      },
    });
  },
  "GET /qz_course/v1/upload_signature": (context) =>
    success(context, { auth: "demo-signature", user_key: learnerOf(context) }),
  "POST /qz_course/v2/challenge_vids": async (context) => {
    const { vids, lesson_id, timestamp } = await context.req.json<{
      vids: string[];
      lesson_id: string;
      timestamp: string;
    }>();
    const result = resultOf(learnerOf(context), lesson_id);
    if (result.best?.timestamp === timestamp) {
      putResult({ ...result, best: { ...result.best, vids } });
    }
    return success(context, {});
  },
}).get("/challenge/:file{.+_v1\\.zip}", async (context) => {
  const [, id, index] = /^(\D+)(\d)_/.exec(context.req.param("file")) ?? [];
  const parts = archives[Number(index)];
  if (!parts) return context.notFound();
  const clips = parts.map(async (part) => {
    const reply = await fetch(media.get(`scene-${id}-${part}`) ?? "");
    return [`${part}.mp4`, new Uint8Array(await reply.arrayBuffer())];
  });
  // Films do not get smaller.
  const zip = zipSync(Object.fromEntries(await Promise.all(clips)), { level: 0 });
  return context.body(zip.slice().buffer, 200, { "content-type": "application/zip" });
});

function findLesson(lessonId: string) {
  const detail = courseDetailOf(courseIdOf(lessonId), undefined);
  const lesson = detail?.lessons.find(({ id }) => id === lessonId);
  if (!detail || !lesson) return undefined;
  const next = detail.lessons[detail.lessons.indexOf(lesson) + 1];
  return { detail, lesson, next: next?.status === 1 ? next.id : noNextLesson };
}

function nodeOf(scene: Scene, part: Part) {
  const { english, chinese, length } = scene.lines[part];
  const { next, good, bad } = follows[part];
  const isLearners = learnersLines.has(part);
  const line = {
    English: english,
    Chinese: chinese,
    start: isLearners ? 0 : 200,
    end: length,
    type: isLearners ? 1 : 2,
    countdown: 0,
  };
  return {
    video_name: `${part}.mp4`,
    subtitle: [line],
    ...(next && { next_branch: next }),
    ...(good && { good_branches: { "-1": [good] } }),
    ...(bad && { bad_branches: { "-1": [bad] } }),
  };
}

function fail(context: Context, { lesson_id, use_subtitle }: ChallengeOutcome) {
  const result = resultOf(learnerOf(context), lesson_id);
  putResult({ ...result, status: progress.challengeFailed });
  return success(context, {
    bottom_arrow: advice.challengeNow,
    share_text: "差一点就成功了，大声再说一遍",
    // Who did without the English lines gets them back.
    click_hint_text: use_subtitle ? "" : "已打开英文提示，再来一次吧",
    had_high_red_packet: result.hadHighRedPacket ? 1 : 0,
  });
}

function pass(context: Context, { lesson_id, use_subtitle, score = 0 }: ChallengeOutcome) {
  const learner = learnerOf(context);
  const result = resultOf(learner, lesson_id);
  const usedSubtitle = use_subtitle === 1;
  const isHigh = score >= highScore;
  const fresh = { score, usedSubtitle, timestamp: String(Date.now()), vids: [] };
  const packets = [
    ...(result.paid === 0 ? [{ type: 0, amount: prizes.passed, text: "挑战成功" }] : []),
    ...(isHigh && !result.hadHighRedPacket
      ? [{ type: 1, amount: prizes.high, text: "高分红包" }]
      : []),
  ];
  const lesson_name = findLesson(lesson_id)?.lesson.name ?? "";
  for (const { amount, text } of packets) {
    payScholarship(learner, amount, text, { action: 3, lesson_id, lesson_name });
  }
  const reached = usedSubtitle
    ? progress.practised
    : isHigh
      ? progress.passedHigh
      : progress.passed;
  putResult({
    ...result,
    status: reached,
    best: result.best && rankOf(result.best) > rankOf(fresh) ? result.best : fresh,
    paid: packets.reduce((sum, { amount }) => sum + amount, result.paid),
    hadHighRedPacket: result.hadHighRedPacket || isHigh,
  });
  return success(context, {
    red_packets: packets,
    timestamp: fresh.timestamp,
    had_high_red_packet: result.hadHighRedPacket ? 1 : 0,
  });
}
