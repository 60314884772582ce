import { Hono } from "hono";
import { courseCards } from "./courses";
import { success } from "./envelope";

const web = "https://www.mirelo.example";
const inviter = "demo-inviter";

interface Content {
  page: string;
  title: string;
  subtitle: string;
}

function contentOf(query: Record<string, string>): Content {
  const { course_id: courseId, lesson_id: lessonId, word = "", star = "3" } = query;
  const course = courseCards.find((card) => card.id === courseId)?.course.name ?? "口语课";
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
    10: { page: "video?from=chat", title: `我拿到了 ${star} 颗星`, subtitle: "和我练一段对话" },
    11: { page: "plan?from=chat", title: "口语计划完成", subtitle: "开口就会有进步" },
    12: { page: "record?from=mine", title: "我的学习记录", subtitle: "每天进步一点点" },
  };
  return contents[query.type ?? ""] ?? { page: "home?from=app", title: "Mirelo英语", subtitle: "" };
}

const modelOf = ({ page, title, subtitle }: Content) => ({
  share_url: `${web}/share/${page}`,
  title,
  subtitle,
  copy_link_text: `打开【Mirelo英语】${title} ${web}/s/${encodeURIComponent(page)} 复制这段话`,
  miniapp_path: "",
});

/** Links to share, and what they lead to. */
export const share = new Hono()
  .get("/qz_course/v3/share_url", (context) =>
    success(context, modelOf(contentOf(context.req.query()))),
  )
  .post("/qz_rtc/v1/invite_chat_url", (context) =>
    success(
      context,
      modelOf({
        page: `video_chat?topic_id=7&room_id=99&inviter=${inviter}&channel=app`,
        title: "来和我用英语聊五分钟",
        subtitle: "点开就能接通",
      }),
    ),
  )
  .get("/qz_course/v1/long_url", (context) => {
    const short = (context.req.query("short_url") ?? "").trim().split("/s/")[1] ?? "";
    return success(context, { long_url: `${web}/share/${decodeURIComponent(short)}&from=share` });
  })
  .get("/share/rule", (context) => context.html(document("用户协议", rules)))
  .get("/share/policy", (context) => context.html(document("隐私政策", policy)));

const rules = [
  "欢迎使用 Mirelo英语。使用本应用，即表示你同意以下约定。",
  "一、账号。请用本人的手机号登录，并妥善保管验证码。账号不得转让或出借。",
  "二、行为。与他人视频练习时请文明礼貌，不得发布违法、低俗或侵犯他人权益的内容。违规账号会被限制使用。",
  "三、课程。购买的课程仅供本人学习，不得录制、传播或用于商业用途。",
  "四、余额。充值的学习币用于购买课程，奖学金按活动规则使用。",
];
const policy = [
  "我们只收集提供服务所需的信息。",
  "一、我们收集什么。手机号用于登录；头像、昵称和性别用于匹配练习伙伴；录音用于给你的发音打分。",
  "二、权限。相机和麦克风只在视频练习、跟读和配音时使用。你可以随时在系统设置里关闭。",
  "三、分享。未经你同意，我们不会把你的个人信息提供给第三方。",
  "四、删除。你可以在“反馈”中联系我们，删除账号和全部数据。",
];

function document(title: string, paragraphs: string[]): string {
  const text = paragraphs.map((paragraph) => `<p>${paragraph}</p>`).join("");
  const style = "margin:20px;color:#202020;font:15px/1.8 sans-serif";
  return `<!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${title}</title><body style="${style}"><h1 style="font-size:20px">${title}</h1>${text}</body>`;
}
