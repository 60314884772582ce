import type { ReactNode } from "react";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { CustomizedListTile } from "@/common/component/customized_list_tile";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { storeReviewUrl } from "@/common/constant/store_pages";
import { SettingManager } from "@/common/manager/setting_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import type { User } from "@/common/model/user";
import { URLLauncherPlugin } from "@/common/plugin/url_launcher_plugin";
import { checkAccountIsBlocked } from "@/common/util/login_guards";
import { NotificationCenter } from "@/common/util/notification_center";
import { openPage, tryLogin } from "@/common/util/push_page_route";
import { CommonPageRoute } from "@/main/component/common_route";
import { AmountCell } from "@/mine/component/amount_cell";
import { MineHeader } from "@/mine/component/mine_header";
import { WriteFeedbackActionButton } from "@/mine/container/write_feedback_page";
import { Alog } from "@/packages/zr_alog/alog";
import { pages } from "@/pages";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import { platform } from "@/toolkit/platform";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";

const log = (text: string) => void Alog.info("MyTabPage", text);

/** The learner's own corner of the app. */
export class MyTabPage extends SafeState {
  private readonly list = new ViewKey<ScrollView>();
  private isLogin = UserAccountManager.instance.isLogin;
  private user: User | null = UserAccountManager.instance.user;
  /** What somebody has who is not signed in, in fen. */
  private guest = { balance: 0, scholarship: 0 };
  private isScrolled = false;

  protected override initState(): void {
    super.initState();
    const center = NotificationCenter.instance;
    const fetchBalance = () => this.fetchBalance();
    center.addObserverWithName(this, "balanceChangeWhenNotLogin", fetchBalance);
    center.addObserverWithName(this, "buyOrRedeemCourse", fetchBalance);
    void this.followAccount();
  }

  private async followAccount(): Promise<void> {
    const account = UserAccountManager.instance;
    await account.loginStatusReady.promise;
    if (!this.mounted) return;
    if (account.isLogin) void account.getUserProfile();
    this.fetchBalance();
    this.readAccount();
    const center = NotificationCenter.instance;
    center.addObserverWithName(this, "accountInfoChange", () => this.readAccount());
    this.observeLoginStatusChange((isLogin) => {
      this.readAccount();
      if (!isLogin) this.fetchBalance();
      this.createTimerBindingState(isLogin ? 1000 : 0, () =>
        center.postNotificationWithName("updateLearningRecord", {
          data: { login_status_change: true },
        }),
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

  private fetchBalance(): void {
    const take = (balance: number, scholarship: number) =>
      this.setState(() => (this.guest = { balance, scholarship }));
    void UserAccountManager.instance.getUserBalance({
      successCallback: take,
      failureCallback: () => take(0, 0),
    });
  }

  /** The learner has chosen the tab. */
  widgetWillAppear(): void {
    const account = UserAccountManager.instance;
    void account.isLoginAsync().then(
      () => this.readAccount(),
      () => this.setState(() => (this.isLogin = false)),
    );
  }

  private openProfile(): void {
    if (!this.isLogin) {
      log("前往登录界面");
      void tryLogin("mine_login");
      return;
    }
    log("点击跳转到用户信息界面");
    if (checkAccountIsBlocked()) return;
    const page = pages.ProfilePage({ enterFrom: "mine" });
    void this.context.navigator.push(new CommonPageRoute({ page }));
  }

  private async redeem(): Promise<void> {
    if (!(await tryLogin("redeem_page")) || !this.mounted) return;
    const page = pages.RedeemPage({ enterFrom: "mine_tab" });
    void this.context.navigator.push(new CommonPageRoute({ page, name: "/redeemPage" }));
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
    if ((await openPage(pages.SettingsPage({}))) === true) this.list.state?.jumpTo(0);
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
    const { balance = 0, scholarship = 0 } = this.isLogin ? (this.user ?? {}) : this.guest;
    return (
      <Row padding={{ top: 8, bottom: 20 }}>
        <AmountCell label="学习币" amount={balance / 100} />
        {!SettingManager.instance.reviewModeEnabled && (
          <AmountCell label="奖学金" amount={scholarship / 100} />
        )}
      </Row>
    );
  }

  private buildMenu(): ReactNode {
    const rows: [title: string, icon: string, open: () => unknown][] = [
      ["兑换码", "exchange", () => this.redeem()],
      ["给Mirelo英语评分", "rate", () => this.rate()],
      ["设置", "settings", () => this.openSettings()],
      ["关于Mirelo英语", "about", () => openPage(pages.AboutAppPage({}))],
    ];
    // A store's reviewers must not see how courses come without the store.
    const shown = SettingManager.instance.reviewModeEnabled ? rows.slice(1) : rows;
    return shown.map(([title, icon, open]) => (
      <CustomizedListTile
        key={title}
        height={56}
        title={title}
        titleStyle={{ size: 16, weight: 600 }}
        imageView={<Image name={`images/ic_mine_${icon}.png`} width={20} height={20} />}
        showAccessoryArrow
        onTap={() => {
          log(`点击 ${title}`);
          void open();
        }}
      />
    ));
  }
}
