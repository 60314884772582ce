import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { imagePickerChannel } from "@/channels/image_picker";
import { currentCall } from "@/chat/manager/current_call";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { standInCall } from "@/chat/testing_call";
import { awaitAnswer, isAnswerAwaited } from "@/chat/util/awaited_answers";
import { nobody, setLearner } from "@/common/util/learner";
import { openPage } from "@/common/util/push_page_route";
import { FriendManager } from "@/im/manager/friend_manager";
import { buttonOf, showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { Completer } from "@/toolkit/completer";
import { files } from "@/toolkit/files";
import type { Navigator } from "@/toolkit/navigator";
import { hurryPauses } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const block = vi.spyOn(FriendManager.instance, "blockFriend").mockResolvedValue(true);
const props = { uid: "10016", roomId: "5", enterFrom: "video_chat" };

let phone: Phone;
let screen: HTMLElement;
let navigator: Navigator;

beforeEach(async () => {
  block.mockClear();
  setLearner(nobody);
  phone = await startPhone({ frame: false });
  await phone.reset();
  ({ screen, navigator } = await showHome());
});

const field = () => screen.querySelector<HTMLTextAreaElement>("textarea");

test("a report that has failed is still there, and is sent once by an impatient learner", async () => {
  const reports: unknown[] = [];
  const ids = new Set<string | undefined>();
  const replies = [{ status: 500, body: {} }, { body: { code: 0, data: {} } }];
  phone.respond("POST /qz_user/v1/report", ({ body, headers }) => {
    reports.push(body);
    ids.add(headers["x-request-id"]);
    return replies[reports.length - 1]!;
  });
  void openPage(pages.ReportPage(props));
  const reason = () => screen.querySelectorAll<HTMLElement>("[role=radio]")[1];
  await expect.poll(() => reason()?.textContent).toBe("辱骂谩骂");
  reason()?.click();
  const submit = () => buttonOf(screen, "提交").click();
  submit();
  await expect.poll(() => screen.textContent).toContain("网络错误，请重试");
  expect(block).not.toHaveBeenCalled();
  submit();
  submit();
  await expect.poll(() => navigator.routes.length).toBe(1);
  expect(reports).toHaveLength(2);
  // The service may have taken the first one, too.
  expect(ids.size).toBe(1);
  expect(ids).not.toContain(undefined);
  expect(reports[1]).toMatchObject({ reason: ["辱骂谩骂"], room_id: "5", report_type: 1 });
  expect(block.mock.calls).toEqual([["10016"]]);
});

test("who is reported is met, and made a friend, only if the learner says so", async () => {
  const call = standInCall(VideoChatState.freeChat, { facts: { askedFriend: props.uid } });
  currentCall.value = call;
  onTestFinished(() => void (currentCall.value = undefined));
  awaitAnswer(props.uid);
  void openPage(pages.ReportPage(props));
  await expect.poll(field).not.toBeNull();
  buttonOf(screen, "提交").click();
  await expect.poll(() => navigator.routes.length).toBe(1);
  expect([call.askedFriend, isAnswerAwaited(props.uid)]).toEqual([undefined, false]);
});

test("who is reported for abuse is blocked also when that fails at first", async () => {
  block.mockResolvedValueOnce(false);
  void openPage(pages.ReportPage(props));
  await expect.poll(field).not.toBeNull();
  buttonOf(screen, "提交").click();
  await expect.poll(() => block.mock.calls).toEqual([["10016"], ["10016"]]);
});

test("a service that refuses to block somebody is not asked without end", async () => {
  block.mockResolvedValue(false);
  const { setTimeout: ring } = window;
  hurryPauses([30_000]);
  onTestFinished(() => void block.mockResolvedValue(true));
  void openPage(pages.ReportPage(props), { mayRepeat: true });
  await expect.poll(field).not.toBeNull();
  buttonOf(screen, "提交").click();
  await expect.poll(() => block.mock.calls.length).toBe(10);
  await new Promise((resolve) => ring(resolve, 1000));
  expect(block).toHaveBeenCalledTimes(10);
});

test("what was written outlives the page until it is sent, for its own learner", async () => {
  const open = async (uid = props.uid) => {
    void openPage(pages.ReportPage({ ...props, uid }), { mayRepeat: true });
    await expect.poll(field).not.toBeNull();
  };
  const close = async () => {
    navigator.pop();
    await expect.poll(field).toBeNull();
  };
  await open();
  await userEvent.fill(field()!, "她骗我的钱");
  await close();
  await open("10017");
  expect(field()?.value).toBe("");
  await close();
  await open();
  await expect.poll(() => field()?.value).toBe("她骗我的钱");
  buttonOf(screen, "提交").click();
  await expect.poll(field).toBeNull();
  await open();
  await wait(100);
  expect(field()?.value).toBe("");
});

test("nobody is reported or blocked by the next learner", async () => {
  const held = new Completer();
  phone.respond("POST /qz_user/v1/upload_image", async () => {
    await held.promise;
    return { body: { code: 0, data: { url: "https://www.mirelo.example/upload/1" } } };
  });
  const pixels = new OffscreenCanvas(10, 10);
  pixels.getContext("2d");
  const picture = await (await pixels.convertToBlob()).arrayBuffer();
  await files.writeBytes("/picked/1.png", new Uint8Array(picture));
  phone.answer(imagePickerChannel.name, "pickImage", ["/picked/1.png"]);
  void openPage(pages.ReportPage(props), { mayRepeat: true });
  await expect.poll(field).not.toBeNull();
  buttonOf(screen, "添加图片").click();
  await expect.poll(() => screen.querySelectorAll("canvas")).toHaveLength(1);
  buttonOf(screen, "提交").click();
  await expect
    .poll(() => phone.requests.map(({ path }) => path))
    .toContain("/qz_user/v1/upload_image");
  setLearner("bella");
  held.complete();
  await expect.poll(() => screen.textContent).not.toContain("提交中");
  expect(phone.requests.map(({ path }) => path)).not.toContain("/qz_user/v1/report");
  expect(block).not.toHaveBeenCalled();
});
