/*
 * Shows the home page on a simulated phone and checks which cards its learner sees as replies,
 * purchases and sign-ins come in different orders. The account and the notification centre are
 * shared by the tests, so the learner is signed in afresh before each one. Replies that are held
 * back or fail with status 500 tell kept cards from new ones. The count of log entries shows when
 * a reply has been handled, even one that changes nothing on the screen.
 */
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { signIn } from "@/common/testing_learner";
import { type Home, homeKey } from "@/common/util/home_key";
import { NotificationCenter } from "@/common/util/notification_center";
import { HomePage } from "@/home/container/home_page";
import { buttonOf } from "@/main/testing_home";
import { Completer } from "@/toolkit/completer";
import { platform } from "@/toolkit/platform";
import { ViewKey } from "@/toolkit/state";
import { nextFrame, showApp } from "@/toolkit/testing";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const account = UserAccountManager.instance;
const route = "GET /qz_course/v1/homepage";
let phone: Phone;

const cards = (screen: HTMLElement) =>
  [...screen.querySelectorAll("[data-card]")].map((card) => card.textContent);

/** How many replies have brought cards. */
const taken = () =>
  phone.calls.filter(({ args }) => JSON.stringify(args)?.includes("获取首页数据成功")).length;

async function show(): Promise<HTMLElement> {
  const { screen } = await showApp(<HomePage />);
  return screen;
}

beforeEach(async () => {
  // Spies go first, so that logout and signIn meet the account's own getters and the real
  // platform.
  vi.restoreAllMocks();
  phone = await startPhone({ frame: false });
  await phone.reset();
  await account.logout();
  await signIn();
});

// The first test: the page then hears of a sign-out before the cache does.
test("on an iPhone, too, the courses come anew after a sign-out", async () => {
  vi.spyOn(platform, "isIOS", "get").mockReturnValue(true);
  vi.spyOn(platform, "isAndroid", "get").mockReturnValue(false);
  const screen = await show();
  await expect.poll(() => cards(screen).length).toBeGreaterThan(2);
  const held = new Completer();
  onTestFinished(() => held.complete());
  let requests = 0;
  phone.respond(route, async (_, real) => {
    // While signed out, the first request is answered and later ones wait until the test ends, so
    // the one reply expected below must belong to the first.
    if (!account.isLogin && requests++ > 0) await held.promise;
    return real();
  });
  const before = taken();
  await account.logout();
  await expect.poll(taken).toBe(before + 1);
});

test("the cards of the last time show at once, and a purchase marks its card", async () => {
  const first = await show();
  await expect.poll(() => cards(first)).toContain("立即上课");
  expect(cards(first)).toContain("免费试听");
  phone.respond(route, { status: 500 });
  const second = await show();
  await expect.poll(() => cards(second).length).toBeGreaterThan(2);
  const center = NotificationCenter.instance;
  // The route still fails, so the reload after the purchase brings nothing: the change has to come
  // from the page marking its own cards.
  center.postNotificationWithName("buyOrRedeemCourse", { data: ["13", "14"] });
  await expect.poll(() => cards(second)).not.toContain("免费试听");
});

test("a reply from before a purchase does not undo it", async () => {
  const screen = await show();
  // Those of the last test, which come first, are other ones.
  await expect.poll(() => cards(screen).join()).toMatch(/^立即上课.*免费试听/);
  const before = new Completer();
  let held = 0;
  let isBought = false;
  phone.respond(route, async (_, real) => {
    // From the purchase on requests fail, so no fresh reply can cover up what the old ones do.
    if (isBought) return { status: 500 };
    // The answer is fetched before the wait and thus still shows the courses as unbought.
    const reply = await real();
    held++;
    await before.promise;
    return reply;
  });
  const center = NotificationCenter.instance;
  center.postNotificationWithName("refreshHomePage");
  await expect.poll(() => held).toBeGreaterThan(0);
  isBought = true;
  center.postNotificationWithName("buyOrRedeemCourse", { data: ["13", "14"] });
  await expect.poll(() => cards(screen)).not.toContain("免费试听");
  const known = taken();
  before.complete();
  // The page logs a reply before it checks whether it is outdated, so the dropped ones count here
  // too.
  await expect.poll(taken).toBe(known + held);
  await nextFrame();
  expect(cards(screen)).not.toContain("免费试听");
});

test("who has paid but has no balance sees only the courses bought", async () => {
  const empty = { balance: 0, scholarship: 0, bonus_point: 0 };
  phone.respond("GET /qz_pay/v1/balance", { body: { code: 0, data: empty } });
  await account.getUserBalance();
  // For a signed-in learner the page reads the balance from the user's record, so the 0 has to
  // stand there as well.
  await account.updateUser(account.user?.copyWith({ balance: 0 }) ?? null, { store: false });
  const screen = await show();
  await expect.poll(() => cards(screen)).toEqual(["立即上课", "立即上课"]);
});

