import type { ReactNode } from "react";
import { RTCConfigManager } from "@/chat/manager/rtc_config_manager";
import { getStudyTopicCountRecord } from "@/chat/util/study_api";
import { CommonPageRoute } from "@/common/component/common_route";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { CustomizedListTile, TitleArrangementType } from "@/common/component/customized_list_tile";
import { WriteFeedbackActionButton } from "@/common/component/feedback_button";
import { PageRouteAware } from "@/common/component/route_aware";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { grey, pale } from "@/common/constant/colors";
import { storeReviewUrl } from "@/common/constant/store_pages";
import { SettingManager } from "@/common/manager/setting_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { BalanceViewType } from "@/common/model/balance_view_type";
import type { CreditConfig } from "@/common/model/credit_config";
import type { User } from "@/common/model/user";
import { URLLauncherPlugin } from "@/common/plugin/url_launcher_plugin";
import { onQZEvent } from "@/common/util/applog";
import { homeKey } from "@/common/util/home_key";
import { checkAccountIsBlocked } from "@/common/util/login_guards";
import { NotificationCenter } from "@/common/util/notification_center";
import { openPage, openPageAfterLogin, tryLogin } from "@/common/util/push_page_route";
import { AmountCell } from "@/mine/component/amount_cell";
import { MineHeader } from "@/mine/component/mine_header";
import { lessonsPageOf, PurchasedCourseWidget } from "@/mine/component/purchased_course_widget";
import { UpvoteVideoManager } from "@/mine/manager/upvote_video_manager";
import { Alog } from "@/packages/zr_alog/alog";
import { pages } from "@/pages";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import { platform } from "@/toolkit/platform";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { Timer, wait } from "@/toolkit/timer";
import { PlanProgressBoard } from "@/word/container/plan_progress_board";

/** The sign-in page leaves before another one comes. */
const loginPause = 300;

const noMoney = { balance: 0, scholarship: 0 };

const log = (text: string) => void Alog.info("MyTabPage", text);

function signIn(enterFrom: string): Promise<boolean> {
  log("前往登录界面");
  return tryLogin(enterFrom);
}

/** The learner's own corner of the app. */
export class MyTabPage extends PageRouteAware(SafeState) {
  private readonly list = new ViewKey<ScrollView>();
  private isLogin = UserAccountManager.instance.isLogin;
  private user: User | null = UserAccountManager.instance.user;
  /** What somebody has who is not signed in; money in fen. */
  private guest = { balance: 0, scholarship: 0, courses: 0 };
  private fetches = 0;
  private isScrolled = false;
  private creditConfig: CreditConfig | undefined;
  /** How many dialogues have been practised, by their status; none until they are known. */
  private studyCounts: Map<string, number> | undefined;

  protected override initState(): void {
    super.initState();
    const center = NotificationCenter.instance;
    const fetch = () => void this.fetchBalanceAndCourses();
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
    const { userId } = UserAccountManager.instance.user ?? {};
    void UpvoteVideoManager.instance.getVideoCount();
    getStudyTopicCountRecord({
      onSuccess: (counts) => {
        if (userId !== UserAccountManager.instance.user?.userId) return;
        this.setState(() => (this.studyCounts = counts));
      },
    });
  }

  private async loadCreditConfig(): Promise<void> {
    const config = await RTCConfigManager.instance.getRtcConfig();
    this.setState(() => (this.creditConfig = config?.creditConfig));
  }

  private get showsPoints(): boolean {
    const isOn = this.creditConfig?.creditEntranceOn ?? false;
    return isOn && !SettingManager.instance.reviewModeEnabled;
  }

  private async followAccount(): Promise<void> {
    const account = UserAccountManager.instance;
    await account.loginStatusReady.promise;
    if (!this.mounted) return;
    if (account.isLogin) void account.getUserProfile();
    void this.fetchBalanceAndCourses();
    this.loadCounts();
    this.readAccount();
    const center = NotificationCenter.instance;
    center.addObserverWithName(this, "accountInfoChange", () => this.readAccount());
    this.observeLoginStatusChange((isLogin) => {
      this.studyCounts = undefined;
      this.readAccount();
      this.loadCounts();
      if (!isLogin) void this.fetchBalanceAndCourses();
      this.own(
        Timer.once(isLogin ? 1000 : 0, () =>
          center.postNotificationWithName("updateLearningRecord", {
            data: { login_status_change: true },
          }),
        ),
      );
    });
  }

  private readAccount(): void {
    const { isLogin, user } = UserAccountManager.instance;
    this.setState(() => {
      this.isLogin = isLogin;
      this.user = user;
    });
  }

