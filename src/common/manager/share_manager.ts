/*
 * Fetches what can be shared, passes it to another app or the clipboard, and reports the outcome.
 * The fetching methods differ mainly in the parameters and the type number they send; their
 * replies all go through `readModel`, which logs a problem and gives null. Callers check for null
 * and pass the model to `share`, which tells the learner about a missing app or the result of
 * copying. `doShare` adds the event for a course, whereas word and video chat events have to be
 * sent by the caller through their own methods.
 */
import type { ArgsOf } from "@/channels/service/route";
import { QZToast } from "@/common/component/toast";
import { hosts } from "@/common/constant/hosts";
import { type CourseDetail, getLessonFromLessonID } from "@/common/model/course_detail";
import type { ShareItem } from "@/common/model/share_model";
import { ShareModel } from "@/common/model/share_model";
import { getShareResultString, ShareResult, ShareType } from "@/common/model/share_type";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { SharePlugin } from "@/common/plugin/share_plugin";
import { onQZEvent } from "@/common/util/applog";
import { QZClipboard } from "@/common/util/clipboard_utils";
import { askFor, get, post } from "@/common/util/http_util";
import { currentWordTag } from "@/common/util/upper_services";
import { Alog } from "@/packages/zr_alog/alog";
import { textOf } from "@/toolkit/text_of";

const tag = "share manager";

/** The number that tells the service what is shared. */
export enum ShareContentType {
  courseDetail = 1,
  classing = 2,
  challenge = 3,
  learningPlanFinish = 5,
  reviewFinish = 6,
}

export enum ShareBizType {
  chatPlanFinish = 11,
  learningRecord = 12,
}

/**
 * These go into the same `type` parameter as the members of both enums. Together they take up 1 to
 * 12, so a new kind needs a number outside that range.
 */
const wordType = 4;
const heroEventType = 7;
const heroSuccessType = 8;
const heroRankType = 9;
const videoChatType = 10;

/**
 * Used for events only. The two finish types have no entry and are reported with an empty type.
 */
const contentNames: Partial<Record<ShareContentType, string>> = {
  [ShareContentType.courseDetail]: "course_detail",
  [ShareContentType.classing]: "lesson_study",
  [ShareContentType.challenge]: "challenge_complete",
};

interface CourseShare {
  courseDetail?: CourseDetail | undefined;
  lessonID?: string | undefined;
  shareContentType?: ShareContentType | undefined;
}

/**
 * Fetches what can be shared, shares it, and says what became of it. A model that cannot be had is
 * null.
 */
export class ShareManager {
  static readonly instance = new ShareManager();

  private constructor() {}

  getCourseShareModel(args: {
    courseId?: string | undefined;
    lessonId: string | undefined;
    shareContentType: ShareContentType;
  }): Promise<ShareModel | null> {
    const { courseId, lessonId, shareContentType: type } = args;
    return fetchModel({ lesson_id: lessonId, course_id: courseId, type });
  }

  getPlanFinishShareModel(args: {
    bookId: string;
    type: ShareContentType;
    complete?: boolean;
  }): Promise<ShareModel | null> {
    const { bookId, type, complete } = args;
    // The service gets a number for the flag, and a missing `complete` is sent as 0.
    return fetchModel({ pkg_id: bookId, type, complete: complete ? 1 : 0 });
  }

  getWordShareModel(args: {
    gid: string;
    bookId: string;
    word: string;
  }): Promise<ShareModel | null> {
    const { gid, bookId, word } = args;
    return fetchModel({ gid, pkg_id: bookId, word, type: wordType });
  }

  getFinishVideoChatShareModel(args: {
    topicId?: string | undefined;
    star?: number | undefined;
  }): Promise<ShareModel | null> {
    return fetchModel({ topic_id: args.topicId, type: videoChatType, star: args.star });
  }

  getWordHeroRankList(): Promise<ShareModel | null> {
    return fetchModel({ type: heroRankType });
  }

  getWordHeroShareModel(args: {
    eventId?: string | undefined;
    forSuccess?: boolean;
  }): Promise<ShareModel | null> {
    const type = args.forSuccess ? heroSuccessType : heroEventType;
    return fetchModel({ type, event_id: args.eventId });
  }

  getShareModel({ shareBiz }: { shareBiz: ShareBizType }): Promise<ShareModel | null> {
    return fetchModel({ type: shareBiz });
  }

  async getVideoChatInviteShareModel(): Promise<ShareModel | null> {
    const model = readModel(await askFor(post, "/qz_rtc/v1/invite_chat_url", ShareModel.fromJson));
    // An unknown channel must not cost the learner the invitation, so a failure here counts as no
    // name and the links stay as they came.
    const channel = await DevicePlugin.instance.getChannelName().catch(() => null);
    // Test installations get links to the service that they use.
    if (model && channel === "local_test") {
      // The model is changed in place, address and text alike, so that sharing and copying lead to
      // the same host.
      model.targetUrl = toApiHost(model.targetUrl);
      model.copyLinkText = toApiHost(model.copyLinkText);
    }
    return model;
  }

