import type { WebViewPageArgs } from "@/common/container/web_view_page";
import type { AllLessonsContentPageArgs } from "@/course/container/detail/all_lessons_content_page";
import { PageFlag } from "@/common/component/video_page_flag";
import type { RecentlyLearnCourseWidgetProps } from "@/course/component/recently_learn_course_widget";
import type { ClassDetailPageArgs } from "@/course/container/class/class_detail_page";
import type { CourseDetailPageArgs } from "@/course/container/detail/course_detail_page";
import type { BalanceDetailPageArgs } from "@/mine/container/balance_detail_page";
import type { BalancePageArgs } from "@/mine/container/balance_page";
import type { CreditInfoPageArgs } from "@/mine/container/credit_info_page";
import type { FeedbackHistoryPageArgs } from "@/mine/container/feedback_history_page";
import type { IDCertPageArgs } from "@/mine/container/id_cert_page";
import type { LoginPageArgs } from "@/mine/container/login_page";
import type { ProfileSupplementPageArgs } from "@/mine/container/profile_supplement_page";
import type { RedeemPageArgs } from "@/mine/container/redeem_page";
import type { ProfilePageArgs } from "@/mine/container/profile_page";
import type { WithdrawPageArgs } from "@/mine/container/withdraw_page";
import { page } from "@/toolkit/page";

/** Every page that can be opened: `openPage(pages.WebViewPage({ url, title }))`. */
export const pages = {
  AboutAppPage: page("AboutAppPage", async () => {
    return (await import("@/mine/container/about_app_page")).AboutAppPage;
  }),
  AdvancedSettingsPage: page("AdvancedSettingsPage", async () => {
    return (await import("@/mine/container/advanced_settings_page")).AdvancedSettingsPage;
  }),
  AllLessonsContentPage: page<AllLessonsContentPageArgs>("AllLessonsContentPage", async () => {
    return (await import("@/course/container/detail/all_lessons_content_page"))
      .AllLessonsContentPage;
  }),
  BalanceDetailPage: page<BalanceDetailPageArgs>("BalanceDetailPage", async () => {
    return (await import("@/mine/container/balance_detail_page")).BalanceDetailPage;
  }),
  BalancePage: page<BalancePageArgs>("BalancePage", async () => {
    return (await import("@/mine/container/balance_page")).BalancePage;
  }),
  CreditInfoPage: page<CreditInfoPageArgs>("CreditInfoPage", async () => {
    return (await import("@/mine/container/credit_info_page")).CreditInfoPage;
  }),
  CreditDetailContainerPage: page("CreditDetailContainerPage", async () => {
    return (await import("@/mine/container/credit_detail_container_page"))
      .CreditDetailContainerPage;
  }),
  WithdrawPage: page<WithdrawPageArgs>("WithdrawPage", async () => {
    return (await import("@/mine/container/withdraw_page")).WithdrawPage;
  }),
  PurchasedCoursePage: page("PurchasedCoursePage", async () => {
    return (await import("@/mine/container/purchased_course_page")).PurchasedCoursePage;
  }),
  CourseDetailPage: page<CourseDetailPageArgs>("CourseDetailPage", async () => {
    return (await import("@/course/container/detail/course_detail_page")).CourseDetailPage;
  }),
  ClassDetailPage: page<ClassDetailPageArgs>(
    "ClassDetailPage",
    async () => (await import("@/course/container/class/class_detail_page")).ClassDetailPage,
    PageFlag.video,
  ),
  RecentlyLearnCourseWidget: page<RecentlyLearnCourseWidgetProps>(
    "RecentlyLearnCourseWidget",
    async () =>
      (await import("@/course/component/recently_learn_course_widget")).RecentlyLearnCourseWidget,
  ),
  HomePage: page("HomePage", async () => {
    return (await import("@/home/container/home_page")).HomePage;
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
