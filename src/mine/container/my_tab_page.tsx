import type { ReactNode } from "react";
import { RTCConfigManager } from "@/chat/manager/rtc_config_manager";
import { studyCounts } from "@/chat/manager/study_counts";
import { CommonPageRoute } from "@/common/component/common_route";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { WriteFeedbackActionButton } from "@/common/component/feedback_button";
import { PageRouteAware } from "@/common/component/route_aware";
import { SafeState } from "@/common/component/safe_state";
import { SettingManager } from "@/common/manager/setting_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import type { BalanceViewType } from "@/common/model/balance_view_type";
import type { CreditConfig } from "@/common/model/credit_config";
import type { User } from "@/common/model/user";
import { onQZEvent } from "@/common/util/applog";
import { checkAccountIsBlocked } from "@/common/util/login_guards";
import { NotificationCenter } from "@/common/util/notification_center";
import { openPage, tryLogin } from "@/common/util/push_page_route";
import { MineAmounts } from "@/mine/component/mine_amounts";
import { MineHeader } from "@/mine/component/mine_header";
import { MineMenu } from "@/mine/component/mine_menu";
import { MineStudyRecord } from "@/mine/component/mine_study_record";
import { ownCourses, ownMoney } from "@/mine/manager/own_figures";
import { UpvoteVideoManager } from "@/mine/manager/upvote_video_manager";
import { pages } from "@/pages";
import { Box, Column } from "@/toolkit/layout";
import type { PageView } from "@/toolkit/page";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import { Timer } from "@/toolkit/timer";
import { PlanProgressBoard } from "@/word/component/plan_progress_board";

/** The learner's own corner of the app. */
export class MyTabPage extends PageRouteAware(SafeState) {
  private readonly list = new ViewKey<ScrollView>();
  private isLogin = UserAccountManager.instance.isLogin;
  private user: User | null = UserAccountManager.instance.user;
  private isScrolled = false;
  private creditConfig: CreditConfig | undefined;

  protected override initState(): void {
    super.initState();
    const center = NotificationCenter.instance;
    const fetch = () => this.loadMoneyAndCourses();
    center.addObserverWithName(this, "balanceChangeWhenNotLogin", fetch);
    center.addObserverWithName(this, "buyOrRedeemCourse", fetch);
    center.addObserverWithName(this, "gotoClass", ({ data }) => void this.onGotoClass(data));
    void this.followAccount();
    void this.loadCreditConfig();
  }

  override didPopNext(): void {
    this.loadCounts();
  }

  private loadCounts(): void {
    void UpvoteVideoManager.instance.count.refresh();
    void studyCounts.refresh();
  }

  private loadMoneyAndCourses(): void {
    void ownMoney.refresh();
    void ownCourses.refresh();
  }

  private async loadCreditConfig(): Promise<void> {
    const config = await RTCConfigManager.instance.getRtcConfig();
    this.setState(() => (this.creditConfig = config?.creditConfig));
  }

  private async followAccount(): Promise<void> {
    const account = UserAccountManager.instance;
    await account.loginStatusReady.promise;
    if (!this.mounted) return;
    if (account.isLogin) void account.getUserProfile();
    this.loadMoneyAndCourses();
    this.loadCounts();
    this.readAccount();
    this.whenNetworkConnected(() => {
      this.loadMoneyAndCourses();
      this.loadCounts();
      void this.loadCreditConfig();
    });
    const center = NotificationCenter.instance;
    center.addObserverWithName(this, "accountInfoChange", () => this.readAccount());
    this.observeLoginStatusChange((isLogin) => {
      this.readAccount();
      this.loadCounts();
      this.loadMoneyAndCourses();
      const data = { login_status_change: true };
      const tell = () => center.postNotificationWithName("updateLearningRecord", { data });
      this.own(Timer.once(isLogin ? 1000 : 0, tell));
    });
  }

