/*
 * Exercises the bridge between web pages and the app from both ends. The first test loads a page
 * in the demo phone and lets its script call the app; the second plays the host itself, posting
 * raw messages and comparing the scripts that the plugin sends back.
 */
import { beforeEach, expect, test } from "vitest";
import { webViewChannel } from "@/channels/web_view";
import { JSBMsg, WebPlugin, type WebViewJSBridge } from "@/common/plugin/web_plugin";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const url = "https://www.mirelo.example/share/rule";
let phone: Phone;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
});

const panel = () => document.querySelector(".phone-web-view");

test("a web page opens over the app, calls it, and gets its answer", async () => {
  const answers: unknown[] = [];
  const add: WebViewJSBridge = {
    method: "add",
    // The page sends a = 1, so the reply carries sum 2, and the plugin adds ret beside it.
    onMethod: (reply, { a }) => reply(JSBMsg.success, { sum: Number(a) + 1 }),
  };
  const tell: WebViewJSBridge = { method: "tell", onMethod: (_, params) => answers.push(params) };
  await WebPlugin.instance.openWebView({ url, title: "用户协议", jsBridges: [add, tell] });
  expect(panel()?.textContent).toContain("用户协议");
  // The script has to run in the loaded page, so wait for the frame before evaluating it.
  await new Promise((resolve) =>
    panel()?.querySelector("iframe")?.addEventListener("load", resolve),
  );
  // The page's answer handler sends what it receives back through "tell", which is how the answer
  // to "add" lands in `answers`. "tell" does not reply, so the exchange ends there.
  await WebPlugin.instance.evaluateJavascript(`
    const call = (message) => JS2NativeBridge.postMessage(JSON.stringify(message));
    window.Native2JSBridge = { _handleMessageFromApp: (params) => call({ func: "tell", params }) };
    call({ func: "add", params: { a: 1 }, __callback_id: 7 });
  `);
  const __params = { sum: 2, ret: "JSB_SUCCESS" };
  await expect
    .poll(() => answers)
    .toEqual([{ __msg_type: "callback", __callback_id: 7, __params }]);
  panel()?.querySelector("button")?.click();
  expect(panel()).toBeNull();
});

test("answers are safe scripts, unknown functions are told so, nonsense gets none", async () => {
  phone.answer(webViewChannel.name, "openWebView", null);
  phone.answer(webViewChannel.name, "evaluateJavascript", null);
  const lines: WebViewJSBridge = {
    method: "lines",
    // No code is given, so ret becomes JSB_UNKNOW_ERROR and replaces the empty ret of the data.
    // The line separator has to arrive escaped.
    onMethod: (reply) => reply(undefined, { ret: "", line: "\u2028" }),
  };
  await WebPlugin.instance.openWebView({ url, jsBridges: [lines] });
  const post = (message: string, channel = "JS2NativeBridge") =>
    phone.call(webViewChannel.name, "javascriptChannelMessage", { channel, message });
  await post('{"func":"lines","__callback_id":"a"}');
  // This id is 2^53 + 1, which a plain number would round to 9007199254740992. The null params
  // reach the handler as an empty map.
  await post('{"func":"lines","__callback_id":9007199254740993,"params":null}');
  await post('{"func":"gone"}');
  // Neither another channel, nor JSON that is no map, nor text that is no JSON gets an answer: six
  // messages, three scripts.
  await post('{"func":"lines"}', "onMethodParams");
  await post("[]");
  await post("nonsense");
  expect(await phone.call(webViewChannel.name, "closed", {})).toBeNull();
  const scripts = phone.calls
    .filter((call) => call.method === "evaluateJavascript")
    .map((call) => (call.args as { javascriptString: string }).javascriptString);
  const start = ";window.Native2JSBridge._handleMessageFromApp(";
  expect(scripts).toEqual([
    `${start}{"__msg_type":"callback","__callback_id":"a","__params":{"ret":"JSB_UNKNOW_ERROR","line":"\\u2028"}})`,
    `${start}{"__msg_type":"callback","__callback_id":9007199254740993,"__params":{"ret":"JSB_UNKNOW_ERROR","line":"\\u2028"}})`,
    `${start}{"__msg_type":"callback","__callback_id":null,"__params":{"ret":"JSB_NO_HANDLER"}})`,
  ]);
});
