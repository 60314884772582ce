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
import { get, messageOf, type Params, post } from "@/common/util/http_util";
import { currentWordTag } from "@/common/util/upper_services";
import { Alog } from "@/packages/zr_alog/alog";
import type { JsonMap } from "@/toolkit/json";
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

const wordType = 4;
const heroEventType = 7;
const heroSuccessType = 8;
const heroRankType = 9;
const videoChatType = 10;

const contentNames: Partial<Record<ShareContentType, string>> = {
  [ShareContentType.courseDetail]: "course_detail",
  [ShareContentType.classing]: "lesson_study",
  [ShareContentType.challenge]: "challenge_complete",
};

interface ModelCallbacks {
  onSuccess?: ((model: ShareModel) => void) | undefined;
  onError?: ((message: string) => void) | undefined;
}

interface CourseShare {
  courseDetail?: CourseDetail | undefined;
  lessonID?: string | undefined;
  shareContentType?: ShareContentType | undefined;
}

/** Fetches what can be shared, shares it, and says what became of it. */
export class ShareManager {
  static readonly instance = new ShareManager();

  private constructor() {}

  getCourseShareModel(
    args: { courseId?: string; lessonId?: string; shareContentType: ShareContentType },
    callbacks: ModelCallbacks,
  ): void {
    const { courseId, lessonId, shareContentType: type } = args;
    fetchModel({ lesson_id: lessonId, course_id: courseId, type }, callbacks);
  }

  getPlanFinishShareModel(
    args: { pkgId: string; type: ShareContentType; complete?: boolean },
    callbacks: ModelCallbacks,
  ): void {
    const { pkgId, type, complete } = args;
    fetchModel({ pkg_id: pkgId, type, complete: complete ? 1 : 0 }, callbacks);
  }

  getWordShareModel(
    args: { gid: string; pkgId: string; word: string },
    callbacks: ModelCallbacks,
  ): void {
    const { gid, pkgId, word } = args;
    fetchModel({ gid, pkg_id: pkgId, word, type: wordType }, callbacks);
  }

  getFinishVideoChatShareModel(
    args: { topicId?: string | undefined; star?: number | undefined },
    callbacks: ModelCallbacks,
  ): void {
    fetchModel({ topic_id: args.topicId, type: videoChatType, star: args.star }, callbacks);
  }

  getWordHeroRankList(callbacks: ModelCallbacks): void {
    fetchModel({ type: heroRankType }, callbacks);
  }

  getWordHeroShareModel(
    args: { eventId?: string | undefined; forSuccess?: boolean },
    callbacks: ModelCallbacks,
  ): void {
    const type = args.forSuccess ? heroSuccessType : heroEventType;
    fetchModel({ type, event_id: args.eventId }, callbacks);
  }

  /** Null when it cannot be had. */
  getShareModel({ shareBiz }: { shareBiz: ShareBizType }): Promise<ShareModel | null> {
    return new Promise((resolve) => {
      const onError = (message: string) => {
        void Alog.error(tag, `fetch share model error: ${message}`);
        resolve(null);
      };
      fetchModel({ type: shareBiz }, { onSuccess: resolve, onError });
    });
  }

  getVideoChatInviteShareModel({ onSuccess, onError }: ModelCallbacks): void {
    const take = async (model: ShareModel) => {
      const channel = await DevicePlugin.instance.getChannelName().catch(() => null);
      // Test installations get links to the service that they use.
      if (channel === "local_test") {
        model.targetUrl = toApiHost(model.targetUrl);
        model.copyLinkText = toApiHost(model.copyLinkText);
      }
      onSuccess?.(model);
    };
    const handle = (reply: JsonMap) => {
      takeModel(reply, { onSuccess: (model) => void take(model), onError });
    };
    void post("/qz_rtc/v1/invite_chat_url", handle, { errorCallback: onError });
  }

  async share(args: {
    shareItem: ShareItem;
    shareModel: ShareModel;
    successCallback?: (() => void) | undefined;
  }): Promise<ShareResult> {
    const { shareItem, shareModel, successCallback } = args;
    const result =
      shareItem.shareType === ShareType.copy
        ? await copy(shareItem, shareModel)
        : await SharePlugin.instance.shareWithModel(shareModel, shareItem.shareType);
    void Alog.info(tag, `share result: ${ShareResult[result]}`);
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
    const { course, teacher, lessons } = courseDetail ?? {};
    const extMap: Record<string, unknown> = { course_id: course?.id, course_name: course?.name };
    if (shareContentType !== ShareContentType.courseDetail) {
      extMap.lesson_id = lessonID;
      extMap.lesson_name = getLessonFromLessonID(lessons, lessonID ?? "")?.name;
    }
    extMap.teacher_id = teacher?.id;
    extMap.teacher_name = teacher?.name;
    extMap.type = (shareContentType && contentNames[shareContentType]) ?? "";
    extMap.platform = sharePlatform;
    if (event === "share_result") extMap.result = shareResult;
    onQZEvent(event, { extMap });
  }

  onWordShareEvent(event: string, sharePlatform: string, shareResult?: string): void {
    const details =
      event === "share_result" ? { result: shareResult } : { book: currentWordTag.value };
    onQZEvent(event, { extMap: { platform: sharePlatform, ...details } });
  }

  onVideoChatShareEvent(sharePlatform: string, result: string): void {
    onQZEvent("share_platform", { extMap: { platform: sharePlatform, result } });
  }
}

function fetchModel(params: Params, callbacks: ModelCallbacks): void {
  const handle = (reply: JsonMap) => takeModel(reply, callbacks);
  void get("/qz_course/v3/share_url", handle, { params, errorCallback: callbacks.onError });
}

function takeModel(reply: JsonMap, { onSuccess, onError }: ModelCallbacks): void {
  if (reply.code === 0) onSuccess?.(ShareModel.fromJson(reply.data));
  else onError?.(messageOf(reply));
}

async function copy(item: ShareItem, { copyLinkText }: ShareModel): Promise<ShareResult> {
  try {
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

const domainOf = (address: string) => new URL(address).host;

function toApiHost(text: string | undefined): string | undefined {
  return text?.replace(domainOf(hosts.web), domainOf(hosts.api));
}
