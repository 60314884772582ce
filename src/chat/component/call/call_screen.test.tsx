/*
 * Runs the call page against a simulated phone. Answers of the host are set with `phone.answer`,
 * its events are sent with `tell`, and what the page asks of its scheduler is collected in
 * `actions`. Before each test the phone gets its answers and home is shown; a test then pushes the
 * page with `show`, which also sets `call`. Checks poll where an animation or a promise lies
 * between cause and effect.
 */
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { rtcChannel, type RtcEvent, rtcEvents } from "@/channels/rtc";
import { CallScreen } from "@/chat/component/call/call_screen";
import type { CallEngine, CallFacts } from "@/chat/manager/call_engine";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { standInCall } from "@/chat/testing_call";
import { homeKey } from "@/common/util/home_key";
import { buttonOf, showHome } from "@/main/testing_home";
import { Completer } from "@/toolkit/completer";
import type { Permission } from "@/toolkit/platform_channel";
import { PageRoute } from "@/toolkit/route";
import { nextFrame } from "@/toolkit/testing";
import { tapAt } from "@/toolkit/testing_touch";
import { type Phone, startPhone } from "../../../../demo/phone/phone";

let phone: Phone;
let screen: HTMLElement;
/**
 * Names in the order they were asked for. Showing a second page does not empty it.
 */
let actions: string[];
let call: CallEngine;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  phone.answer(rtcChannel.name, "initRtcLocalView", true);
  offerPictures();
  grant("camera", "microphone");
  actions = [];
  ({ screen } = await showHome());
});

/** The learner has granted these and refuses all others. */
function grant(...granted: Permission[]): void {
  // Answers both the status and the request, so a refused permission stays refused however often
  // the page asks.
  const status = ({ permission }: { permission: Permission }) =>
    granted.includes(permission) ? "granted" : "denied";
  phone.answer("platform", "permissionStatus", status);
  phone.answer("platform", "requestPermission", status);
}

async function show(
  state: keyof typeof VideoChatState,
  options: { isMachine?: boolean; facts?: Partial<CallFacts> } = {},
): Promise<PageRoute> {
  // Looks `actions` up at each call, so a test may put a new array there.
  const onAction = (name: string) => void actions.push(name);
  call = standInCall(VideoChatState[state], { ...options, onAction });
  const route = new PageRoute({ builder: () => <CallScreen scheduler={call} /> });
  void homeKey.context?.navigator.push(route);
  await nextFrame();
  return route;
}

async function tell(event: RtcEvent): Promise<void> {
  phone.emit(rtcEvents, event);
  await nextFrame();
}

const text = () => screen.textContent;
/**
 * Counts what reached the host, whether or not a picture came of it.
 */
const cameraStarts = () => phone.calls.filter(({ method }) => method === "initRtcLocalView").length;

/** The host's pictures that can be seen, each by its name. */
const pictures = () => [...screen.querySelectorAll("[data-picture]")].map((each) => each.id);

function offerPictures(): void {
  for (const id of ["RtcLocalView", "RtcRemoteView"]) {
    const picture = Object.assign(document.createElement("div"), { id });
    picture.dataset.picture = id;
    // The pictures are made outside the page, so `pictures` finds them only once the page has put
    // them into `screen`.
    phone.surfaces.textures.set(id, picture);
  }
}

