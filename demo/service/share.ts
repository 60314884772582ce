/*
 * Makes the links and texts for sharing. `contentOf` picks a page and its words by the `type` in
 * the query, and `modelOf` builds both links from it. The short link holds the whole page in
 * encoded form, so `long_url` only has to decode it and nothing is stored.
 */
import type { ShareRoutes } from "@/channels/service/share";
import { nextTopicOf } from "./call_rooms";
import { encodeId } from "./cards";
import { courseCards } from "./courses";
import { success } from "./envelope";
import { callerOf } from "./im";
import { serve } from "./serve";

const web = "https://www.mirelo.example";

/**
 * `page` is a path with its query. Each one built here has a "?", on which `long_url` relies when
 * it appends `&from=share`.
 */
interface Content {
  page: string;
  title: string;
  subtitle: string;
}

function contentOf(query: Record<string, string>): Content {
  const { course_id: courseId, lesson_id: lessonId, word = "", star = "0" } = query;
  const course = courseCards.find((card) => card.id === courseId)?.course.name ?? "口语课";
  // Number keys of an object become strings, so they match the text in `query.type`.
  const contents: Record<string, Content> = {
    1: { page: `coursepage?course_id=${courseId}`, title: course, subtitle: "和我一起学这门课吧" },
    2: { page: `classpage?lesson_id=${lessonId}`, title: course, subtitle: "这节课很有意思" },
    3: { page: `classpage?lesson_id=${lessonId}`, title: "我挑战成功了", subtitle: course },
    4: {
      page: `word?word=${encodeURIComponent(word)}`,
      title: word,
      subtitle: "一个单词，一段视频",
    },
    5: { page: "plan?from=finish", title: "今天的单词背完了", subtitle: "一起来打卡" },
    6: { page: "plan?from=review", title: "今天的复习完成了", subtitle: "一起来打卡" },
    7: { page: "hero?from=event", title: "vuva 答题赢奖金", subtitle: "今晚一起来" },
    8: { page: "hero?from=success", title: "我在 vuva 里通关了", subtitle: "你也来试试" },
    9: { page: "hero?from=rank", title: "vuva 排行榜", subtitle: "看看谁最厉害" },
    10: {
      page: "video?from=chat",
      title: star === "0" ? "我在用英语聊天" : `我拿到了 ${star} 颗星`,
      subtitle: "和我练一段对话",
    },
    11: { page: "plan?from=chat", title: "口语计划完成", subtitle: "开口就会有进步" },
    12: { page: "record?from=mine", title: "我的学习记录", subtitle: "每天进步一点点" },
  };
  return contents[query.type ?? ""] ?? { page: "home?from=app", title: "Mirelo英语", subtitle: "" };
}

/**
 * Encoding makes the "?" and "=" of the page part of the path: `plan?from=chat` becomes
 * `plan%3Ffrom%3Dchat` in the short link.
 */
const modelOf = ({ page, title, subtitle }: Content) => ({
  share_url: `${web}/share/${page}`,
  title,
  subtitle,
  copy_link_text: `打开【Mirelo英语】${title} ${web}/s/${encodeURIComponent(page)} 复制这段话`,
  miniapp_path: "",
});

/** Links to share, and what they lead to. */
export const share = serve<ShareRoutes>({
  "GET /qz_course/v3/share_url": (context) =>
    success(context, modelOf(contentOf(context.req.query()))),
  "POST /qz_rtc/v1/invite_chat_url": (context) => {
    const learner = callerOf(context);
    // The UUID gives each invitation a room of its own, even from the same learner.
    const room = `topic_id=${nextTopicOf(learner)}&room_id=${learner}-${crypto.randomUUID()}`;
    return success(
      context,
      modelOf({
        page: `video_chat?${room}&inviter=${encodeId(learner)}&channel=app`,
        title: "来和我用英语聊五分钟",
        subtitle: "点开就能接通",
      }),
    );
  },
  "GET /qz_course/v1/long_url": (context) => {
    // `classpage%3Flesson_id%3D7` after `/s/` comes back as `classpage?lesson_id=7`. A shared word
    // was encoded twice, so this one decoding leaves it fit for an address.
    const short = (context.req.query("short_url") ?? "").trim().split("/s/")[1] ?? "";
    return success(context, { long_url: `${web}/share/${decodeURIComponent(short)}&from=share` });
  },
});
