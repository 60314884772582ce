import { ConfigManager } from "@/common/manager/config_manager";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { EnterFromType } from "@/common/util/client_ab_test_helper";
import { homeKey } from "@/common/util/home_key";
import { executeWithPermissions } from "@/common/util/permission_guards";
import { openPage } from "@/common/util/push_page_route";
import { currentRoute, isSameRoute } from "@/common/util/route_utils";
import { ClassProgressManager } from "@/course/manager/class_progress_manager";
import { liveChallenges } from "@/course/util/live_challenges";
import { type CheckOptions, checkPurchaseState } from "@/course/util/purchase_state_checker";
import { pages } from "@/pages";
import type { Route } from "@/toolkit/route";

const firstChallenges: Record<string, string> = { vostra: "205", kemmo: "104" };
const usualChallenge = "122";

const detailRoute = "/CourseDetailPage";
export const lessonRoute = "/ClassDetailPage";
export const challengeRoute = "/DuetChallengePage";

/** A lesson's page can show its challenge. */
const isLessonOrChallenge = (route: Route | undefined) =>
  route?.name === lessonRoute || route?.name === challengeRoute;

export const inProduction = "课程制作中，即将上线";

/** A course that is opened from another one takes its place. */
export async function gotoCourseDetailPage(
  courseId: string,
  { enterFrom }: { enterFrom?: string } = {},
): Promise<void> {
  await openPage(pages.CourseDetailPage({ courseId, enterFrom }), {
    routeName: detailRoute,
    replace: isSameRoute(detailRoute),
  });
}

interface LessonOptions extends CheckOptions {
  slideFromBottom?: boolean;
  /** Whether the lesson or its challenge is shown, however far the learner is. */
  directly?: "class" | "challenge";
}

/** Opens a lesson for those who may enter it, in place of an open one unless it is a challenge's. */
export async function gotoClassOrChallengePageIfNeeded(
  lessonId: string,
  enterFrom: string,
  { slideFromBottom = false, directly, ...options }: LessonOptions = {},
): Promise<void> {
  if (!(await checkPurchaseState(lessonId, enterFrom, options))) return;
  closePagesOverChallenge();
  const isLessonOpen = isLessonOrChallenge(currentRoute());
  await openPage(pages.ClassDetailPage({ lessonId, enterFrom, directly }), {
    routeName: lessonRoute,
    fromBottom: slideFromBottom,
    replace: isLessonOpen && !EnterFromType.fromChallenge(enterFrom),
    mayRepeat: isLessonOpen,
  });
}

interface ChallengeOptions {
  enterFrom: string;
  /** Whether the learner wants to begin, and not see her last challenge first. */
  intentChallenge: boolean;
  replace?: boolean;
  /** Whether the learner is asked for camera and microphone before. */
  checkPermission?: boolean;
}

/** Opens the challenge of a lesson. There is one at a time. */
export async function gotoChallengePageById(
  lessonId: string,
  { replace = false, checkPermission = true, ...args }: ChallengeOptions,
): Promise<void> {
  const open = () => {
    const isChallengeOpen = closePagesOverChallenge();
    void openPage(pages.DuetChallengePage({ lessonId, ...args }), {
      routeName: challengeRoute,
      replace: replace || isChallengeOpen,
    });
  };
  const permissions = checkPermission ? (["camera", "microphone"] as const) : [];
  await executeWithPermissions({ permissions, executeCallback: open });
}

/** Answers whether there is a challenge; its page or the lesson above it is on top then. */
function closePagesOverChallenge(): boolean {
  const navigator = homeKey.context?.navigator;
  if (liveChallenges.count === 0 || !navigator?.routes.some(isLessonOrChallenge)) return false;
  navigator.popUntil(isLessonOrChallenge);
  return true;
}

/** A lesson that leads on takes the challenge with it that it was opened from. */
export function removeChallengeBelow(route: Route | undefined): void {
  const routes = route?.navigator?.routes ?? [];
  const below = route && routes[routes.indexOf(route) - 1];
  if (liveChallenges.count > 0 && isLessonOrChallenge(below)) below?.close();
}

/** Goes on with the challenge that was opened last; a newcomer gets that of the download's channel. */
export async function goLatestChallengePage({ enterFrom }: { enterFrom: string }): Promise<void> {
  const lessonId = await ClassProgressManager.instance.latestChallengeLesson();
  await gotoClassOrChallengePageIfNeeded(lessonId || (await firstChallenge()), enterFrom, {
    slideFromBottom: true,
  });
}

async function firstChallenge(): Promise<string> {
  const channel = (await DevicePlugin.instance.getChannelName())?.split("_").at(-1) ?? "";
  const config = await ConfigManager.instance.getDownloadChannelConfig(channel);
  return config?.lessonId ?? firstChallenges[channel.toLowerCase()] ?? usualChallenge;
}
