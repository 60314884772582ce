import { beforeEach, expect, test, vi } from "vitest";
import { deviceChannel } from "@/channels/device";
import { NotchUtils } from "@/course/util/notch_utils";
import { platform } from "@/toolkit/platform";
import { Screen, setScreenSize } from "@/toolkit/screen";
import { ViewContext } from "@/toolkit/view_context";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const notch = NotchUtils.instance;
const contextWith = (top: number) => new ViewContext({}, new Screen({ padding: { top } }));
const context = contextWith(24);
let phone: Phone;

async function answerNotch(reply: unknown): Promise<void> {
  phone.answer(deviceChannel.name, "isShittyNotch", reply as object);
  await notch.initNotchDevice();
}

beforeEach(async () => {
  vi.restoreAllMocks();
  phone = await startPhone({ frame: false });
  setScreenSize({ width: 360, height: 640 });
});

test("a notch gets its room, and gives back as much as it got", async () => {
  await answerNotch({ result: true });
  expect(notch.getDuetVideoHeight(context)).toBe(344);
  expect(notch.wrapMarginIfNotch(80, context)).toBe(56);
  expect(notch.unWrapMarginIfNotch(56, context)).toBe(80);
  expect(notch.wrapMarginIfNotch(80, contextWith(0))).toBe(56);
});

test("without a notch, and on iOS, nothing moves", async () => {
  await answerNotch({ result: true });
  const isAndroid = vi.spyOn(platform, "isAndroid", "get").mockReturnValue(false);
  expect(notch.wrapMarginIfNotch(80, context)).toBe(80);
  isAndroid.mockRestore();
  await answerNotch({ result: "yes" });
  expect(notch.unWrapMarginIfNotch(80, context)).toBe(80);
  expect(notch.getDuetVideoHeight(context)).toBe(320);
});

test("a phone that cannot tell keeps what it said before", async () => {
  await answerNotch({ result: true });
  await answerNotch(() => {
    throw { code: "unknown" };
  });
  expect(notch.hasNotch).toBe(true);
});