  private async fetchBalanceAndCourses(): Promise<void> {
    const fetch = ++this.fetches;
    const account = UserAccountManager.instance;
    const [money, courses] = await Promise.all([
      account.getUserBalance(),
      account.getUserBoughtCourses(),
    ]);
    // What an account has must not show after signing out.
    if (fetch !== this.fetches || account.isLogin) return;
    const { balance, scholarship } = typeof money === "string" ? noMoney : money;
    const count = typeof courses === "string" ? 0 : courses.length;
    this.setState(() => (this.guest = { balance, scholarship, courses: count }));
  }

  /** The course learned last comes first. */
  private async onGotoClass(courseId: string | null): Promise<void> {
    const first = this.user?.boughtCourses?.[0]?.course?.id;
    if (!this.isLogin || !first || !courseId || first === courseId) return;
    await UserAccountManager.instance.getUserBoughtCourses();
    this.readAccount();
  }

  /** The learner has chosen the tab. What could not be had before is asked for again. */
  widgetWillAppear(): void {
    const account = UserAccountManager.instance;
    account.fetchMissingUser();
    void UpvoteVideoManager.instance.getVideoCount();
    void this.loadCreditConfig();
    void account.isLoginAsync().then(
      () => this.readAccount(),
      () => this.setState(() => (this.isLogin = false)),
    );
  }

  private openProfile(): void {
    if (!this.isLogin) {
      void signIn("mine_login");
      return;
    }
    log("点击跳转到用户信息界面");
    if (checkAccountIsBlocked()) return;
    const page = pages.ProfilePage({ enterFrom: "mine" });
    void this.context.navigator.push(new CommonPageRoute({ page }));
  }

  private get money(): { balance: number; scholarship: number } {
    if (!this.isLogin) return this.guest;
    const { balance = 0, scholarship = 0 } = this.user ?? {};
    return { balance, scholarship };
  }

  private openWallet(viewType: BalanceViewType): void {
    const { balance: initBalance, scholarship: initScholarship } = this.money;
    const page = pages.BalancePage({
      viewType,
      enterFrom: "mine_banlance",
      initBalance,
      initScholarship,
    });
    void this.context.navigator.push(new CommonPageRoute({ page }));
  }

  private async isSignedIn(enterFrom: string): Promise<boolean> {
    if (this.isLogin) return true;
    log("需要登录");
    const isLogin = await signIn(enterFrom);
    if (isLogin) await wait(loginPause);
    return isLogin;
  }

  /** Who finds none there may go on to the courses on offer. */
  private async openCourses(): Promise<void> {
    if (!(await this.isSignedIn("mine_course"))) return;
    const wantsMore = await openPage<boolean>(pages.PurchasedCoursePage({}));
    if (wantsMore) void homeKey.state?.changeSelectedIndex(0);
  }

  private async redeem(): Promise<void> {
    if (!(await this.isSignedIn("redeem_page"))) return;
    void openPage(pages.RedeemPage({ enterFrom: "mine_tab" }), { routeName: "/redeemPage" });
  }

  private async rate(): Promise<void> {
    const launcher = URLLauncherPlugin.instance;
    if (!platform.isIOS) {
      if (!(await launcher.openAppMarket())) QZToast.showToast("暂时无法打开");
    } else if (await launcher.canOpenURL(storeReviewUrl)) {
      await launcher.openURL(storeReviewUrl);
    } else {
      QZToast.showHud("暂时无法打开", { duration: QZToast.middleShowDuration });
    }
  }

  /** Signing out leads back to the top. */
  private async openSettings(): Promise<void> {
    const { isLogin } = this;
    await openPage(pages.SettingsPage({}));
    if (isLogin && !UserAccountManager.instance.isLogin) this.list.state?.jumpTo(0);
  }

