/*
 * Tests the page of notices against a simulated phone whose answers each test sets. The shared
 * open function starts the phone, prepares the newest and older pages, and opens the page with a
 * chosen unread count, on which it depends how much shows at first. The tests cover revealing and
 * loading earlier notices, filling a short screen, and opening a link with or without a known app
 * version.
 */
import { afterEach, expect, test, vi } from "vitest";
import { imChannel } from "@/channels/im";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { homeKey } from "@/common/util/home_key";
import { openPage } from "@/common/util/push_page_route";
import { openPageByUrl } from "@/common/util/upper_services";
import { accounts, chatWith, showMessages } from "@/im/testing_messages";
import { buttonOf } from "@/main/testing_home";
import { Conversation } from "@/packages/zr_im/model/im_conversation";
import { pages } from "@/pages";
import { Completer } from "@/toolkit/completer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
let screen: HTMLElement;

// The tests share one navigator, so the page of one must be gone before the next starts.
afterEach(() => homeKey.context?.navigator.popUntil((route) => route.isFirst));

async function open(
  unreadCount: number,
  newest: readonly object[],
  older: () => unknown = () => [],
): Promise<void> {
  phone = await startPhone({ frame: false });
  ({ screen } = await showMessages(phone, () => ({})));
  phone.answer(imChannel.name, "getInitMessages", JSON.stringify(newest));
  // The callback is awaited, so a test can hold the answer back with a promise of its own.
  phone.answer(imChannel.name, "getOlderMessages", async () => JSON.stringify(await older()));
  const conversation = new Conversation({
    conversationId: chatWith(accounts.notices),
    unreadCount,
  });
  void openPage(pages.IMSystemNotificationPage({ conversation }), { mayRepeat: true });
}

/**
 * Counts on across the tests, so no two notices share an id; the page uses it as a row key when
 * there is no uuid.
 */
let lastId = 0;
const notice = (text: string, ext: object = {}) => ({
  ...{ msgId: ++lastId, msgType: 20020, createdAt: 1, content: JSON.stringify({ text }), ext },
});
const notices = (text: string, count: number) => Array.from({ length: count }, () => notice(text));
const shown = () => [...screen.querySelectorAll(".route .list-row")].map((row) => row.textContent);

test("only the new notices show at first, the earlier ones as the learner asks for them", async () => {
  const answer = new Completer<object[]>();
  // Long texts make the ten rows tall enough that the page does not fill itself; otherwise earlier
  // notices would show before the button is clicked.
  const long = notices("new ".repeat(200), 10);
  const newest = [...long, notice("hidden", { no_im_display: "1" }), notice("old")];
  // The first request for older notices hangs until the test completes it; later ones find nothing
  // more.
  let asked = 0;
  await open(10, newest, () => (asked++ === 0 ? answer.promise : []));
  await expect.poll(() => shown().length).toBe(10);
  // This click sends no request: "old" came with the newest page and was held back by the unread
  // count of 10.
  buttonOf(screen, "查看更早的通知").click();
  await expect.poll(() => shown().at(-1)).toContain("old");
  buttonOf(screen, "查看更早的通知").click();
  // The button's text gives way while the request is pending.
  await expect.poll(() => screen.textContent).not.toContain("查看更早的通知");
  answer.complete([notice("older")]);
  await expect.poll(() => shown().at(-1)).toContain("older");
  // Ten new, one old and one older; the hidden notice is not among them.
  expect(shown()).toHaveLength(12);
});

test("a short list fills the screen by itself", async () => {
  const older = [notices("older", 4), notices("older", 20)];
  await open(1, [notice("new"), notice("old")], () => older.shift() ?? []);
  await expect.poll(() => shown().length).toBeGreaterThan(20);
  // Both pages were asked for without a click: 2 rows, then 6, then 26.
  expect(older).toEqual([]);
});

const link = { buttons: "Go", schema: "plorbkit1555://ProfilePage" };
/**
 * The text must match exactly, which leaves out a tappable row around the button, as its text
 * holds the notice too.
 */
const links = () =>
  [...screen.querySelectorAll<HTMLElement>("[role=button]")].filter(
    ({ textContent }) => textContent === "Go",
  );

test("a notice opens its page, or asks for a newer app where that is too old for it", async () => {
  // The first notice needs a version far above the phone's; the second names none and so opens on
  // any.
  await open(0, [notice("a", { ...link, update_version_code: "99999999" }), notice("b", link)]);
  const openLink = vi.fn<() => Promise<void>>();
  openPageByUrl.fill(openLink);
  await expect.poll(() => links().length).toBe(2);
  links()[0]?.click();
  await expect.poll(() => screen.textContent).toContain("版本过低");
  buttonOf(screen, "升级").click();
  await vi.waitUntil(() => phone.calls.some(({ method }) => method === "openAppMarket"));
  expect(openLink).not.toHaveBeenCalled();
  links()[1]?.click();
  await vi.waitUntil(() => openLink.mock.lastCall);
  expect(openLink).toHaveBeenCalledWith(link.schema, { enterFrom: "message_system" });
});

test("a notice does not wait for ever to hear how new the app is", async () => {
  // Only these two timers are faked, and they still move with real time, so that the polling below
  // goes on.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"], shouldAdvanceTime: true });
  // Has to be in place before the page opens, since the page asks for the version as it is
  // created.
  vi.spyOn(DevicePlugin.instance, "getUpdateVersionCode").mockReturnValue(new Promise(() => {}));
  await open(0, [notice("a", link)]);
  const openLink = vi.fn<() => Promise<void>>();
  openPageByUrl.fill(openLink);
  await vi.waitUntil(() => links().length === 1);
  links()[0]?.click();
  expect(openLink).not.toHaveBeenCalled();
  // As long as the page's own patience, after which it opens the link without knowing the version.
  await vi.advanceTimersByTimeAsync(5000);
  expect(openLink).toHaveBeenCalled();
  vi.useRealTimers();
  vi.restoreAllMocks();
});
