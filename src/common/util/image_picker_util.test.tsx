/*
 * Plays the way from the sheet to the photo on a demo phone, with the permission and picker
 * channels faked. Each test taps a row and looks at what the page gets, which permissions were
 * asked for and what was logged. The main page has to be shown first, since the sheet opens in its
 * context.
 */
import { beforeEach, expect, test } from "vitest";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { pickerImage } from "@/common/util/image_picker_util";
import { buttonOf, showHome } from "@/main/testing_home";
import { platform } from "@/toolkit/platform";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const picker = "com.edu.qz.mirelo/image_picker_method";
const method = "pickImageUsingSystemPicker";
let phone: Phone;
let asked: string[];
let screen: HTMLElement;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  asked = [];
  // Nothing is granted beforehand, so each permission the code needs ends up in the list of those
  // asked for.
  phone.answer("platform", "permissionStatus", "undetermined");
  phone.answer("platform", "requestPermission", ({ permission }: { permission: string }) => {
    asked.push(permission);
    return "granted";
  });
  phone.answer(picker, method, "/temporary/photo.jpg");
  // iOS has asked about notifications before.
  DevicePlugin.instance.pushDialogCompleter = undefined;
  ({ screen } = await showHome());
});

/** What the page gets once the learner has tapped a row of the sheet. */
async function pick(row: "拍照" | "从相册选取"): Promise<string | null> {
  // The promise's resolve function serves as onPicked, so the promise settles with what the page
  // would get.
  const picked = new Promise<string | null>(pickerImage);
  await expect.poll(() => screen.textContent).toContain(row);
  buttonOf(screen, row).click();
  return picked;
}

test("a photo comes scaled from the source that the learner chose", async () => {
  expect(await pick("从相册选取")).toBe("/temporary/photo.jpg");
  expect(asked).toEqual(["photos"]);
  expect(phone.calls.findLast((call) => call.method === method)?.args).toEqual({
    source: 1,
    maxWidth: 400,
    maxHeight: 400,
  });
});

// Brands are compared letter for letter: "Xiaomi" is in the list and adds photos, "xiaomi" is not.
// On iOS the brand makes no difference.
test.each([
  ["android", "Xiaomi", ["camera", "photos"]],
  ["android", "xiaomi", ["camera"]],
  ["ios", "Xiaomi", ["camera"]],
] as const)("the camera of an %s phone by %s needs %j", async (system, brand, permissions) => {
  phone.answer("device_info", "read", { brand });
  phone.platform = system;
  await platform.start(async () => false);
  phone.platform = "android";
  await pick("拍照");
  expect(asked).toEqual(permissions);
});

test("without a photo the page hears so once", async () => {
  phone.answer(picker, method, null);
  expect(await pick("从相册选取")).toBeNull();
  // An error of the picker must reach the page as null, like a picker closed without a choice.
  phone.answer(picker, method, () => {
    throw { code: "broken" };
  });
  expect(await pick("从相册选取")).toBeNull();

  phone.answer("platform", "requestPermission", "denied");
  const refused = pick("拍照");
  await expect.poll(() => screen.textContent).toContain("缺少权限");
  // The refusal is explained in a dialog, which has to be closed before the test waits for the
  // result.
  buttonOf(screen, "知道了").click();
  expect(await refused).toBeNull();
  // A refusal runs both callbacks, so two lines are logged, yet the result settles once.
  const lines = phone.calls.filter(({ channel }) => channel === "alog");
  expect(lines.slice(-2).map(({ args }) => args)).toMatchObject([
    { message: "permission refused" },
    { message: "request permission error" },
  ]);
});
