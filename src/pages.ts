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
  AllMissionPage: page("AllMissionPage", () => import("@/chat/container/all_mission_page")),
  AsyncMatchPage: page("AsyncMatchPage", () => import("@/chat/container/async_match_page")),
  AsyncMatchSuccess: page(
    "AsyncMatchSuccess",
    () => import("@/chat/container/async_match_success"),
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
  UpvoteVideoListPage: page(
    "UpvoteVideoListPage",
    () => import("@/mine/container/upvote_video_list_page"),
    PageFlag.video,
  ),
  UpvoteVideoPage: page("UpvoteVideoPage", () => import("@/mine/container/upvote_video_page")),
  WithdrawPage: page("WithdrawPage", () => import("@/mine/container/withdraw_page")),
  PurchasedCoursePage: page(
    "PurchasedCoursePage",
    () => import("@/mine/container/purchased_course_page"),
  ),
  CallingPage: page("CallingPage", () => import("@/chat/container/calling_page")),
  ChallengeCardsPage: page(
    "ChallengeCardsPage",
    () => import("@/chat/container/challenge_cards_page"),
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
    () => import("@/course/container/recently_learn_course_widget"),
  ),
  DialogueDetailPage: page(
    "DialogueDetailPage",
    () => import("@/chat/container/dialogue_detail_page"),
  ),
  LearningRecordPage: page(
    "LearningRecordPage",
    () => import("@/chat/container/learning_record_page"),
  ),
  PracticedTopicsPage: page(
    "PracticedTopicsPage",
    () => import("@/chat/container/practiced_topics_page"),
  ),
  ToBeImprovedWordsPage: page(
    "ToBeImprovedWordsPage",
    () => import("@/chat/container/to_be_improved_words_page"),
  ),
  FriendDetailPage: page("FriendDetailPage", () => import("@/chat/container/friend_detail_page")),
  DuetChallengePage: page(
    "DuetChallengePage",
    () => import("@/course/container/challenge/duet_challenge_page"),
    PageFlag.video,
  ),
  HomePage: page("HomePage", () => import("@/home/container/home_page")),
  IMChatPage: page("IMChatPage", () => import("@/im/container/im_chat_page")),
  IMInviteHistoryPage: page(
    "IMInviteHistoryPage",
    () => import("@/im/container/im_invite_history_page"),
  ),
  IMMockConversation: page(
    "IMMockConversation",
    () => import("@/im/container/im_mock_conversation"),
  ),
  IMMockConversationList: page(
    "IMMockConversationList",
    () => import("@/im/container/im_mock_conversation_list"),
  ),
  IMMockPage: page("IMMockPage", () => import("@/im/container/im_mock_page")),
  IMNewFriendPage: page("IMNewFriendPage", () => import("@/im/container/im_new_friend_page")),
  IMSystemNotificationPage: page(
    "IMSystemNotificationPage",
    () => import("@/im/container/im_system_notification_page"),
  ),
  IMTabPage: page("IMTabPage", () => import("@/im/container/im_tab_page")),
  MyTabPage: page("MyTabPage", () => import("@/mine/container/my_tab_page")),
  ProfilePage: page("ProfilePage", () => import("@/mine/container/profile_page")),
  RedeemPage: page("RedeemPage", () => import("@/mine/container/redeem_page")),
  RedeemRecordPage: page("RedeemRecordPage", () => import("@/mine/container/redeem_record_page")),
  ReportPage: page("ReportPage", () => import("@/chat/container/report_page")),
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
  MistakesNotebookPage: page(
    "MistakesNotebookPage",
    () => import("@/word/container/mistakes_notebook_page"),
  ),
  MistakesReviewPage: page(
    "MistakesReviewPage",
    () => import("@/word/container/mistakes_review_page"),
    PageFlag.video,
  ),
  PlanModifyPage: page("PlanModifyPage", () => import("@/word/container/plan_modify_page")),
  WordBookPage: page("WordBookPage", () => import("@/word/container/word_book_page")),
  WordMeaningPage: page(
    "WordMeaningPage",
    () => import("@/word/container/word_meaning_page"),
    PageFlag.video,
  ),
  WordRecordListPage: page(
    "WordRecordListPage",
    () => import("@/word/container/word_record_list_page"),
  ),
  WordReviewPage: page(
    "WordReviewPage",
    () => import("@/word/container/word_review_page"),
    PageFlag.video,
  ),
  WordTagsPage: page("WordTagsPage", () => import("@/word/container/word_tags_page")),
  WordHeroEntrancePage: page(
    "WordHeroEntrancePage",
    () => import("@/word/container/word_hero_entrance_page"),
    PageFlag.whiteStatusBar,
    PageFlag.screenKeepOn,
  ),
  WordHeroPage: page(
    "WordHeroPage",
    () => import("@/word/container/word_hero_page"),
    PageFlag.whiteStatusBar,
    PageFlag.screenKeepOn,
  ),
  MockHeroPage: page(
    "MockHeroPage",
    () => import("@/word/container/mock_hero_page"),
    PageFlag.whiteStatusBar,
  ),
  HeroRankList: page(
    "HeroRankList",
    () => import("@/word/container/hero_rank_list"),
    PageFlag.whiteStatusBar,
  ),
  VideoChatEntrancePanel: page(
    "VideoChatEntrancePanel",
    () => import("@/chat/container/video_chat_entrance_panel"),
  ),
  VideoChatPage: page(
    "VideoChatPage",
    () => import("@/chat/container/video_chat_page"),
    PageFlag.video,
    PageFlag.screenKeepOn,
  ),
  WebViewPage: page("WebViewPage", () => import("@/common/container/web_view_page")),
};