// Where `leaves` is false, the yes only asks the scheduler for `resetChatState` and the page
// stays; where it is true, the page closes without asking for that. With a machine, "success"
// leaves, while with a person it does not.
test.for([
  { state: "noMatch", question: "确定离开？", yes: "离开", leaves: true },
  { state: "chatting", question: "确定结束当前对话？", yes: "结束", leaves: false },
  { state: "success", question: "确定结束当前对话？", yes: "结束", leaves: false },
  { state: "chatting", isMachine: true, question: "确定结束", yes: "结束", leaves: false },
  { state: "success", isMachine: true, question: "确定结束", yes: "结束", leaves: true },
] as const)("in $state the way out asks first and leaves the page: $leaves", async (row) => {
  const { state, question, yes, leaves } = row;
  const { navigator } = homeKey.context!;
  // The close button and the navigator's way back must behave alike, so each gets a page of its
  // own.
  for (const goBack of [() => buttonOf(screen, "关闭").click(), () => void navigator.maybePop()]) {
    actions = [];
    const route = await show(state, { isMachine: "isMachine" in row });
    goBack();
    await expect.poll(text).toContain(question);
    buttonOf(screen, "留下").click();
    // Waits until the question has gone; otherwise the second `goBack` would meet the dialog and
    // not the page.
    await expect.poll(() => route.isCurrent).toBe(true);
    goBack();
    await expect.poll(text).toContain(question);
    buttonOf(screen, yes).click();
    await expect.poll(() => route.isCurrent).toBe(!leaves);
    expect(actions.includes("resetChatState")).toBe(!leaves);
    route.close();
    // The next round must not begin while this page is still on its way out.
    await expect.poll(() => route.navigator).toBeUndefined();
  }
});

test("the partner's picture comes and goes with the partner, not with others", async () => {
  await show("chatting");
  await expect.poll(pictures).toEqual(["RtcLocalView"]);
  await tell({ event: "userJoined", id: "7", textureId: 1 });
  expect(pictures()).toEqual(["RtcLocalView", "RtcRemoteView"]);
  // Somebody other than the partner leaves: both pictures stay, and the final check shows that no
  // `partnerLeave` came of it.
  await tell({ event: "userLeave", id: "8" });
  expect(pictures()).toHaveLength(2);
  await tell({ event: "userLeave", id: "7" });
  expect(pictures()).toEqual(["RtcLocalView"]);
  expect(actions).toEqual(["partnerLeave"]);
});

test("a bad network is mentioned at every fourth sign, an interruption once in ten seconds", async () => {
  await show("chatting");
  await tell({ event: "userJoined", id: "7", textureId: 1 });
  for (let sign = 0; sign < 3; sign++) await tell({ event: "networkLowQuality", id: "7" });
  expect(text()).not.toContain("网络不佳");
  await tell({ event: "networkLowQuality", id: "7" });
  await expect.poll(text).toContain("对方网络不佳");
  // Counted by what is sent to the host, because the message on the page would look the same after
  // one interruption or two.
  const interruptions = () =>
    phone.calls.filter(({ args }) => JSON.stringify(args).includes("connection interrupted"));
  await tell({ event: "onConnectionInterrupted" });
  await tell({ event: "onConnectionInterrupted" });
  await expect.poll(text).toContain("网络出了点问题，请切换网络试试");
  expect(interruptions()).toHaveLength(1);
});

test("who has refused the camera is not asked again, but can still open it", async () => {
  // Called without names, it refuses everything, including what `beforeEach` had granted.
  grant();
  const first = await show("init");
  await expect.poll(() => buttonOf(screen, "打开相机")).toBeTruthy();
  const asked = () => phone.calls.filter(({ method }) => method === "requestPermission").length;
  await expect.poll(asked).toBe(1);
  first.close();
  await expect.poll(() => first.navigator).toBeUndefined();
  await show("init");
  await expect.poll(() => buttonOf(screen, "打开相机")).toBeTruthy();
  grant("camera");
  const tile = () => buttonOf(screen, "打开相机").getBoundingClientRect();
  // Once the page has come to rest.
  await expect.poll(() => tile().left).toBe(16);
  await tapAt([tile().left + 50, tile().top + 50]);
  await expect.poll(pictures).toEqual(["RtcLocalView"]);
  // The one request is from the first visit: neither the second page nor the tap asked again. The
  // one start is from the tap, as the refusals started no camera.
  expect([asked(), cameraStarts()]).toEqual([1, 1]);
});

test("a camera that starts after the page has gone is put away again", async () => {
  const start = new Completer();
  // Holds the camera's start open, so that the page can be closed while it is still under way.
  phone.answer(rtcChannel.name, "initRtcLocalView", async () => {
    await start.promise;
    return true;
  });
  const route = await show("init");
  await expect.poll(cameraStarts).toBe(1);
  route.close();
  await expect.poll(() => route.navigator).toBeUndefined();
  // Only now does the host report success. No page is left to show the picture, so the camera has
  // to be disposed of.
  start.complete();
  await expect.poll(() => phone.calls.some(({ method }) => method === "dispose")).toBe(true);
});