  async share(args: {
    shareItem: ShareItem;
    shareModel: ShareModel;
    successCallback?: (() => void) | undefined;
  }): Promise<ShareResult> {
    const { shareItem, shareModel, successCallback } = args;
    // Copying is done by the app itself and shows its own toasts. Every other type goes to the
    // share plugin, for which only a missing app brings up a toast below.
    const result =
      shareItem.shareType === ShareType.copy
        ? await copy(shareItem, shareModel)
        : await SharePlugin.instance.shareWithModel(shareModel, shareItem.shareType);
    void Alog.info(tag, `share result: ${ShareResult[result]}`);
    // Runs before `share` returns, and for no result other than success.
    if (result === ShareResult.success) successCallback?.();
    if (result === ShareResult.not_install) {
      QZToast.showToast(shareItem.notInstallText, { duration: QZToast.longShowDuration });
    }
    return result;
  }

  /** Shares something of a course, and reports it. */
  async doShare(
    args: Parameters<ShareManager["share"]>[0] & { course: CourseShare },
  ): Promise<void> {
    const result = await this.share(args);
    // The event is sent for every result, failures included. A result without a text becomes
    // undefined, because the details do not accept null.
    const shareResult = getShareResultString(result) ?? undefined;
    const event = { ...args.course, shareResult };
    this.onCourseShareEvent("share_result", args.shareItem.platform, event);
  }

  onCourseShareEvent(
    event: string,
    sharePlatform: string,
    details: CourseShare & { shareResult?: string | undefined },
  ): void {
    const { courseDetail, lessonID, shareContentType, shareResult } = details;
    // Without course details all three are undefined, and the event still goes out with whatever
    // else is known.
    const { course, teacher, lessons } = courseDetail ?? {};
    const extMap: Record<string, unknown> = { course_id: course?.id, course_name: course?.name };
    // A share of the whole course carries no lesson. A missing content type counts as a lesson
    // here, so the lesson fields are set then too.
    if (shareContentType !== ShareContentType.courseDetail) {
      extMap.lesson_id = lessonID;
      extMap.lesson_name = getLessonFromLessonID(lessons, lessonID ?? "")?.name;
    }
    extMap.teacher_id = teacher?.id;
    extMap.teacher_name = teacher?.name;
    // No member of the enum is 0, so `&&` stops only at a missing type. For example, 2 becomes
    // "lesson_study", while 5 has no name and becomes an empty text.
    extMap.type = (shareContentType && contentNames[shareContentType]) ?? "";
    extMap.platform = sharePlatform;
    // A result passed along with another event is left out.
    if (event === "share_result") extMap.result = shareResult;
    onQZEvent(event, { extMap });
  }

  onWordShareEvent(event: string, sharePlatform: string, shareResult?: string): void {
    // The result event tells how the share ended; other events name the book that is current at
    // the moment of sending.
    const details =
      event === "share_result" ? { result: shareResult } : { book: currentWordTag.value };
    onQZEvent(event, { extMap: { platform: sharePlatform, ...details } });
  }

  onVideoChatShareEvent(sharePlatform: string, result: string): void {
    onQZEvent("share_platform", { extMap: { platform: sharePlatform, result } });
  }
}

async function fetchModel(
  params: ArgsOf<"GET", "/qz_course/v3/share_url">,
): Promise<ShareModel | null> {
  return readModel(await askFor(get, "/qz_course/v3/share_url", ShareModel.fromJson, params));
}

/** Nothing can be shared without an address. */
function readModel(model: ShareModel | string): ShareModel | null {
  // A string is the reason why the request failed and is used as it is. A model counts as a
  // problem if its address is missing or empty.
  const problem = typeof model === "string" ? model : model.targetUrl ? undefined : "no address";
  // The cast holds because a string, even an empty one, never leaves `problem` undefined.
  if (problem === undefined) return model as ShareModel;
  void Alog.error(tag, `fetch share model error: ${problem}`);
  return null;
}

async function copy(item: ShareItem, { copyLinkText }: ShareModel): Promise<ShareResult> {
  try {
    // Thrown so that missing text takes the same way out as a failing clipboard: one log entry,
    // the item's failure toast and `failed`. The caller gets a result and no rejection.
    if (copyLinkText === undefined) throw new Error("There is no text to copy");
    await QZClipboard.copy(copyLinkText);
    QZToast.showCopySuccessToast();
    return ShareResult.success;
  } catch (error) {
    void Alog.error(tag, `copy failed: ${textOf(error)}`);
    QZToast.showToast(item.failText);
    return ShareResult.failed;
  }
}

/**
 * `host` includes a port if the address names one, so a service on a port of its own is matched
 * and replaced in full.
 */
const domainOf = (address: string) => new URL(address).host;

function toApiHost(text: string | undefined): string | undefined {
  // Works on an address as well as on running text with a link in it. Only the first occurrence of
  // the web host is replaced, text without it comes back unchanged, and undefined stays undefined.
  return text?.replace(domainOf(hosts.web), domainOf(hosts.api));
}
