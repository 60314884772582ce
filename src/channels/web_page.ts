import { MethodChannel } from "@/toolkit/channel";

interface WebPageMethods {
  canGoBack(args: { id: number }): boolean;
  goBack(args: { id: number }): void;
}

interface WebPageHostCalls {
  /** Asked before a page is loaded; false keeps the one that shows. */
  mayLoad(args: { id: number; url: string }): boolean | Promise<boolean>;
  loaded(args: { id: number; url: string }): void;
}

/** Web pages within the app's own pages: host views of the type "web_page", each with an id. */
export const webPageChannel = new MethodChannel<WebPageMethods, WebPageHostCalls>(
  "com.qz.mirelo/web_page",
);
