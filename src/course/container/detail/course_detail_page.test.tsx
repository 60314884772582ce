import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { signIn } from "@/common/testing_learner";
import { pageRouteObserver } from "@/common/util/global_route_aware";
import { learnerStore } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { openPage } from "@/common/util/push_page_route";
import { ClassProgressManager } from "@/course/manager/class_progress_manager";
import { VideoUploadManager } from "@/course/manager/video_upload_manager";
import { gotoCourseDetailPage } from "@/course/util/tools";
import { buttonOf, openedPages, showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { saveUnverifiedOrder } from "@/pay/util/pay_cache_util";
import { Completer } from "@/toolkit/completer";
import { PageRoute } from "@/toolkit/route";
import type { TestApp } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../../demo/phone/phone";
import { courseDetailOf } from "../../../../demo/service/lessons";

const account = UserAccountManager.instance;
let phone: Phone;
let screen: HTMLElement;
let navigator: TestApp["navigator"];

const text = () => screen.textContent;
const shown = () => expect.poll(text);

async function tap(name: string): Promise<void> {
  await expect.poll(() => buttonOf(screen, name)).toBeTruthy();
  buttonOf(screen, name).click();
}

async function open(courseId: string): Promise<void> {
  void openPage(pages.CourseDetailPage({ courseId, enterFrom: "home" }), { mayRepeat: true });
  await shown().toContain("课程内容");
}

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  await account.logout();
  await signIn();
  ({ screen, navigator } = await showHome([pageRouteObserver]));
});

test("a course is bought from the balance, and can be attended at once", async () => {
  const { balance = 0 } = account.user ?? {};
  await open("14");
  await tap("立即购买89元");
  await shown().toContain("已抵¥89.00");
  const payments = () => phone.requests.filter(({ path }) => path === "/qz_pay/v1/exchange");
  // The button takes no tap before the price could be read.
  const tapOn = () => {
    buttonOf(screen, "确认支付").click();
    return payments().length;
  };
  await expect.poll(tapOn).toBe(1);
  await shown().toContain("支付完成！");
  await shown().toContain("立即上课");
  expect(payments()).toHaveLength(1);
  await expect.poll(() => account.user?.balance).toBe(balance - 8900);
  await shown().not.toContain("支付完成！");
});

test("a course that was paid for while the network was lost is hers once that is back", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"], shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  await open("14");
  await tap("立即购买89元");
  await shown().toContain("确认支付");
  const lost = { status: 504 };
  let mend: (() => void)[] = [];
  phone.respond("POST /qz_pay/v1/exchange", async (_, real) => {
    const routes = ["GET /qz_course/v1/course/14", "GET /qz_user/v1/bought_course"];
    mend = routes.map((route) => phone.respond(route, lost));
    await real();
    return lost;
  });
  const pay = () => {
    buttonOf(screen, "确认支付").click();
    return mend;
  };
  await expect.poll(pay).toHaveLength(2);
  const secondLater = async () => {
    await vi.advanceTimersByTimeAsync(1000);
    return text();
  };
  await expect.poll(secondLater).toContain("网络请求错误");
  await tap("关闭");
  expect(text()).toContain("立即购买");
  for (const each of mend) each();
  await expect.poll(secondLater).toContain("立即上课");
});

test("a top-up left open for the same course is settled first", async () => {
  saveUnverifiedOrder(await learnerStore(), { orderId: "9", courseId: "13" });
  phone.respond("GET /qz_pay/v1/order", { body: { code: 0, data: { order: { status: 0 } } } });
  await open("13");
  await tap("立即购买128元");
  await shown().toContain("支付中，请耐心等待");
  expect(text()).not.toContain("确认支付");
});

test("without a network the course shows as it was seen last", async () => {
  await open("12");
  await shown().toContain("咖啡馆里的英语");
  await tap("返回");
  phone.respond("GET /qz_course/v1/course/12", { status: 500 });
  await open("12");
  await shown().toContain("咖啡馆里的英语");
  await tap("6节课+2节福利课");
  await expect.poll(text).toContain("你好，一杯拿铁");
});

test("a course that was never seen says that there is no network, and comes with it", async () => {
  // Her predecessor has seen it.
  await signIn("13900139000");
  phone.network("none");
  const page = pages.CourseDetailPage({ courseId: "13", enterFrom: "home" });
  void openPage(page, { mayRepeat: true });
  await shown().toContain("网络不可用");
  expect(text()).not.toContain("立即购买");
  phone.network("wifi");
  await shown().toContain("课程内容");
});

test("a course without a price cannot be bought", async () => {
  const detail = courseDetailOf("14", undefined);
  const course = { ...detail?.course, price: undefined };
  phone.respond("GET /qz_course/v1/course/14", { body: { code: 0, data: { ...detail, course } } });
  await open("14");
  await shown().toContain("立即购买");
  expect(buttonOf(screen, "立即购买").ariaDisabled).toBe("true");
});

// A second try would find the lessons kept from the first.
test("the lessons show where the learner is, however late they come", { retry: 0 }, async () => {
  await ClassProgressManager.instance.recordCourseProgress("11", "1106");
  phone.respond("GET /qz_course/v1/course/11", async () => {
    await wait(800);
    return { body: { code: 0, data: courseDetailOf("11", undefined) } };
  });
  await open("11");
  await shown().toContain("学习中 • 待挑战");
  const cardWidth = 159;
  const offset = () => screen.querySelector(".lesson-strip")?.scrollLeft;
  await expect.poll(offset).toBe(4 * cardWidth);
});

