/*
 * Builds the menu rows below the learner's details, with a course card and a redeem row that
 * appear only when the props call for them. Some rows open a page at once, while the courses and
 * redeem rows first go through isSignedIn and stop there if the sign-in is declined. Rating goes
 * to the platform's store instead of a page.
 */
import { QZToast } from "@/common/component/toast";
import { storeReviewUrl } from "@/common/constant/store_pages";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import type { CourseInfo } from "@/common/model/course_info";
import { URLLauncherPlugin } from "@/common/plugin/url_launcher_plugin";
import { homeKey } from "@/common/util/home_key";
import { openPage, tryLogin } from "@/common/util/push_page_route";
import { MenuRow } from "@/mine/component/menu_row";
import { lessonsPageOf, PurchasedCourseWidget } from "@/mine/component/purchased_course_widget";
import { pages } from "@/pages";
import { Box } from "@/toolkit/layout";
import { platform } from "@/toolkit/platform";
import { wait } from "@/toolkit/timer";

/** The sign-in page leaves before another one comes. */
const loginPause = 300;

interface MineMenuProps {
  /** Undefined while it is not known. */
  courseCount: number | undefined;
  /** The one that was learned last. */
  course: CourseInfo | undefined;
  /**
   * When false, the row is left out altogether, not greyed out.
   */
  hasRedeemCodes: boolean;
  openSettings: () => unknown;
}

/** The ways to all else that is the learner's, and to the app's own pages. */
export function MineMenu({ courseCount, course, hasRedeemCodes, openSettings }: MineMenuProps) {
  // Shared by the box and the card inside it, so the padding on the right does not show as a
  // stripe.
  const boxColor = 0xfffafafa;
  return (
    <>
      <MenuRow title="已购课程" count={courseCount} icon="purchased" open={openCourses} />
      {course && (
        <Box margin={{ horizontal: 15, bottom: 10 }} padding={{ right: 10 }} color={boxColor}>
          <PurchasedCourseWidget
            courseInfo={course}
            backgroundColor={boxColor}
            onPressed={() => void openPage(lessonsPageOf(course, "mine_tab"))}
          />
        </Box>
      )}
      <MenuRow title="找朋友" icon="friend" open={() => openPage(pages.AsyncMatchPage({}))} />
      <MenuRow title="单词记录" icon="record" open={() => openPage(pages.WordRecordListPage({}))} />
      {hasRedeemCodes && <MenuRow title="兑换码" icon="exchange" open={openRedeemPage} />}
      <MenuRow title="给Mirelo英语评分" icon="rate" open={rate} />
      <MenuRow title="设置" icon="settings" open={openSettings} />
      <MenuRow title="关于Mirelo英语" icon="about" open={() => openPage(pages.AboutAppPage({}))} />
    </>
  );
}

/**
 * Answers at once for a learner who is signed in. Otherwise the sign-in page comes up, and the
 * pause follows only a success, because after a refusal no further page is opened.
 */
async function isSignedIn(enterFrom: string): Promise<boolean> {
  if (UserAccountManager.instance.isLogin) return true;
  const isLogin = await tryLogin(enterFrom);
  if (isLogin) await wait(loginPause);
  return isLogin;
}

/** Who finds none there may go on to the courses on offer. */
async function openCourses(): Promise<void> {
  if (!(await isSignedIn("mine_course"))) return;
  // The page answers when it closes. Anything but a true answer leaves the learner where they
  // were, and without a home state nothing is switched.
  const wantsMore = await openPage<boolean>(pages.PurchasedCoursePage({}));
  if (wantsMore) void homeKey.state?.changeSelectedIndex(0);
}

async function openRedeemPage(): Promise<void> {
  if (!(await isSignedIn("redeem_page"))) return;
  void openPage(pages.RedeemPage({ enterFrom: "mine_tab" }), { routeName: "/redeemPage" });
}

/**
 * On iOS the link is tested before it is opened. Elsewhere the attempt to open the market is
 * itself the test, and a false result brings up the message.
 */
async function rate(): Promise<void> {
  const launcher = URLLauncherPlugin.instance;
  if (!platform.isIOS) {
    if (!(await launcher.openAppMarket())) QZToast.showToast("暂时无法打开");
  } else if (await launcher.canOpenURL(storeReviewUrl)) {
    await launcher.openURL(storeReviewUrl);
  } else {
    QZToast.showHud("暂时无法打开", { duration: QZToast.middleShowDuration });
  }
}
