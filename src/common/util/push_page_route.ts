import { type BasePageRoute, SlideBottomRoute } from "@/common/component/base_page_route";
import { CommonPageRoute, type OffsetTween } from "@/common/component/common_route";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import {
  allAnswered,
  answerBeforePage,
  closeDialogForPage,
  dialogCompleter,
  freeQueueForPage,
} from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { openLoginPage } from "@/common/util/upper_services";
import { Alog } from "@/packages/zr_alog/alog";
import type { Navigator } from "@/toolkit/navigator";
import type { PageView } from "@/toolkit/page";
import { elapsedSince, wait } from "@/toolkit/timer";

const repeatGuard = 600;
const dialogPatience = 100;

let lastOpen: { navigator: Navigator; name: string; time: number } | undefined;

/** The routes that `openPage` has opened and that are still there, the latest last. */
export const currentPageRoutes: BasePageRoute[] = [];

export interface OpenPageOptions {
  enterAnimation?: OffsetTween;
  fromBottom?: boolean;
  /** Runs when the free area above a partial page is tapped. */
  onClose?: () => void;
  /** The part of the screen's height that the page takes. */
  pageHeightRatio?: number;
  /** Puts the page in place of the one on top. */
  replace?: boolean;
  routeName?: string;
  /** Opens the page although another of its kind was opened just before. */
  mayRepeat?: boolean;
}

/**
 * Opens a page over all others; answers the value that it is closed with. The second of two quick
 * openings of one page is dropped, as a double tap makes them.
 */
export async function openPage<T>(
  page: PageView,
  options: OpenPageOptions = {},
): Promise<T | undefined> {
  const navigator = homeKey.context?.navigator;
  if (!navigator) return undefined;
  const { name } = page;
  const isRepeated =
    lastOpen?.name === name &&
    lastOpen.navigator === navigator &&
    elapsedSince(lastOpen.time) < repeatGuard;
  if (isRepeated && !options.mayRepeat) {
    void Alog.info("open page", "open page unexcept called!");
    return undefined;
  }
  lastOpen = { navigator, name, time: performance.now() };
  // A page does not open under a dialog.
  if (dialogCompleter) await wait(dialogPatience);
  if (dialogCompleter) closeDialogForPage();
  if (answerBeforePage()) await allAnswered();
  freeQueueForPage();

  const route = routeOf<T>(page, options);
  currentPageRoutes.push(route);
  const closed = options.replace ? navigator.replace(route) : navigator.push(route);
  const value = await closed;
  currentPageRoutes.splice(currentPageRoutes.indexOf(route), 1);
  return value;
}

function routeOf<T>(page: PageView, options: OpenPageOptions): BasePageRoute<T> {
  const { enterAnimation, fromBottom, onClose, pageHeightRatio, routeName } = options;
  const name = routeName || undefined;
  if (fromBottom) return new SlideBottomRoute<T>({ page, name });
  return new CommonPageRoute<T>({
    page,
    name,
    onClose,
    enterAnim: enterAnimation,
    ...(pageHeightRatio !== undefined && { pageHeightRatio }),
  });
}

/** Answers whether the learner is signed in, after offering the sign-in page where needed. */
export async function tryLogin(enterFrom: string): Promise<boolean> {
  const isLogin = await UserAccountManager.instance.isLoginAsync().catch(() => false);
  return (
    isLogin ||
    (await openLoginPage({ enterFrom, fromVideoChat: false, checkProfile: false })) === true
  );
}

/** Runs `callback` once the learner is signed in; never when the sign-in page is closed. */
export async function doAfterLogin(enterFrom: string, callback: () => void): Promise<void> {
  if (await tryLogin(enterFrom)) callback();
}

export function openPageAfterLogin(page: PageView, enterFrom: string): Promise<void> {
  return doAfterLogin(enterFrom, () => void openPage(page));
}
