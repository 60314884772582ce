import type { WebViewPageArgs } from "@/common/container/web_view_page";
import type { SamplePageArgs } from "@/main/sample/sample_page";
import { page } from "@/toolkit/page";

/** Every page that can be opened: `openPage(pages.SamplePage({ depth: 1 }))`. */
export const pages = {
  WebViewPage: page<WebViewPageArgs>("WebViewPage", async () => {
    return (await import("@/common/container/web_view_page")).WebViewPage;
  }),
  SamplePage: page<SamplePageArgs>("SamplePage", async () => {
    return (await import("@/main/sample/sample_page")).SamplePage;
  }),
};