  protected build(): ReactNode {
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
          <MineHeader isLogin={this.isLogin} user={this.user} onTap={() => this.openProfile()} />
          {this.buildAmounts()}
          <Box height={8} color={0xfff6f6f6} />
          {this.buildLearningRecord()}
          <Box height={8} color={0xfff6f6f6} />
          <PlanProgressBoard
            onTap={() => void openPage(pages.WordBookPage({ enterFrom: "mine_tab" }))}
          />
          <Box height={8} color={0xfff6f6f6} />
          {this.buildMenu()}
          <Box height={88} />
        </ScrollView>
      </Column>
    );
  }

  private onScroll(offset: number): void {
    const isScrolled = offset > 0;
    if (isScrolled !== this.isScrolled) this.setState(() => (this.isScrolled = isScrolled));
  }

  private buildAmounts(): ReactNode {
    const { balance, scholarship } = this.money;
    return (
      <Row padding={{ top: 8, bottom: 20 }}>
        <AmountCell
          label="点赞"
          amount={UpvoteVideoManager.instance.upvoteVideoCount.value}
          onTap={() => this.openLikedVideos()}
        />
        <AmountCell
          label="学习币"
          amount={balance / 100}
          onTap={() => this.openWallet(BalanceViewType.balance)}
        />
        {!SettingManager.instance.reviewModeEnabled && (
          <AmountCell
            label="奖学金"
            amount={scholarship / 100}
            onTap={() => this.openWallet(BalanceViewType.scholarship)}
          />
        )}
        {this.showsPoints && (
          <AmountCell
            label="积分"
            amount={this.user?.creditPoint ?? 0}
            onTap={() => {
              const page = pages.CreditInfoPage({ enterFrom: "mine" });
              void openPageAfterLogin(page, "mine_tab");
            }}
          />
        )}
      </Row>
    );
  }

  private openLikedVideos(): void {
    log("点击跳转到点赞视频界面");
    onQZEvent("click_liked_page");
    void this.context.navigator.push(new CommonPageRoute({ page: pages.UpvoteVideoPage({}) }));
  }

  private buildLearningRecord(): ReactNode {
    return (
      <>
        <MenuRow
          title="口语学习记录"
          subtitle="查看"
          icon="learning_record"
          open={() => openPage(pages.LearningRecordPage({ enterFrom: "mine_tab" }))}
        />
        <Row padding={{ bottom: 32 }}>
          {this.buildStudyCount("练过对话", -1)}
          <Box width={1} height={25} color={pale} />
          {this.buildStudyCount("已掌握对话", 2)}
        </Row>
      </>
    );
  }

  private buildStudyCount(label: string, initStatus: number): ReactNode {
    const { studyCounts: studyCountRecord } = this;
    const open = () => void openPage(pages.PracticedTopicsPage({ studyCountRecord, initStatus }));
    return (
      <Tap flex={1} onTap={open}>
        <Column>
          <Text family="DINCondensed" weight={700} size={28}>
            {studyCountRecord?.get(String(initStatus)) ?? 0}
          </Text>
          <Text size={13} color={grey}>
            {label}
          </Text>
        </Column>
      </Tap>
    );
  }

  private buildMenu(): ReactNode {
    // A store's reviewers must not see how courses come without the store.
    const isInReview = SettingManager.instance.reviewModeEnabled;
    return (
      <>
        {this.buildCourses()}
        <MenuRow title="找朋友" icon="friend" open={() => openPage(pages.AsyncMatchPage({}))} />
        <MenuRow
          title="单词记录"
          icon="record"
          open={() => openPage(pages.WordRecordListPage({}))}
        />
        {!isInReview && <MenuRow title="兑换码" icon="exchange" open={() => this.redeem()} />}
        <MenuRow title="给Mirelo英语评分" icon="rate" open={() => this.rate()} />
        <MenuRow title="设置" icon="settings" open={() => this.openSettings()} />
        <MenuRow
          title="关于Mirelo英语"
          icon="about"
          open={() => openPage(pages.AboutAppPage({}))}
        />
      </>
    );
  }

  private buildCourses(): ReactNode {
    const courses = (this.isLogin && this.user?.boughtCourses) || [];
    const [first] = courses;
    const row = (
      <MenuRow
        title="已购课程"
        count={this.isLogin ? courses.length : this.guest.courses}
        icon="purchased"
        open={() => this.openCourses()}
      />
    );
    if (!first) return row;
    return (
      <>
        {row}
        <Box margin={{ horizontal: 15, bottom: 10 }} color={0xfffafafa}>
          <PurchasedCourseWidget
            courseInfo={first}
            backgroundColor={0xfffafafa}
            onPressed={() => {
              const page = lessonsPageOf(first, "mine_tab");
              void this.context.navigator.push(new CommonPageRoute({ page }));
            }}
          />
        </Box>
      </>
    );
  }
}

interface MenuRowProps {
  title: string;
  count?: number;
  subtitle?: string;
  icon: string;
  open: () => unknown;
}

function MenuRow(props: MenuRowProps) {
  const { title, count, subtitle = count ? "查看全部" : undefined, icon, open } = props;
  return (
    <CustomizedListTile
      height={56}
      title={count ? `${title} ${count}` : title}
      titleStyle={{ size: 16, weight: 600 }}
      subtitle={subtitle}
      subTitleStyle={{ size: 12, color: grey }}
      titleArrangementType={TitleArrangementType.leftAndRight}
      imageView={<Image name={`images/ic_mine_${icon}.png`} width={20} height={20} />}
      showAccessoryArrow
      onTap={() => {
        log(`点击 ${title}`);
        void open();
      }}
    />
  );
}
