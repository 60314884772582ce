/*
 * Checks the way of a share from the model to the target app or the clipboard, and what the
 * learner and the event log are told about it. Toasts are caught in a list instead of being shown,
 * and the phone's recorded calls reveal what was handed to the share and log channels.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { applogChannel } from "@/channels/applog";
import { deviceChannel } from "@/channels/device";
import { shareChannel } from "@/channels/share";
import { QZToast } from "@/common/component/toast";
import { ShareContentType, ShareManager } from "@/common/manager/share_manager";
import { copyItem, qqItem, ShareModel } from "@/common/model/share_model";
import { ShareResult } from "@/common/model/share_type";
import { platform } from "@/toolkit/platform";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
const toasts: string[] = [];
const calls: unknown[] = [];

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  // Both lists are shared by the tests, so they are emptied in place before each one.
  toasts.length = 0;
  calls.length = 0;
  vi.spyOn(QZToast, "showToast").mockImplementation((text) => void toasts.push(text));
});

test("what the service offers for sharing reaches the target app with its name", async () => {
  const word = { gid: "1", bookId: "2", word: "R&B" };
  const model = (await ShareManager.instance.getWordShareModel(word))!;
  // The word holds an `&` on purpose: unless it is escaped in the address, the parameter would end
  // after "R".
  expect(new URL(model.targetUrl!).searchParams.get("word")).toBe("R&B");
  const result = await ShareManager.instance.share({ shareItem: qqItem, shareModel: model });
  expect(result).toBe(ShareResult.success);
  const { args } = phone.calls.findLast((call) => call.method === "share")!;
  // The address already has a query, so the platform is joined to it with `&`.
  expect(args).toMatchObject({ shareType: 3, targetUrl: `${model.targetUrl}&platform=qq` });
});

test("a share that found no app says so, and is reported as what it was", async () => {
  phone.answer(shareChannel.name, "share", ShareResult.not_install);
  const shareModel = new ShareModel({ targetUrl: "https://x/?a=1" });
  const successCallback = () => void calls.push("shared");
  const course = { shareContentType: ShareContentType.classing, lessonID: "3" };
  await ShareManager.instance.doShare({ shareItem: qqItem, shareModel, successCallback, course });
  expect(toasts).toEqual(["您尚未安装QQ"]);
  // The success callback must stay silent when the target app is missing.
  expect(calls).toEqual([]);
  const { args } = phone.calls.findLast((call) => call.channel === applogChannel.name)!;
  const { event, extJsonStr } = args as { event: string; extJsonStr: string };
  expect(event).toBe("share_result");
  // The log has its own word for the result: `not_install` is reported as "uninstall".
  expect(JSON.parse(extJsonStr)).toMatchObject({
    lesson_id: "3",
    type: "lesson_study",
    platform: "qq",
    result: "uninstall",
  });
});

// Only the exact name "local_test" leads to the other host. A number in place of a name must not
// spoil the invitation.
test.each([
  ["local_test", "api.mirelo.example"],
  ["store", "www.mirelo.example"],
  [7, "www.mirelo.example"],
])("an invitation from the installation %s leads to %s", async (channel, host) => {
  phone.answer(deviceChannel.name, "getChannelName", channel);
  const model = (await ShareManager.instance.getVideoChatInviteShareModel())!;
  expect(new URL(model.targetUrl!).host).toBe(host);
  // The text to copy contains the link as well, so its host has to change along with that of
  // `targetUrl`.
  expect(model.copyLinkText).toContain(`https://${host}/s/`);
});

test("copying says so only when there was something to copy", async () => {
  const share = (shareModel: ShareModel) =>
    ShareManager.instance.share({ shareItem: copyItem, shareModel });
  // A model without `copyLinkText` fails before the clipboard is reached, and the learner sees the
  // item's own failure text.
  expect(await share(new ShareModel())).toBe(ShareResult.failed);
  expect(await share(new ShareModel({ copyLinkText: "看这里" }))).toBe(ShareResult.success);
  expect(toasts).toEqual(["复制失败", "复制成功"]);
  expect(await platform.readClipboard()).toBe("看这里");
});
