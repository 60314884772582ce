import { MethodChannel } from "@/toolkit/channel";

interface WebViewMethods {
  /** `methods` are the script channels that the page can post to. */
  openWebView(args: { url: string; title: string; methods: string[] }): void;
  evaluateJavascript(args: { javascriptString: string }): void;
}

interface WebViewHostCalls {
  javascriptChannelMessage(args: { channel: string; message: string }): void;
}

/** The host's own window for web pages. */
export const webViewChannel = new MethodChannel<WebViewMethods, WebViewHostCalls>(
  "com.android.qz.english.plugins.webview/method",
);
