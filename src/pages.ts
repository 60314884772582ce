import { PageFlag } from "@/common/component/video_page_flag";
import { page } from "@/toolkit/page";

/** Every page that can be opened: `openPage(pages.WebViewPage({ url, title }))`. */
export const pages = {
  AboutAppPage: page("AboutAppPage", () => import("@/mine/container/about_app_page")),
  AdvancedSettingsPage: page(
    "AdvancedSettingsPage",
    () => import("@/mine/container/advanced_settings_page"),
  ),
  AllLessonsContentPage: page(
    "AllLessonsContentPage",
    () => import("@/course/container/detail/all_lessons_content_page"),
  ),
  BalanceDetailPage: page(
    "BalanceDetailPage",
    () => import("@/mine/container/balance_detail_page"),
  ),
  BalancePage: page("BalancePage", () => import("@/mine/container/balance_page")),
  CreditInfoPage: page("CreditInfoPage", () => import("@/mine/container/credit_info_page")),
  CreditDetailContainerPage: page(
    "CreditDetailContainerPage",
    () => import("@/mine/container/credit_detail_container_page"),
  ),
  WithdrawPage: page("WithdrawPage", () => import("@/mine/container/withdraw_page")),
  PurchasedCoursePage: page(
    "PurchasedCoursePage",
    () => import("@/mine/container/purchased_course_page"),
  ),
  CourseDetailPage: page(
    "CourseDetailPage",
    () => import("@/course/container/detail/course_detail_page"),
  ),
  ClassDetailPage: page(
    "ClassDetailPage",
    () => import("@/course/container/class/class_detail_page"),
    PageFlag.video,
  ),
  RecentlyLearnCourseWidget: page(
    "RecentlyLearnCourseWidget",
    () => import("@/course/component/recently_learn_course_widget"),
  ),
  HomePage: page("HomePage", () => import("@/home/container/home_page")),
  IMChatPage: page("IMChatPage", () => import("@/im/container/im_chat_page")),
  MyTabPage: page("MyTabPage", () => import("@/mine/container/my_tab_page")),
  ProfilePage: page("ProfilePage", () => import("@/mine/container/profile_page")),
  RedeemPage: page("RedeemPage", () => import("@/mine/container/redeem_page")),
  RedeemRecordPage: page("RedeemRecordPage", () => import("@/mine/container/redeem_record_page")),
  SettingsPage: page("SettingsPage", () => import("@/mine/container/settings_page")),
  AreaSelectPage: page("AreaSelectPage", () => import("@/mine/container/area_select_page")),
  FeedbackHistoryPage: page(
    "FeedbackHistoryPage",
    () => import("@/mine/container/feedback_history_page"),
  ),
  WriteFeedbackPage: page(
    "WriteFeedbackPage",
    () => import("@/mine/container/write_feedback_page"),
  ),
  IDCertPage: page("IDCertPage", () => import("@/mine/container/id_cert_page")),
  LoginPage: page("LoginPage", () => import("@/mine/container/login_page")),
  ProfileSupplementPage: page(
    "ProfileSupplementPage",
    () => import("@/mine/container/profile_supplement_page"),
  ),
  WebViewPage: page("WebViewPage", () => import("@/common/container/web_view_page")),
};
