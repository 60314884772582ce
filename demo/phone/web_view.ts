import { webViewChannel } from "@/channels/web_view";
import type { Phone } from "./host";
import { showOverApp } from "./over_app";
import { part } from "./part";
import { loadPage, webFrame } from "./web_frame";
import "./web_view.css";

/** What a page posts on its script channels goes to the app. */
const bridge = (methods: string[]) => `<script>
  for (const channel of ${JSON.stringify(methods)}) {
    window[channel] = { postMessage: (message) => parent.postMessage({ channel, message }, "*") };
  }
  addEventListener("message", ({ data, source }) => source === parent && new Function(data)());
</script>`;

/** A window over the app for web pages; those of the service come with its script bridge. */
export function serveWebView(phone: Phone): void {
  let frame: HTMLIFrameElement | undefined;
  let follow = (_link: string) => {};

  addEventListener("message", ({ data, source }) => {
    if (!frame || source !== frame.contentWindow) return;
    if (typeof data?.openLink === "string") follow(data.openLink);
    else void phone.call(webViewChannel.name, "javascriptChannelMessage", data);
  });

  phone.serve(webViewChannel, {
    openWebView: async ({ url, title, methods }) => {
      const page = webFrame();
      page.title = title;
      const load = (address: string) => {
        follow = (link) => void load(new URL(link, address).href);
        return loadPage(page, address, bridge(methods));
      };
      await load(url);
      const name = document.createElement("span");
      name.textContent = title;
      const close = document.createElement("button");
      close.textContent = "关闭";
      const view = part("phone-web-view", part("phone-web-bar", close, name), page);
      close.addEventListener("click", () => {
        view.remove();
        phone.lifecycle("resumed");
      });
      phone.lifecycle("inactive");
      phone.lifecycle("paused");
      showOverApp(phone.screen, view, close);
      frame = page;
    },
    evaluateJavascript: ({ javascriptString }) =>
      frame?.contentWindow?.postMessage(javascriptString, "*"),
  });
}
