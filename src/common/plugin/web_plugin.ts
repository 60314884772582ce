import { webViewChannel } from "@/channels/web_view";
import { isMap, type JsonMap, jsonOrNull, parseJson } from "@/toolkit/json";

/** How a call of a web page ended, as the page is told. */
export enum JSBMsg {
  success = "JSB_SUCCESS",
  failed = "JSB_FAILED",
  paramError = "JSB_PARAM_ERROR",
  noHandler = "JSB_NO_HANDLER",
  noPermission = "JSB_NO_PERMISSION",
}

type Reply = (code?: JSBMsg, data?: JsonMap) => void;

/** A function of the app that a web page can call. */
export interface WebViewJSBridge {
  method: string;
  onMethod(reply: Reply, params: JsonMap): void;
}

const scriptChannel = "JS2NativeBridge";

/** Web pages in the host's own window, and the functions that they call in the app. */
export class WebPlugin {
  private static existing: WebPlugin | undefined;

  static get instance(): WebPlugin {
    return (WebPlugin.existing ??= new WebPlugin());
  }

  private readonly handlers = new Map<string, WebViewJSBridge>();

  private constructor() {
    webViewChannel.handle({
      javascriptChannelMessage: ({ channel, message }) => {
        if (typeof channel !== "string" || typeof message !== "string") {
          throw new TypeError("A message of a web page is no text");
        }
        if (channel === scriptChannel) this.handleMessage(message);
      },
    });
  }

  async openWebView(args: {
    url: string;
    title?: string;
    jsBridges?: readonly WebViewJSBridge[];
  }): Promise<void> {
    const { url, title = "", jsBridges = [] } = args;
    this.handlers.clear();
    for (const bridge of jsBridges) this.handlers.set(bridge.method, bridge);
    const methods = [scriptChannel, "onMethodParams"];
    await webViewChannel.invoke("openWebView", { url, title, methods });
  }

  async evaluateJavascript(javascriptString: string): Promise<void> {
    await webViewChannel.invoke("evaluateJavascript", { javascriptString });
  }

  /** A message that is no call of a function gets no answer. */
  private handleMessage(message: string): void {
    try {
      const call = parseJson(message);
      if (!isMap(call)) return;
      const reply = this.replyTo(callbackIdOf(call, message));
      const handler = this.handlers.get(String(call.func));
      const params = call.params ?? {};
      if (!handler) reply(JSBMsg.noHandler);
      else if (isMap(params)) handler.onMethod(reply, params);
    } catch {
      return;
    }
  }

  private replyTo(callbackId: unknown): Reply {
    return (code, data = {}) => {
      const answer = {
        __msg_type: "callback",
        __callback_id: callbackId,
        __params: { ...data, ret: code ?? "JSB_UNKNOW_ERROR" },
      };
      // JSON may hold these line ends as they are, old scripts may not.
      const script = jsonOrNull(answer)
        ?.replace(/\u2028/g, "\\u2028")
        .replace(/\u2029/g, "\\u2029");
      this.evaluateJavascript(`;window.Native2JSBridge._handleMessageFromApp(${script})`).catch(
        () => {},
      );
    };
  }
}

/** The page knows its call again only by the very same id, also by a number that is read as text. */
function callbackIdOf({ __callback_id: id = null }: JsonMap, message: string): unknown {
  const isNumber = typeof JSON.parse(message).__callback_id === "number";
  return isNumber && typeof id === "string" ? BigInt(id) : id;
}
