import { beforeEach, expect, test } from "vitest";
import { pickerImage } from "@/common/util/image_picker_util";
import { showActionSheet, showCustomizedDialog } from "@/common/util/upper_services";
import { platform } from "@/toolkit/platform";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const picker = "com.edu.qz.mirelo/image_picker_method";
const method = "pickImageUsingSystemPicker";
let phone: Phone;
let asked: string[];

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  asked = [];
  phone.answer("platform", "permissionStatus", "undetermined");
  phone.answer("platform", "requestPermission", ({ permission }: { permission: string }) => {
    asked.push(permission);
    return "granted";
  });
  phone.answer(picker, method, "/temporary/photo.jpg");
});

/** What the page gets once the learner has tapped a row of the sheet. */
function pick(row: "拍照" | "从相册选取"): Promise<string | null> {
  showActionSheet.fill(async (items) => items.find(({ text }) => text === row)?.onTap());
  return new Promise(pickerImage);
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
  phone.answer(picker, method, () => {
    throw { code: "broken" };
  });
  expect(await pick("从相册选取")).toBeNull();

  phone.answer("platform", "requestPermission", "denied");
  showCustomizedDialog.fill(async () => "知道了");
  expect(await pick("拍照")).toBeNull();
  const lines = phone.calls.filter(({ channel }) => channel === "alog");
  expect(lines.slice(-2).map(({ args }) => args)).toMatchObject([
    { message: "permission refused" },
    { message: "request permission error" },
  ]);
});
