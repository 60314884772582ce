/*
 * Sends a small file from the demo phone's temporary directory through uploadImage and checks both
 * ends: the path and form field that arrive, and the address or text that comes back. Failures are
 * made by replacing the service's reply.
 */
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { uploadImage } from "@/common/util/image_uploader";
import { files } from "@/toolkit/files";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
let path: string;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  path = `${(await files.directories()).temporary}/photo.png`;
  await files.writeBytes(path, new Uint8Array([1, 2, 3]));
});

test.each([
  [true, "/qz_user/v1/avatar", "avatar"],
  [false, "/qz_user/v1/upload_image", "image"],
])("a picture arrives at the service (avatar: %s)", async (isAvatar, address, key) => {
  const { url, msg } = await uploadImage(path, { isAvatar });
  expect(msg).toBeUndefined();
  expect(url).toMatch(/^https:/);
  const request = phone.requests.at(-1);
  expect(request?.path).toBe(address);
  expect(request?.body).toMatchObject({ [key]: { fileName: key, data: path } });
});

test("a picture whose reply gets lost is sent again", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "performance"] });
  onTestFinished(() => void vi.useRealTimers());
  // The first try gets a promise that never settles. The list is empty for the second, which goes
  // to the phone's real answer; it is sent after 5 seconds, within the 6 that pass below.
  const replies = [new Promise<never>(() => {})];
  phone.respond("POST /qz_user/v1/upload_image", (_, real) => replies.shift() ?? real());
  const uploaded = uploadImage(path);
  await vi.advanceTimersByTimeAsync(6000);
  expect(await uploaded).toMatchObject({ url: expect.any(String) });
});

// An empty address counts as a missing one. Code 4001 keeps the service's own words here, whereas
// ask would replace the text of a code that begins with 4.
test.each([
  [{ status: 600 }, "网络异常"],
  [{ status: 500 }, "请求错误"],
  [{ body: "nonsense" }, "出现错误，请重试"],
  [{ body: { code: 0 } }, "出现错误，请重试"],
  [{ body: { code: 0, data: { url: "" } } }, "出现错误，请重试"],
  [{ body: { code: 1 } }, "返回数据异常"],
  [{ body: { code: 1, msg: "success" } }, "返回数据异常"],
  [{ body: { code: 4001, msg: "图片太大" } }, "图片太大"],
])("a failed upload says why: %j", async (reply, msg) => {
  phone.respond("POST /qz_user/v1/upload_image", reply);
  expect(await uploadImage(path)).toEqual({ msg });
});
