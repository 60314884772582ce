/*
 * Redeems codes against a simulated phone and checks where the learner ends up. Besides right and
 * wrong codes, the tests cover what happens in between: double taps, leaving early, signing out
 * and lost answers. Completers and held requests fix the order of events, and waits of 1100 ms
 * outlast the second that the page waits before it makes way.
 */
import { beforeEach, expect, test } from "vitest";
import { userEvent } from "vitest/browser";
import { accountChannel } from "@/channels/account";
import { QZToast } from "@/common/component/toast";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { signIn } from "@/common/testing_learner";
import { homeKey } from "@/common/util/home_key";
import { NotificationCenter } from "@/common/util/notification_center";
import { openPage } from "@/common/util/push_page_route";
import { buttonOf, openedPages, showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { Completer } from "@/toolkit/completer";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const code = "MIRE-LO26-WORK-AB13";
let phone: Phone;
let screen: HTMLElement;

/**
 * The cast hides that the field can be missing. After the page has closed this gives null, which
 * some tests wait for.
 */
const input = () => screen.querySelector<HTMLInputElement>(".text-field") as HTMLInputElement;

const theCourse = expect.objectContaining({ name: "CourseDetailPage", courseId: "13" });

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  ({ screen } = await showHome());
  await signIn();
});

test("a wrong code says so until it is changed, the right one gives its course", async () => {
  void openPage(pages.RedeemPage({ enterFrom: "test" }), { mayRepeat: true });
  await expect.poll(input).toBeTruthy();
  // The text is cut at 19 characters, which leaves just the wrong code in front of the blank.
  await userEvent.fill(input(), "MIRE-LO26-WORK-0000 and more");
  expect(input().value).toHaveLength(19);
  buttonOf(screen, "立即兑换").click();
  await expect.poll(() => screen.textContent).toContain("兑换码不存在");

  await userEvent.fill(input(), code);
  // Typing alone has to clear the message, before anything is sent again.
  expect(screen.textContent).not.toContain("兑换码不存在");
  buttonOf(screen, "立即兑换").click();
  await expect.poll(openedPages).toContainEqual(theCourse);

  // Neither the log nor the statistics.
  expect(JSON.stringify(phone.calls)).toContain("MIRE-****-****-AB13");
  // Leaving aside the calls named "send", the full code may not appear in what the app passes to
  // the phone.
  expect(JSON.stringify(phone.calls.filter(({ method }) => method !== "send"))).not.toContain(code);

  void openPage(pages.RedeemRecordPage({}));
  await expect.poll(() => screen.textContent).toContain("您已经成功兑换：职场第一句");
});

test("a code is sent once, and who looks at the records first goes on from there", async () => {
  // Two ids arrive as a list, so the page makes way for the list of courses and not for a single
  // one.
  const courses = { code: 0, msg: "success", data: { course_id: ["13", "14"] } };
  phone.respond("POST /qz_pay/v1/redeem", { body: courses });
  // Holds back the answer to the login check, so that the second tap falls between the first one
  // and its request.
  const hostAnswers = new Completer<boolean>();
  phone.answer(accountChannel.name, "isLogin", () => hostAnswers.promise);
  void openPage(pages.RedeemPage({ enterFrom: "test", redeemCode: code }), { mayRepeat: true });
  await expect.poll(input).toBeTruthy();
  buttonOf(screen, "立即兑换").click();
  buttonOf(screen, "立即兑换").click();
  hostAnswers.complete(true);
  await expect.poll(() => screen.textContent).toContain("兑换成功");
  // The button must stay without effect after a success too, while the page waits to make way.
  buttonOf(screen, "立即兑换").click();
  buttonOf(screen, "查看兑换记录").click();
  await expect.poll(() => screen.textContent).toContain("暂无兑换记录");
  // The timer fires during this wait, but the records lie on top, so they must stay.
  await wait(1100);
  expect(screen.textContent).toContain("暂无兑换记录");
  // With the records gone the page is current again, and the next run of its timer leads to the
  // courses.
  void homeKey.context?.navigator.maybePop();
  await expect.poll(() => screen.textContent).toContain("已购课程");
  // Three taps, but a single request.
  expect(phone.requests.filter(({ path }) => path === "/qz_pay/v1/redeem")).toHaveLength(1);
});

