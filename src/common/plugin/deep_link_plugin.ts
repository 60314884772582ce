/*
 * Receives the links that the host reports and opens what they name. `onEvent` sorts out foreign
 * events, waits until the main page is shown and the dialogs are answered, and then finds the
 * page's function in `routes`. That function checks the params and hands over to the upper
 * services, or shows an error when a required one is missing or of the wrong type. Nothing arrives
 * before `startListenDeepLinks` has been called.
 */
import { type DeepLinkEvent, deepLinkEvents } from "@/channels/deep_link";
import { QZToast } from "@/common/component/toast";
import { onQZEvent } from "@/common/util/applog";
import { allAnswered } from "@/common/util/dialog_queue";
import { homeKey, homeShown } from "@/common/util/home_key";
import {
  acceptVideoChatInvite,
  appFlags,
  gotoChallengePageById,
  gotoClassOrChallengePageIfNeeded,
  gotoCourseDetailPage,
} from "@/common/util/upper_services";
import { fieldsOf, isMap } from "@/toolkit/json";

type Params = Record<string, unknown>;

/**
 * Names the source for lessons, courses and challenges alike; video chats name their own.
 */
const enterFrom = "challenge_h5";
const wordTab = 1;

/** Opens what the links name that open the app. */
export class DeepLinkPlugin {
  static readonly instance = new DeepLinkPlugin();

  /**
   * Three names lead to the same video chat, and they read the same params.
   */
  private readonly routes = new Map<string, (params: Params) => void>([
    ["classpage", routeToAttendClass],
    ["coursepage", routeToCourseDetail],
    ["challenge", routeToChallenge],
    ["jump", jump],
    ["video_chat", routeToVideoChat],
    ["chat_invite", routeToVideoChat],
    ["dialog_share", routeToVideoChat],
  ]);

  private constructor() {}

  startListenDeepLinks(): void {
    deepLinkEvents.stream.listen(
      (event) => void this.onEvent(event),
      () => {},
    );
  }

  private async onEvent(event: DeepLinkEvent | null): Promise<void> {
    // The host may send null or other methods; both are dropped without a message.
    if (!isMap(event) || event.method !== "deepLink") return;
    const { page, params } = fieldsOf(event.args);
    // These two set a flag and return before the waits below, so the flag can be seen while the
    // main page is still on its way.
    if (page === "hero_notice" || page === "hero_success") {
      appFlags.routedToWordHero = true;
      return;
    }
    // The link that starts the app comes before there is a page to open others on.
    await homeShown.promise;
    // Some links open more than the app's own pages.
    await allAnswered();
    // A link without a page shows an error, but a page that has no route is ignored silently.
    if (typeof page !== "string" || !page) reject();
    else this.routes.get(page)?.(fieldsOf(params));
  }
}

function reject(): void {
  QZToast.showHud("参数错误", { duration: QZToast.shortShowDuration });
}

function routeToAttendClass({ lesson_id: lessonId }: Params): void {
  // Only text counts as an id: "3" opens the lesson, the number 3 is rejected. The course and the
  // challenge keep the same rule.
  if (typeof lessonId !== "string") reject();
  else void gotoClassOrChallengePageIfNeeded(lessonId, enterFrom);
}

function routeToCourseDetail({ course_id: courseId }: Params): void {
  if (typeof courseId !== "string") reject();
  else void gotoCourseDetailPage(courseId, { enterFrom });
}

function routeToChallenge({ lesson_id: lessonId }: Params): void {
  if (typeof lessonId !== "string") reject();
  else void gotoChallengePageById(lessonId, { enterFrom, intentChallenge: true });
}

/** The reminder in the phone's calendar leads back to the words. */
function jump({ from }: Params): void {
  if (from !== "word_calendar") return;
  // Without a home state there is no tab to change, but the click is still reported.
  void homeKey.state?.changeSelectedIndex(wordTab);
  onQZEvent("click_calendar_remind");
}

function routeToVideoChat(params: Params): void {
  const { room_id: roomId, inviter_id: inviterId, inviter, topic_id: topicId } = params;
  // `inviter_id` wins when it is text; otherwise `inviter` is tried, so a link needs only one of
  // them.
  const encryptUserId = typeof inviterId === "string" ? inviterId : inviter;
  if (typeof roomId !== "string" || typeof encryptUserId !== "string") {
    reject();
    return;
  }
  // The topic is optional: one of the wrong type is left out and the call still goes ahead, unlike
  // a bad room or inviter.
  void acceptVideoChatInvite({
    enterFrom: "video_chat_invite_link",
    encryptUserId,
    roomId,
    scene: 3,
    topicId: typeof topicId === "string" ? topicId : undefined,
  });
}