test("a purchase counts for its own course, and its lessons open at once", async () => {
  const buy = (id: string) =>
    NotificationCenter.instance.postNotificationWithName("buyOrRedeemCourse", { data: [id] });
  await open("13");
  buy("14");
  await tap("14节课+2节福利课");
  await tap("预约会议");
  await shown().toContain("确认支付");
  buy("13");
  await tap("关闭");
  await shown().not.toContain("确认支付");
  await tap("预约会议");
  await shown().toContain("1/1");
  expect(text()).not.toContain("确认支付");
});

test("a course that has just been bought opens its first lesson without another question", async () => {
  await open("14");
  const data = ["14"];
  NotificationCenter.instance.postNotificationWithName("buyOrRedeemCourse", { data });
  phone.respond("GET /qz_course/v1/class", () => new Promise<never>(() => {}));
  await tap("立即上课");
  await expect.poll(() => openedPages().at(-1)).toMatchObject({ name: "ClassDetailPage" });
});

test("a course ends its stay before the one that takes its place", async () => {
  const stays = () =>
    phone.calls
      .map(({ args }) => args as { event?: string; extJsonStr: string } | null)
      .filter((args) => args?.event?.endsWith("_course_detail"))
      .map((args) => `${args?.event} ${/"course_id":"(\d+)"/.exec(args?.extJsonStr ?? "")?.[1]}`);
  void gotoCourseDetailPage("12", { enterFrom: "home" });
  await expect.poll(stays).toEqual(["enter_course_detail 12"]);
  void openPage(pages.CourseDetailPage({ courseId: "13", enterFrom: "home" }), {
    replace: true,
    mayRepeat: true,
  });
  const both = ["enter_course_detail 12", "leave_course_detail 12", "enter_course_detail 13"];
  await expect.poll(stays).toEqual(both);
  await tap("返回");
  await expect.poll(stays).toEqual([...both, "leave_course_detail 13"]);
});

test("the list of all lessons begins with the one that the learner is at", async () => {
  await ClassProgressManager.instance.recordCourseProgress("13", "1306");
  const page = pages.AllLessonsContentPage({ courseID: "13", enterFrom: "mine_tab" });
  void openPage(page, { mayRepeat: true });
  await shown().toContain("全部课程");
  const place = () => {
    const row = buttonOf(screen, "表达不同意见");
    const list = row.closest(".scroll-view");
    return row.getBoundingClientRect().top - (list?.getBoundingClientRect().top ?? 0);
  };
  await expect.poll(place).toBeCloseTo(0, 0);
});

test.each([
  ["a course", () => pages.CourseDetailPage({ courseId: "13", enterFrom: "home" })],
  ["its lessons", () => pages.AllLessonsContentPage({ courseID: "13", enterFrom: "mine_tab" })],
])("a slow first reply does not undo what a later one has brought of %s", async (_, makePage) => {
  const slow = new Completer<void>();
  const detail = courseDetailOf("13", undefined);
  const named = (name: string) => ({
    body: { code: 0, data: { ...detail, course: { ...detail?.course, name } } },
  });
  let isFirst = true;
  phone.respond("GET /qz_course/v1/course/13", async () => {
    if (!isFirst) return named("new name");
    isFirst = false;
    await slow.promise;
    return named("old name");
  });
  void openPage(makePage(), { mayRepeat: true });
  await expect.poll(() => isFirst).toBe(false);
  void navigator.push(new PageRoute({ builder: () => "a lesson" }));
  navigator.pop();
  await shown().toContain("new name");
  slow.complete();
  await wait(100);
  expect(text()).toContain("new name");
});

test.each([
  ["a course", () => pages.CourseDetailPage({ courseId: "13", enterFrom: "home" })],
  ["its lessons", () => pages.AllLessonsContentPage({ courseID: "13", enterFrom: "mine_tab" })],
])("%s shows a dubbing as passed though its result comes late", async (_, makePage) => {
  void openPage(makePage(), { mayRepeat: true });
  await shown().toContain("已挑战成功 0节课");
  const uploads = VideoUploadManager.instance;
  const lesson = "1301";
  await uploads.postResult(uploads.open(lesson), {
    lesson_id: lesson,
    use_subtitle: 0,
    status: 0,
    score: 95,
    vids: [],
  });
  await expect.poll(text).toContain("已挑战成功 1节课");
});

test("lessons that cannot be had anew say so, but not over another page", async () => {
  const page = pages.AllLessonsContentPage({ courseID: "13", enterFrom: "mine_tab" });
  void openPage(page, { mayRepeat: true });
  await shown().toContain("全部课程");
  const late = new Completer<void>();
  phone.respond("GET /qz_course/v1/course/13", async () => {
    await late.promise;
    return { status: 502 };
  });
  const openLesson = () => void navigator.push(new PageRoute({ builder: () => "a lesson" }));
  openLesson();
  navigator.pop();
  openLesson();
  late.complete();
  await wait(300);
  expect(text()).not.toContain("出现错误，请重试");
  navigator.pop();
  await shown().toContain("出现错误，请重试");
});

test("a course whose purchase was taken back is no longer hers, though it was kept as bought", async () => {
  await open("12");
  await shown().toContain("立即上课");
  await tap("返回");
  const answered = new Completer<void>();
  phone.respond("GET /qz_course/v1/course/12", async () => {
    await answered.promise;
    return { body: { code: 0, data: courseDetailOf("12", undefined) } };
  });
  await open("12");
  await shown().toContain("立即上课");
  answered.complete();
  await expect.poll(text).toContain("立即购买");
});
