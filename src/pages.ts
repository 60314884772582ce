import type { WebViewPageArgs } from "@/common/container/web_view_page";
import type { FeedbackHistoryPageArgs } from "@/mine/container/feedback_history_page";
import type { IDCertPageArgs } from "@/mine/container/id_cert_page";
import type { LoginPageArgs } from "@/mine/container/login_page";
import type { ProfileSupplementPageArgs } from "@/mine/container/profile_supplement_page";
import type { RedeemPageArgs } from "@/mine/container/redeem_page";
import type { ProfilePageArgs } from "@/mine/container/profile_page";
import { page } from "@/toolkit/page";

/** Every page that can be opened: `openPage(pages.WebViewPage({ url, title }))`. */
export const pages = {
  AboutAppPage: page("AboutAppPage", async () => {
    return (await import("@/mine/container/about_app_page")).AboutAppPage;
  }),
  AdvancedSettingsPage: page("AdvancedSettingsPage", async () => {
    return (await import("@/mine/container/advanced_settings_page")).AdvancedSettingsPage;
  }),
  MyTabPage: page("MyTabPage", async () => {
    return (await import("@/mine/container/my_tab_page")).MyTabPage;
  }),
  ProfilePage: page<ProfilePageArgs>("ProfilePage", async () => {
    return (await import("@/mine/container/profile_page")).ProfilePage;
  }),
  RedeemPage: page<RedeemPageArgs>("RedeemPage", async () => {
    return (await import("@/mine/container/redeem_page")).RedeemPage;
  }),
  RedeemRecordPage: page("RedeemRecordPage", async () => {
    return (await import("@/mine/container/redeem_record_page")).RedeemRecordPage;
  }),
  SettingsPage: page("SettingsPage", async () => {
    return (await import("@/mine/container/settings_page")).SettingsPage;
  }),
  AreaSelectPage: page("AreaSelectPage", async () => {
    return (await import("@/mine/container/area_select_page")).AreaSelectPage;
  }),
  FeedbackHistoryPage: page<FeedbackHistoryPageArgs>("FeedbackHistoryPage", async () => {
    return (await import("@/mine/container/feedback_history_page")).FeedbackHistoryPage;
  }),
  WriteFeedbackPage: page("WriteFeedbackPage", async () => {
    return (await import("@/mine/container/write_feedback_page")).WriteFeedbackPage;
  }),
  IDCertPage: page<IDCertPageArgs>("IDCertPage", async () => {
    return (await import("@/mine/container/id_cert_page")).IDCertPage;
  }),
  LoginPage: page<LoginPageArgs>("LoginPage", async () => {
    return (await import("@/mine/container/login_page")).LoginPage;
  }),
  ProfileSupplementPage: page<ProfileSupplementPageArgs>("ProfileSupplementPage", async () => {
    return (await import("@/mine/container/profile_supplement_page")).ProfileSupplementPage;
  }),
  WebViewPage: page<WebViewPageArgs>("WebViewPage", async () => {
    return (await import("@/common/container/web_view_page")).WebViewPage;
  }),
};
