import { Hono } from "hono";

/** The pages of terms that the learner agrees to. */
export const terms = new Hono()
  .get("/share/rule", (context) => context.html(document("用户协议", rules)))
  .get("/share/policy", (context) => context.html(document("隐私政策", policy)))
  .get("/share/permissions", (context) => context.html(document("权限使用说明", permissions)))
  .get("/share/sdk", (context) => context.html(document("第三方SDK列表", sdks)))
  .get("/resources/html/contract.html", (context) => context.html(carrierTerms("中国移动")))
  .get("/authz/resource/html/disclaimer.html", (context) => context.html(carrierTerms("中国联通")))
  .get("/sdk/agreement/detail.do", (context) => context.html(carrierTerms("中国电信")));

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

const permissions = [
  "相机：视频练习和配音时让对方看到你，也用来拍摄头像。",
  "麦克风：视频练习、跟读和配音时录下你的声音。",
  "相册：选择头像、照片和反馈截图。",
  "日历：在你同意后，把学习提醒写进日历。",
  "位置：在你同意后，显示附近的练习伙伴。",
];
const sdks = [
  "视频通话服务：传输练习时的声音和画面。",
  "语音评测服务：给你的发音打分。",
  "支付服务：完成充值和购买。",
  "分享服务：把课程和成绩分享给朋友。",
];

function document(title: string, paragraphs: string[]): string {
  const text = paragraphs.map((paragraph) => `<p>${paragraph}</p>`).join("");
  const style = "margin:20px;color:#202020;font:15px/1.8 sans-serif";
  return `<!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${title}</title><body style="${style}"><h1 style="font-size:20px">${title}</h1>${text}</body>`;
}

function carrierTerms(carrier: string): string {
  return document(`${carrier}认证服务条款`, [
    `为了让你不用输入验证码就能登录，${carrier}会在你同意后，向本应用确认当前使用的手机号码。`,
    "一、用途。号码只用于登录和注册，不会用于其他目的。",
    "二、网络。认证需要打开移动数据网络，可能产生极少量的流量。",
    "三、选择。你可以随时改用其他手机号码和短信验证码登录。",
  ]);
}