test("whoever leaves before the answer is not taken to the course", async () => {
  // Keeps the request unanswered until the learner has left the page.
  const answered = new Completer<void>();
  phone.respond("POST /qz_pay/v1/redeem", async () => {
    await answered.promise;
    return { body: { code: 0, msg: "success", data: { course_id: "13" } } };
  });
  const args = { enterFrom: "test", redeemCode: code };
  const closed = openPage(pages.RedeemPage(args), { mayRepeat: true });
  await expect.poll(input).toBeTruthy();
  buttonOf(screen, "立即兑换").click();
  await expect.poll(() => screen.textContent).toContain("兑换中");
  void homeKey.context?.navigator.maybePop();
  await closed;
  await expect.poll(input).toBeNull();
  answered.complete();
  // The success is still announced, as a toast that does not need the page.
  await expect.poll(() => screen.textContent).toContain("兑换成功");
  // Longer than the delay before the course would open, so an empty list of pages means that it
  // will not.
  await wait(1100);
  expect(openedPages()).toEqual([]);
});

test("whoever leaves before a refusal hears of it", async () => {
  // Holds the refusal back until the page is gone. It can then only be shown as a toast.
  const release = phone.hold("POST /qz_pay/v1/redeem");
  const args = { enterFrom: "test", redeemCode: "MIRE-LO26-WORK-0000" };
  void openPage(pages.RedeemPage(args), { mayRepeat: true });
  await expect.poll(input).toBeTruthy();
  buttonOf(screen, "立即兑换").click();
  await expect.poll(() => screen.textContent).toContain("兑换中");
  void homeKey.context?.navigator.maybePop();
  await expect.poll(input).toBeNull();
  release();
  await expect.poll(() => screen.textContent).toContain("兑换码不存在");
});

test("a code whose answer is lost gives its course all the same", async () => {
  await expect.poll(() => UserAccountManager.instance.user?.boughtCourses).toBeTruthy();
  // The service carries out the request, but its answer is replaced by an error. The code is used
  // up although the app hears of a failure.
  phone.respond("POST /qz_pay/v1/redeem", async (_, real) => {
    await real();
    return { status: 500 };
  });
  void openPage(pages.RedeemPage({ enterFrom: "test", redeemCode: code }), { mayRepeat: true });
  await expect.poll(input).toBeTruthy();
  buttonOf(screen, "立即兑换").click();
  await expect.poll(openedPages).toContainEqual(theCourse);
  await expect.poll(() => UserAccountManager.instance.user?.boughtCourses?.length).toBe(3);
});

test("a code that the service is still working on when its answer is lost gives its course", async () => {
  // The service finishes 1.5 seconds after the 504, so a single look right after the error would
  // not find the course yet.
  phone.respond("POST /qz_pay/v1/redeem", (_, real) => {
    setTimeout(() => void real(), 1500);
    return { status: 504 };
  });
  void openPage(pages.RedeemPage({ enterFrom: "test", redeemCode: code }), { mayRepeat: true });
  await expect.poll(input).toBeTruthy();
  buttonOf(screen, "立即兑换").click();
  await expect.poll(openedPages).toContainEqual(theCourse);
});

test("what a code has given is told to nobody else", async () => {
  const told: unknown[] = [];
  const center = NotificationCenter.instance;
  const observer = center.addObserverForName("buyOrRedeemCourse", ({ data }) => told.push(data));
  const release = phone.hold("POST /qz_pay/v1/redeem");
  void openPage(pages.RedeemPage({ enterFrom: "test", redeemCode: code }), { mayRepeat: true });
  await expect.poll(input).toBeTruthy();
  buttonOf(screen, "立即兑换").click();
  await expect.poll(() => phone.requests.map(({ path }) => path)).toContain("/qz_pay/v1/redeem");
  // The learner signs out while her code is on its way. Its result must reach neither the observer
  // nor the screen.
  await UserAccountManager.instance.logout();
  // A progress display of somebody else: the end of the old request may remove only its own.
  QZToast.showProgressHud("hers");
  release();
  await wait(300);
  expect([told, QZToast.isVisible]).toEqual([[], true]);
  expect(screen.textContent).not.toContain("兑换成功");
  // Otherwise the observer would go on listening during later tests.
  observer.cancel();
});

test("a course whose id comes as a number opens as well", async () => {
  // The expected page carries the text "13", so the number has to become text on the way.
  phone.respond("POST /qz_pay/v1/redeem", { body: { code: 0, data: { course_id: 13 } } });
  void openPage(pages.RedeemPage({ enterFrom: "test", redeemCode: code }), { mayRepeat: true });
  await expect.poll(input).toBeTruthy();
  buttonOf(screen, "立即兑换").click();
  await expect.poll(openedPages).toContainEqual(theCourse);
});
