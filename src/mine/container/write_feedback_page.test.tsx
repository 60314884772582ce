/*
 * Drives the feedback page in a browser against the demo phone, which answers its requests and
 * records them. Before each test the phone is reset, the home page shown and the feedback page
 * opened on top. The tests type, attach pictures and tap 提交, then compare the recorded requests
 * with what the screen shows. Where timing or failure matters, they replace, delay or hold the
 * service's answers. Effects that arrive later are polled for.
 */
import { beforeEach, expect, test } from "vitest";
import { userEvent } from "vitest/browser";
import { imagePickerChannel } from "@/channels/image_picker";
import { homeKey } from "@/common/util/home_key";
import { nobody, setLearner } from "@/common/util/learner";
import { openPage } from "@/common/util/push_page_route";
import { buttonOf, showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { Completer } from "@/toolkit/completer";
import { files } from "@/toolkit/files";
import { Preferences } from "@/toolkit/preferences";
import { drag } from "@/toolkit/testing_touch";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const uploadPath = "/feedback/image/v1/upload/";
const messagePath = "/feedback/1/post_message/";

let phone: Phone;
let screen: HTMLElement;

beforeEach(async () => {
  // One test signs a learner in, so each starts by setting nobody again.
  setLearner(nobody);
  phone = await startPhone({ frame: false });
  await phone.reset();
  // The first requests of a new installation wait for the phone's id.
  await (await Preferences.instance()).setBool("first_time_install", false);
  ({ screen } = await showHome());
  await open();
});

async function open(): Promise<void> {
  void openPage(pages.WriteFeedbackPage({}), { mayRepeat: true });
  // The page's field takes the focus by itself, so a focused element with this label tells that
  // the page is ready.
  await expect.poll(() => document.activeElement?.ariaLabel).toBe("反馈内容");
}

/**
 * Null once the page has gone, in spite of the cast; the tests poll for that to see it close.
 */
const field = () => screen.querySelector("textarea") as HTMLTextAreaElement;
/**
 * Leaves out the uploads and whatever else the app asks for, so that counts are of messages alone.
 */
const messages = () => phone.requests.filter(({ path }) => path === messagePath);

/** Pictures of their own widths, from 1, with names that an address cannot hold as they are. */
async function attach(count: number): Promise<void> {
  const paths: string[] = [];
  for (let width = 1; width <= count; width++) {
    const pixels = new OffscreenCanvas(width, 10);
    // A canvas that never had a context may refuse to become a blob.
    pixels.getContext("2d");
    // The number after the # is the width, by which a test can pick out one picture's upload.
    const path = `/picked/50% #${width}.png`;
    await files.writeBytes(
      path,
      new Uint8Array(await (await pixels.convertToBlob()).arrayBuffer()),
    );
    paths.push(path);
  }
  // Stands in for the picker, which hands over these paths in this order.
  phone.answer(imagePickerChannel.name, "pickImage", paths);
  buttonOf(screen, "添加图片").click();
  await expect.poll(() => screen.querySelectorAll("canvas")).toHaveLength(count);
}

async function send(text: string): Promise<void> {
  await userEvent.fill(field(), text);
  buttonOf(screen, "提交").click();
}

/**
 * The width tells which picture it is; of the address just a part is compared.
 */
const uploaded = (width: number) => ({
  image_width: width,
  image_height: 10,
  image_uri: expect.stringContaining("/upload/"),
});

test("a message without pictures is sent once, and the conversation takes the page's place", async () => {
  // One character is below the minimum of two, so this gets a hint and must not show up among the
  // messages.
  await send("好");
  await expect.poll(() => screen.textContent).toContain("反馈内容不少于两个字");
  // The spaces around the text are cut off before it is sent.
  await send("  很好用  ");
  // A second tap while the first is being sent; the single message below shows that it was
  // ignored.
  buttonOf(screen, "提交").click();
  await expect.poll(() => screen.textContent).toContain("期待您的意见反馈");
  await expect.poll(() => screen.textContent).toContain("很好用");
  expect(messages().map(({ body }) => body)).toEqual([{ content: "很好用", contact: "" }]);
  await expect.poll(field).toBeNull();
});

test("one picture goes in fields of its own, and is seen in the conversation", async () => {
  await attach(1);
  await send("看图");
  await expect.poll(messages).toHaveLength(1);
  // The numbers arrive as texts, and a multi_image of "0" marks the form with a single picture.
  expect(messages()[0]?.body).toEqual({
    content: "看图",
    contact: "",
    image_width: "1",
    image_height: "10",
    image_uri: expect.stringContaining("/upload/"),
    multi_image: "0",
  });
  await expect.poll(field).toBeNull();
  const ratios = () =>
    [...screen.querySelectorAll("canvas")].map(({ offsetWidth, offsetHeight }) =>
      Math.round(offsetHeight / offsetWidth),
    );
  // The picture is 1 wide and 10 high, so a ratio of 10 shows that the conversation keeps its
  // proportions.
  await expect.poll(ratios).toContain(10);
});

test("three pictures go as a list in their order, however their uploads end", async () => {
  let answered = 0;
  phone.respond(`POST ${uploadPath}`, async () => {
    const width = ++answered;
    // The waits are 100, 50 and about 33 ms, so the last upload is answered first and the order of
    // the answers is not that of the pictures.
    await wait(100 / width);
    const url_list = [{ url: `https://www.mirelo.example/upload/${width}` }];
    return { body: { message: "success", data: { width, height: 10, url_list } } };
  });
  await attach(3);
  // Three is the limit, at which the button for adding goes away.
  expect(() => buttonOf(screen, "添加图片")).toThrow("no button");
  await send("看图");
  await expect.poll(messages).toHaveLength(1);
  const body = messages()[0]?.body as Record<string, string> | undefined;
  expect(body?.multi_image).toBe("1");
  // The list travels as one text inside the form and has to be parsed before it can be compared.
  expect(JSON.parse(body?.image_list ?? "")).toEqual([uploaded(1), uploaded(2), uploaded(3)]);
});

test("a failed upload sends nothing and keeps what was written, to be sent again", async () => {
  phone.respond(`POST ${uploadPath}`, ({ body }) => {
    const { image } = body as { image: { data: string } };
    // The first picture's upload succeeds, so this also shows that a message does not go out with
    // a part of its pictures.
    if (image.data.includes("#2")) return { status: 500 };
    return { body: { message: "success", data: { width: 1, height: 10 } } };
  });
  await attach(2);
  await send("看图");
  await expect.poll(() => screen.textContent).toContain("图片上传失败，请重试");
  expect(messages()).toEqual([]);
  expect(field().value).toBe("看图");

  buttonOf(screen, "删除第2图").click();
  await expect.poll(() => screen.querySelectorAll("canvas")).toHaveLength(1);
  buttonOf(screen, "提交").click();
  await expect.poll(messages).toHaveLength(1);
  // The answer for the remaining picture has no url_list, so its address is undefined and the
  // field is left out.
  expect(messages()[0]?.body).not.toHaveProperty("image_uri");
});

test("a message that is on its way holds the page, and is still there when it fails", async () => {
  // Keeps the answer back until the attempt to leave has been made, which must happen while the
  // message is on its way.
  const answered = new Completer<void>();
  phone.respond(`POST ${messagePath}`, async () => {
    await answered.promise;
    return { status: 500 };
  });
  await send("很好用");
  await expect.poll(messages).toHaveLength(1);
  await homeKey.context?.navigator.maybePop();
  answered.complete();
  await expect.poll(() => screen.textContent).toContain("请重试");
  expect(field().value).toBe("很好用");
});

test("a swipe from the left edge closes the page", async () => {
  // The drag waits until the page has finished coming in.
  await expect.poll(() => homeKey.context?.navigator.top?.animation.status).toBe("completed");
  await drag([5, 400], [300, 400]);
  await expect.poll(field).toBeNull();
});

test("what was written is still there after a start of the app, until it is sent", async () => {
  await userEvent.fill(field(), "很好用");
  await homeKey.context?.navigator.maybePop();
  await expect.poll(field).toBeNull();
  await open();
  // The reopened page has a new field, so this text can only come from the kept draft.
  await expect.poll(() => field().value).toBe("很好用");
  buttonOf(screen, "提交").click();
  await expect.poll(() => screen.textContent).toContain("期待您的意见反馈");
  await expect.poll(field).toBeNull();
  await open();
  expect(field().value).toBe("");
});

test("a message goes out only as hers who wrote it, also when its pictures take their time", async () => {
  const release = phone.hold(`POST ${uploadPath}`);
  await attach(1);
  await send("看图");
  // The learner may change only after the upload has begun; otherwise the earlier check would stop
  // the message and the later one stay untried.
  await expect.poll(() => phone.requests.map(({ path }) => path)).toContain(uploadPath);
  setLearner("bella");
  release();
  // The end of the progress sign marks the end of the submission; before that, an empty list would
  // prove nothing.
  await expect.poll(() => screen.textContent).not.toContain("提交中");
  expect(messages()).toEqual([]);
});

test("a tap beside the text puts the keyboard away, one into its box brings it back", async () => {
  await userEvent.click(screen.querySelector("textarea")?.closest(".scroll-view") as Element, {
    position: { x: 200, y: 600 },
  });
  expect(document.activeElement).not.toBe(field());
  // The text area is only as high as its single line, so a point 30 pixels below it lies in the
  // grey box but outside the field.
  const { left, bottom } = field().getBoundingClientRect();
  document
    .elementFromPoint(left + 20, bottom + 30)
    ?.dispatchEvent(new MouseEvent("click", { bubbles: true }));
  expect(document.activeElement).toBe(field());
});