test("an empty answer is asked for once more", async () => {
  let requests = 0;
  phone.respond(route, () => {
    requests++;
    return { body: { code: 0, data: { courses: [] } } };
  });
  const screen = await show();
  await expect.poll(() => screen.textContent).toContain("暂无数据");
  // Whatever changes the account asks as well.
  await expect.poll(() => requests).toBeGreaterThanOrEqual(2);
});

test("a failed retry after an empty answer says so", async () => {
  const screen = await show();
  await expect.poll(() => cards(screen).length).toBeGreaterThan(2);
  phone.respond(route, { body: { code: 0, data: { courses: [] } } });
  NotificationCenter.instance.postNotificationWithName("refreshHomePage");
  await expect.poll(() => screen.textContent).toContain("暂无数据");
  phone.respond(route, { status: 500 });
  // The click turns the status back to loading; without it a failure would leave the empty view,
  // since courses had been shown before.
  buttonOf(screen, "刷新试试").click();
  await expect.poll(() => screen.textContent).toContain("网络不可用");
});

test("a card is reported once, when it is in full view and its tab has come to the front", async () => {
  const key = new ViewKey<HomePage>();
  const { screen } = await showApp(<HomePage viewKey={key} />);
  await expect.poll(() => cards(screen).length).toBeGreaterThan(2);
  const reported = () =>
    phone.calls
      .map(({ args }) => args as { event?: string; extJsonStr?: string } | null)
      .filter((args) => args?.event === "course_card_impr")
      .map((args) => (JSON.parse(args?.extJsonStr ?? "") as { course_id: string }).course_id);
  await nextFrame();
  // The first tab is not in front, so the page has only noted that cards are waiting to be
  // reported.
  expect(reported()).toEqual([]);
  key.state?.willAppear();
  await expect.poll(reported).toEqual(["11"]);
  const list = screen.querySelector(".scroll-view");
  // A row is 480 high on a screen 375 wide, so the scroll brings the second card into full view;
  // scrolling back must not report the first again.
  for (const top of [480, 0]) {
    list?.scrollTo({ top });
    await expect.poll(reported).toEqual(["11", "12"]);
  }
});

test("before it is known who is there, kept cards wait, also without a network", async () => {
  const first = await show();
  await expect.poll(() => cards(first)).toContain("立即上课");
  phone.respond(route, { status: 500 });
  const { loginStatusReady, balance } = account;
  const ready = new Completer();
  Object.assign(account, { loginStatusReady: ready, balance: 0 });
  onTestFinished(() => void Object.assign(account, { loginStatusReady, balance }));
  // Signed out, without balance or payment, the page may show no card.
  vi.spyOn(account, "paidUser", "get").mockReturnValue(false);
  const isLogin = vi.spyOn(account, "isLogin", "get").mockReturnValue(false);
  const second = await show();
  await expect.poll(() => second.textContent).toContain("网络不可用");
  expect(cards(second)).toEqual([]);
  isLogin.mockRestore();
  // No request has succeeded since this page opened, so the cards below are the kept ones, shown
  // now that the account is known.
  ready.complete();
  await expect.poll(() => cards(second)).toContain("立即上课");
});

test("what one learner has bought is not kept for the next", async () => {
  const first = await show();
  await expect.poll(() => cards(first)).toContain("立即上课");
  phone.respond(route, { status: 500 });
  await account.logout();
  await signIn("13900139001");
  const second = await show();
  // The first page has to drop cards it already showed; the second must find none kept.
  for (const screen of [first, second]) {
    await expect.poll(() => screen.textContent).toContain("网络不可用");
  }
});

test("a learner whose record comes after the courses sees them all the same", async () => {
  const { user } = account;
  // Signed in without a record, she has neither balance nor payment to go by, so the cards that
  // came are held but not shown.
  account.user = null;
  const screen = await show();
  await expect.poll(() => screen.textContent).toContain("暂无数据");
  account.user = user;
  NotificationCenter.instance.postNotificationWithName("accountInfoChange", { data: user! });
  await expect.poll(() => cards(screen).length).toBeGreaterThan(2);
});

test("who is not signed in sees that there is a message", async () => {
  const setBadge = vi.fn<Home["setBadge"]>();
  // setBadge is enough: the page also reads selectedIndex, and undefined just means that another
  // tab is in front.
  const home = { setBadge } as unknown as Home;
  homeKey.bind(home);
  onTestFinished(() => homeKey.release(home));
  await account.logout();
  await show();
  await expect.poll(() => setBadge.mock.lastCall).toEqual([{ tabIndex: 3, badgeCount: 1 }]);
  await signIn();
  await expect.poll(() => setBadge.mock.lastCall).toEqual([{ tabIndex: 3, badgeCount: 0 }]);
});
