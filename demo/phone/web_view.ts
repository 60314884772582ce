import { webViewChannel } from "@/channels/web_view";
import { service, serviceHosts } from "../service/service";
import { part } from "./part";
import type { Phone } from "./phone";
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

  addEventListener("message", ({ data, source }) => {
    if (!frame || source !== frame.contentWindow) return;
    void phone.call(webViewChannel.name, "javascriptChannelMessage", data);
  });

  phone.serve(webViewChannel, {
    openWebView: async ({ url, title, methods }) => {
      const page = document.createElement("iframe");
      page.title = title;
      page.sandbox.add("allow-scripts", "allow-forms", "allow-popups");
      if (serviceHosts.has(new URL(url).hostname)) {
        page.srcdoc = bridge(methods) + (await (await service.fetch(new Request(url))).text());
      } else {
        page.src = url;
      }
      const name = document.createElement("span");
      name.textContent = title;
      const close = document.createElement("button");
      close.textContent = "关闭";
      const view = part("phone-web-view", part("phone-web-bar", close, name), page);
      close.addEventListener("click", () => view.remove());
      (phone.screen.parentElement ?? document.body).append(view);
      frame = page;
    },
    evaluateJavascript: ({ javascriptString }) =>
      frame?.contentWindow?.postMessage(javascriptString, "*"),
  });
}
