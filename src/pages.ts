import type { WebViewPageArgs } from "@/common/container/web_view_page";
import type { LoginPageArgs } from "@/mine/container/login_page";
import { page } from "@/toolkit/page";

/** Every page that can be opened: `openPage(pages.WebViewPage({ url, title }))`. */
export const pages = {
  LoginPage: page<LoginPageArgs>("LoginPage", async () => {
    return (await import("@/mine/container/login_page")).LoginPage;
  }),
  WebViewPage: page<WebViewPageArgs>("WebViewPage", async () => {
    return (await import("@/common/container/web_view_page")).WebViewPage;
  }),
};