test("only friends choose what the camera shows of them, and only during their call", async () => {
  await show("chatting");
  buttonOf(screen, "滤镜").click();
  await expect.poll(text).toContain("和好友聊天才能选择滤镜");
  buttonOf(screen, "面具").click();
  await expect.poll(text).toContain("和好友聊天才能选择个性面具");
  const { navigator } = homeKey.context!;
  // Both taps brought only a hint; no panel was opened over the page.
  expect(navigator.top?.kind).toBe("page");
  await show("chatting", { facts: { isFriend: true } });
  buttonOf(screen, "滤镜").click();
  await expect.poll(() => navigator.top?.kind).toBe("popup");
  await call.dialogManager.popDialog();
  await expect.poll(() => navigator.top?.kind).toBe("page");
});

test("the bar makes room for the dialogue, and a tap brings back what is of use", async () => {
  await show("chatting");
  const bar = call.keys.titleBarKey.state!;
  // The bar slides out over the top edge while its buttons stay in the document, so position tells
  // what can be seen. A button that is not there at all makes `buttonOf` throw.
  const isSeen = (name: string) => buttonOf(screen, name).getBoundingClientRect().bottom > 0;
  bar.setVisible(false, { onlyCloseAndMoreVisible: true });
  await expect.poll(() => isSeen("举报")).toBe(false);
  bar.onTap();
  await expect.poll(() => isSeen("举报")).toBe(true);
  // After `onlyCloseAndMoreVisible` a tap brings back the report button but not the filters, which
  // are not even in the document. The error names the button that was looked for.
  expect(() => buttonOf(screen, "滤镜")).toThrow("滤镜");
  bar.setVisible(true);
  await expect.poll(() => isSeen("滤镜")).toBe(true);
});

test("a long line leaves room for the time that the learner has", async () => {
  await show("chatting");
  // Sixteen characters 99 times make 1584, far more than the page has room for.
  call.keys.subtitleMaskKey.state!.setText("Say that again? ".repeat(99), "再说一遍", true);
  call.keys.audioRecordKey.state!.showRecordCountdownEffect({ second: 7 });
  await nextFrame();
  const textOf = (words: string) =>
    [...screen.querySelectorAll(".text")].find((each) => each.textContent.startsWith(words))!;
  // Measures the scroll view and not the text, which may reach beyond the part that shows.
  const line = textOf("Say that").closest(".scroll-view")!.getBoundingClientRect();
  // Twice the radius of 31 that `AudioRecordWidget` gives its ring.
  const ringHeight = 62;
  // The ring stands above its number, so the line must end above both: with the number's top at
  // 600, it has to end before 538.
  expect(line.bottom).toBeLessThan(textOf("7s").getBoundingClientRect().top - ringHeight);
});

test("who cannot be reached can be called again or left for somebody else", async () => {
  await show("notConnected", { facts: { partnerIsChatting: false } });
  expect(text()).toContain("暂时无法接通，请稍后再试");
  buttonOf(screen, "先找其他人聊").click();
  expect(actions).toEqual(["startLookingForChatPartner"]);
  await show("lookingFor");
  buttonOf(screen, "取消").click();
  // The first page's entry is still in the list, so only the last one is compared.
  expect(actions.at(-1)).toBe("cancelMatching");
});

test("calling ends by a tap or when nobody answers", async () => {
  // The fake clock also moves on with real time, so ordinary waits still end while the test can
  // jump ahead.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"], shouldAdvanceTime: true });
  // Registered at once, so real timers return even when a check fails.
  onTestFinished(() => void vi.useRealTimers());
  await show("connecting");
  expect(text()).toContain("正在连接中...");
  buttonOf(screen, "取消连接").click();
  expect(actions).toEqual(["stopCalling"]);
  // Three minutes pass in one step. The tap has only reported `stopCalling` and the page is still
  // there, so its own limit runs out and reports it a second time.
  vi.advanceTimersByTime(180_000);
  await expect.poll(text).toContain("对方暂时不在");
  expect(actions).toEqual(["stopCalling", "stopCalling"]);
});
