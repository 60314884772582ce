import { ConfigManager } from "@/common/manager/config_manager";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { EnterFromType } from "@/common/util/client_ab_test_helper";
import { openPage } from "@/common/util/push_page_route";
import { isSameRoute } from "@/common/util/route_utils";
import { type CheckOptions, checkPurchaseState } from "@/course/util/purchase_state_checker";
import { pages } from "@/pages";
import { Preferences } from "@/toolkit/preferences";

const firstChallenges: Record<string, string> = { vostra: "205", kemmo: "104" };
const usualChallenge = "122";

const detailRoute = "/CourseDetailPage";
const lessonRoute = "/ClassDetailPage";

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

/** Opens a lesson for those who may enter it, in place of an open one unless it is a challenge's. */
export async function gotoClassOrChallengePageIfNeeded(
  lessonId: string,
  enterFrom: string,
  { slideFromBottom = false, ...options }: CheckOptions & { slideFromBottom?: boolean } = {},
): Promise<void> {
  if (!(await checkPurchaseState(lessonId, enterFrom, options))) return;
  const isLessonOpen = isSameRoute(lessonRoute);
  await openPage(pages.ClassDetailPage({ lessonId, enterFrom }), {
    routeName: lessonRoute,
    fromBottom: slideFromBottom,
    replace: isLessonOpen && !EnterFromType.fromChallenge(enterFrom),
    mayRepeat: isLessonOpen,
  });
}

/** Goes on with the challenge that was opened last; a newcomer gets that of the download's channel. */
export async function goLatestChallengePage({ enterFrom }: { enterFrom: string }): Promise<void> {
  const lessonId = (await Preferences.instance()).getString("LatestChallengeLesson");
  await gotoClassOrChallengePageIfNeeded(lessonId || (await firstChallenge()), enterFrom, {
    slideFromBottom: true,
  });
}

async function firstChallenge(): Promise<string> {
  const channel = (await DevicePlugin.instance.getChannelName())?.split("_").at(-1) ?? "";
  const config = await ConfigManager.instance.getDownloadChannelConfig(channel);
  return config?.lessonId ?? firstChallenges[channel.toLowerCase()] ?? usualChallenge;
}
