import { webPageChannel } from "@/channels/web_page";
import type { Phone } from "./host";
import { loadPage, webFrame } from "./web_frame";

interface WebPage {
  history: string[];
  show(url: string): Promise<void>;
}

/** Web pages inside pages of the app. */
export function serveWebPage(phone: Phone): void {
  const pages = new Map<number, WebPage>();

  phone.surfaces.views.set("web_page", (args) => {
    const { id, url } = args as { id: number; url: string };
    const element = webFrame();
    element.style.border = "0";
    const page: WebPage = {
      history: [],
      show: (address) => loadPage(element, address),
    };
    const open = async (address: string) => {
      if (!(await phone.call(webPageChannel.name, "mayLoad", { id, url: address }))) return;
      page.history.push(address);
      await page.show(address);
    };
    const followLink = ({ data, source }: MessageEvent) => {
      if (source !== element.contentWindow || typeof data?.openLink !== "string") return;
      void open(new URL(data.openLink, page.history.at(-1)).href);
    };
    element.addEventListener("load", () => {
      const address = page.history.at(-1);
      if (address) void phone.call(webPageChannel.name, "loaded", { id, url: address });
    });
    addEventListener("message", followLink);
    pages.set(id, page);
    if (url) void open(url);
    return {
      element,
      close: () => {
        removeEventListener("message", followLink);
        pages.delete(id);
      },
    };
  });

  phone.serve(webPageChannel, {
    canGoBack: ({ id }) => (pages.get(id)?.history.length ?? 0) > 1,
    goBack: async ({ id }) => {
      const page = pages.get(id);
      page?.history.pop();
      const address = page?.history.at(-1);
      if (address) await page?.show(address);
    },
  });
}