  private readAccount(): void {
    const { isLogin, user } = UserAccountManager.instance;
    this.setState(() => {
      this.isLogin = isLogin;
      this.user = user;
    });
  }

  /** The course learned last comes first. */
  private async onGotoClass(courseId: string | null): Promise<void> {
    const first = this.user?.boughtCourses?.[0]?.course?.id;
    if (!this.isLogin || !first || !courseId || first === courseId) return;
    await ownCourses.refresh();
    this.readAccount();
  }

  /** The learner has chosen the tab. What could not be had before is asked for again. */
  widgetWillAppear(): void {
    const account = UserAccountManager.instance;
    void account.fetchMissingUser();
    this.loadCounts();
    void this.loadCreditConfig();
    void account.isLoginAsync().then(
      () => this.readAccount(),
      () => this.setState(() => (this.isLogin = false)),
    );
  }

  private push(page: PageView): void {
    void this.context.navigator.push(new CommonPageRoute({ page }));
  }

  private openProfile(): void {
    if (!this.isLogin) void tryLogin("mine_login");
    else if (!checkAccountIsBlocked()) this.push(pages.ProfilePage({ enterFrom: "mine" }));
  }

  /** Undefined where it is not known. */
  private get money() {
    const { balance, scholarship } = (this.isLogin && this.user) || ownMoney.value || {};
    return { balance, scholarship };
  }

  private openWallet(viewType: BalanceViewType): void {
    const { balance: initBalance, scholarship: initScholarship } = this.money;
    const enterFrom = "mine_banlance";
    this.push(pages.BalancePage({ viewType, enterFrom, initBalance, initScholarship }));
  }

  private openLikedVideos(): void {
    onQZEvent("click_liked_page");
    this.push(pages.UpvoteVideoPage({}));
  }

  /** Signing out leads back to the top. */
  private async openSettings(): Promise<void> {
    const { isLogin } = this;
    await openPage(pages.SettingsPage({}));
    if (isLogin && !UserAccountManager.instance.isLogin) this.list.state?.jumpTo(0);
  }

  private onScroll(offset: number): void {
    const isScrolled = offset > 0;
    if (isScrolled !== this.isScrolled) this.setState(() => (this.isScrolled = isScrolled));
  }

  protected build(): ReactNode {
    const { isLogin, user } = this;
    // A store's reviewers must not see how courses come without the store.
    const isInReview = SettingManager.instance.reviewModeEnabled;
    const courses = (isLogin && user?.boughtCourses) || ownCourses.value;
    return (
      <Column height="100%" cross="stretch" color={0xffffffff}>
        <CustomizedAppBar
          leading={<div />}
          title={this.isScrolled ? "我的" : ""}
          actions={
            <Box padding={{ right: 15 }}>
              <WriteFeedbackActionButton />
            </Box>
          }
        />
        <ScrollView viewKey={this.list} flex={1} onScroll={(offset) => this.onScroll(offset)}>
          <MineHeader isLogin={isLogin} user={user} onTap={() => this.openProfile()} />
          <MineAmounts
            {...this.money}
            likes={UpvoteVideoManager.instance.count.value}
            points={isLogin ? user?.creditPoint : 0}
            hasPoints={this.creditConfig?.creditEntranceOn ?? false}
            hasScholarship={!isInReview}
            onLikesTap={() => this.openLikedVideos()}
            onMoneyTap={(viewType) => this.openWallet(viewType)}
          />
          <Gap />
          <MineStudyRecord counts={studyCounts.value} />
          <Gap />
          <PlanProgressBoard
            onTap={() => void openPage(pages.WordBookPage({ enterFrom: "mine_tab" }))}
          />
          <Gap />
          <MineMenu
            courseCount={courses?.length}
            course={isLogin ? courses?.[0] : undefined}
            hasRedeemCodes={!isInReview}
            openSettings={() => this.openSettings()}
          />
          <Box height={88} />
        </ScrollView>
      </Column>
    );
  }
}

const Gap = () => <Box height={8} color={0xfff6f6f6} />;
