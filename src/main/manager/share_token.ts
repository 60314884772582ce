import { hosts } from "@/common/constant/hosts";
import { loadCourse } from "@/common/manager/course_detail_manager";
import { type CourseDetail, getLessonFromLessonID } from "@/common/model/course_detail";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { QZClipboard } from "@/common/util/clipboard_utils";
import { ask, get, isRefusal, readReply } from "@/common/util/http_util";
import { acceptVideoChatInvite } from "@/common/util/upper_services";
import { courseIdOf } from "@/course/manager/course_manager";
import { gotoClassOrChallengePageIfNeeded, gotoCourseDetailPage } from "@/course/util/tools";
import { showTokenDialog } from "@/mine/component/token_dialog";
import { Alog } from "@/packages/zr_alog/alog";
import { asText } from "@/toolkit/json";

const tag = "share manager";
const log = (message: string) => void Alog.info(tag, message);
const lookAtIt = "查看详情";
const invitation = "你的好友给你分享了一个有趣的口语课程";

/** Whether a text is one that learners copy to each other. */
export function isShareToken(text: string | null | undefined): boolean {
  return text?.includes("打开【Mirelo英语】") ?? false;
}

export function getShortUrlFromToken(token: string): string | null {
  log(`share token:${token}`);
  const start = token.indexOf("http");
  const end = token.indexOf("复制");
  if (start < 0 || start >= end) return null;
  const url = token.slice(start, end);
  log(`short url:${url}`);
  return url;
}

/** Test installations share links to the service that they use. */
function isShortLink(link: string): boolean {
  const homes = DevicePlugin.instance.isLocalTest ? [hosts.web, hosts.api] : [hosts.web];
  const withoutScheme = (url: string) => url.replace(/^https?:/, "");
  return homes.some((home) => withoutScheme(link).startsWith(`${withoutScheme(home)}/s/`));
}

const unknownLinks = new Set<string>();

/**
 * What a short link of the app's stands for, if that can be had; any other stands for itself. A link
 * that is refused is asked for once.
 */
export async function shortToLongUrl(shortUrl: string): Promise<string | undefined> {
  if (!isShortLink(shortUrl)) return shortUrl;
  if (unknownLinks.has(shortUrl)) return undefined;
  const reply = await ask(get, "/qz_course/v1/long_url", { short_url: shortUrl });
  if (isRefusal(reply)) unknownLinks.add(shortUrl);
  const url = readReply(reply, ({ long_url }) => ({ text: asText(long_url) }));
  return typeof url === "string" ? undefined : url.text;
}

/**
 * Opens what a shared link names, and takes its text off the clipboard then. Answers true only for an
 * accepted call.
 */
export async function gotoTargetPageWithToken(url: string): Promise<boolean> {
  log(`token:${url}`);
  if (url.includes("coursepage")) {
    const courseId = valueIn(url, "course_id=", "&");
    if (courseId !== undefined) await showCourseDetailDialog(courseId);
    return false;
  }
  if (url.includes("classpage")) {
    const lessonId = valueIn(url, "lesson_id=", "&");
    if (lessonId !== undefined) await showAttendClassDialog(lessonId);
    return false;
  }
  const isCall = ["chat_invite", "video_chat", "dialog_share"].some((page) => url.includes(page));
  return isCall && acceptCall(url);
}

function acceptCall(url: string): boolean {
  const roomId = valueIn(url, "room_id=", "&inviter");
  const inviter = valueIn(url, "inviter=", "&channel");
  if (roomId === undefined || inviter === undefined) return false;
  log(`roomID:${roomId}, inviter:${inviter}`);
  void QZClipboard.setData("");
  void acceptVideoChatInvite({
    enterFrom: "video_chat_invite_link",
    encryptUserId: inviter,
    roomId,
    scene: 3,
    topicId: valueIn(url, "topic_id=", "&room_id"),
  });
  return true;
}

/** The text between a name and what must follow its value; `end` is its first place in the link. */
function valueIn(url: string, name: string, end: string): string | undefined {
  const found = url.indexOf(name);
  const from = found + name.length;
  const to = url.indexOf(end);
  return found >= 0 && from < to ? url.slice(from, to) : undefined;
}

async function showCourseDetailDialog(courseId: string): Promise<void> {
  const detail = await loadCourse(courseId);
  if (!detail || !(await offer(detail, invitation))) return;
  void gotoCourseDetailPage(courseId, { enterFrom: "share_page" });
}

async function showAttendClassDialog(lessonId: string): Promise<void> {
  const courseId = await courseIdOf(lessonId);
  const course = courseId && (await loadCourse(courseId));
  if (!course) return;
  const lesson = getLessonFromLessonID(course.lessons, lessonId);
  if (!(await offer(course, `${invitation}\n${lesson?.name ?? ""}`))) return;
  const found = lesson ? { course, lesson } : { course };
  void gotoClassOrChallengePageIfNeeded(lessonId, "share_page", found);
}

async function offer({ course }: CourseDetail, text: string): Promise<boolean> {
  await QZClipboard.setData("");
  const answer = await showTokenDialog({
    imageUrl: course?.coverImage,
    text,
    buttonTitle: lookAtIt,
  });
  return answer === lookAtIt;
}
