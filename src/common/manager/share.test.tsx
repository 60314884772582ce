import { beforeEach, expect, test } from "vitest";
import { deepLinkEvents } from "@/channels/deep_link";
import { ShareManager } from "@/common/manager/share_manager";
import {
  getShortUrlFromToken,
  gotoTargetPageWithToken,
  isShareToken,
  shortToLongUrl,
} from "@/common/manager/share_token";
import { copyItem, qqItem, ShareModel } from "@/common/model/share_model";
import { ShareResult } from "@/common/model/share_type";
import { DeepLinkPlugin } from "@/common/plugin/deep_link_plugin";
import { JSBMsg, WebPlugin, type WebViewJSBridge } from "@/common/plugin/web_plugin";
import {
  acceptVideoChatInvite,
  gotoCourseDetailPage,
  showToast,
} from "@/common/util/upper_services";
import { homeShown } from "@/main/home_key";
import { platform } from "@/toolkit/platform";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
const toasts: string[] = [];
const calls: unknown[] = [];

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  toasts.length = 0;
  calls.length = 0;
  showToast.fill((text) => void toasts.push(text));
  acceptVideoChatInvite.fill(async (args) => void calls.push(args));
  gotoCourseDetailPage.fill(async (courseId) => void calls.push(courseId));
});

test("what the service offers for sharing reaches the target app with its name", async () => {
  const model = await new Promise<ShareModel>((resolve, reject) => {
    const callbacks = { onSuccess: resolve, onError: reject };
    ShareManager.instance.getWordShareModel({ gid: "1", pkgId: "2", word: "R&B" }, callbacks);
  });
  expect(model.title).toBe("R&B");
  const result = await ShareManager.instance.share({ shareItem: qqItem, shareModel: model });
  expect(result).toBe(ShareResult.success);
  const { args } = phone.calls.findLast((call) => call.method === "share")!;
  expect(args).toMatchObject({ shareType: 3, targetUrl: `${model.targetUrl}&platform=qq` });
});

test("copying says so only when there was something to copy", async () => {
  const share = (shareModel: ShareModel) =>
    ShareManager.instance.share({ shareItem: copyItem, shareModel });
  expect(await share(new ShareModel())).toBe(ShareResult.failed);
  expect(await share(new ShareModel({ copyLinkText: "看这里" }))).toBe(ShareResult.success);
  expect(toasts).toEqual(["复制失败", "复制成功"]);
  expect(await platform.readClipboard()).toBe("看这里");
});

test("a copied text leads to the call that it invites to", async () => {
  const token =
    "打开【Mirelo英语】来聊 https://www.mirelo.example/s/video_chat%3Ftopic_id%3D7%26room_id%3D99%26inviter%3Dab%26channel%3Dx 复制";
  expect(isShareToken(token)).toBe(true);
  const longUrl = await shortToLongUrl(getShortUrlFromToken(token)!);
  expect(await gotoTargetPageWithToken(longUrl!)).toBe(true);
  expect(calls).toMatchObject([{ roomId: "99", encryptUserId: "ab", topicId: "7", scene: 3 }]);
  expect(getShortUrlFromToken("复制 https://x")).toBeNull();
});

test.each([
  "https://x/coursepage?from=a&x=1",
  "https://x/coursepage?course_id=12",
  "https://x/video_chat?room_id=99&inviter=ab",
])("a link without what it needs opens nothing: %s", async (link) => {
  expect(await gotoTargetPageWithToken(link)).toBe(false);
  expect(calls).toEqual([]);
});

test("a link that starts the app waits for the main page", async () => {
  DeepLinkPlugin.instance.startListenDeepLinks();
  const args = { page: "coursepage", params: { course_id: "12" } };
  phone.emit(deepLinkEvents, { method: "deepLink", args });
  await new Promise((resolve) => setTimeout(resolve, 10));
  expect(calls).toEqual([]);
  homeShown.complete();
  await expect.poll(() => calls).toEqual(["12"]);
});

test("a web page calls a function of the app and gets its answer", async () => {
  phone.answer("com.android.qz.english.plugins.webview/method", "openWebView", null);
  phone.answer("com.android.qz.english.plugins.webview/method", "evaluateJavascript", null);
  const add: WebViewJSBridge = {
    method: "add",
    onMethod: (reply, { a }) => reply(JSBMsg.success, { sum: Number(a) + 1, line: "\u2028" }),
  };
  await WebPlugin.instance.openWebView({ url: "https://x", jsBridges: [add] });
  const post = (message: string) =>
    phone.call("com.android.qz.english.plugins.webview/method", "javascriptChannelMessage", {
      channel: "JS2NativeBridge",
      message,
    });
  await post('{"func":"add","params":{"a":1},"__callback_id":7}');
  await post('{"func":"gone"}');
  await post("nonsense");
  const scripts = phone.calls
    .filter((call) => call.method === "evaluateJavascript")
    .map((call) => (call.args as { javascriptString: string }).javascriptString);
  const start = ";window.Native2JSBridge._handleMessageFromApp(";
  expect(scripts).toEqual([
    `${start}{"__msg_type":"callback","__callback_id":7,"__params":{"sum":2,"line":"\\u2028","ret":"JSB_SUCCESS"}})`,
    `${start}{"__msg_type":"callback","__callback_id":null,"__params":{"ret":"JSB_NO_HANDLER"}})`,
  ]);
});
