/*
 * Lets the learner change app settings, reach the certification page and sign out, and gives
 * testers some extra tools. The values of the switches live in AppSettingManager, and the page
 * itself keeps only what decides which rows appear: the channel, the iOS version, the right to
 * withdraw and the certification. These are asked for when the page starts and arrive one by one
 * through setState, so the first build shows the plain rows and the others join later. A switch
 * writes through updateSettings, in some cases with a question or a permission check around it.
 */
import type { ReactNode } from "react";
import { CommonPageRoute } from "@/common/component/common_route";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { CustomizedButton, SimpleButton } from "@/common/component/customized_button";
import { CustomizedDialog } from "@/common/component/customized_dialog";
import { CustomizedListTile, TitleArrangementType } from "@/common/component/customized_list_tile";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { grey } from "@/common/constant/colors";
import {
  AppSettingManager,
  showDisableClipboardDetectDialog,
} from "@/common/manager/app_setting_manager";
import { SettingManager } from "@/common/manager/setting_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { ClientAbTestHelper } from "@/common/util/client_ab_test_helper";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { NotificationCenter } from "@/common/util/notification_center";
import { openPage } from "@/common/util/push_page_route";
import { TabAtMachineChoice } from "@/mine/component/tab_at_machine_choice";
import type { CertAuthInfo } from "@/mine/model/cert_auth_status";
import { getIDCertAuthInfo } from "@/mine/util/cert_http_util";
import { signOut } from "@/mine/util/sign_out";
import { uploadLogOfDay } from "@/mine/util/upload_log";
import { Alog } from "@/packages/zr_alog/alog";
import { pages } from "@/pages";
import { Column } from "@/toolkit/layout";
import type { PageView } from "@/toolkit/page";
import { platform } from "@/toolkit/platform";
import { ScrollView } from "@/toolkit/scroll_view";
import type { Subscription } from "@/toolkit/stream";
import { Text } from "@/toolkit/text";
import { joinHeroPageByMockData, openHeroPageByMockData } from "@/word/util/open_mock_hero_page";

/**
 * Serves both as the label of the dialog's right button and as the result that logout compares
 * with, so the two can't drift apart.
 */
const confirm = "确认";
const log = (text: string) => void Alog.info("SettingsPage", text);
const nameOf = (isOn: boolean) => (isOn ? "on" : "off");

/** The learner's switches, and the way out, which closes the page with true. */
export class SettingsPage extends SafeState {
  /**
   * True only for the channel "local_test"; it brings out the debugging button, the mock pages,
   * the log upload and the tab choice.
   */
  private isLocalTest = false;
  private isIOS14 = false;
  /**
   * Undefined until the first successful fetch; the tile then has no subtitle, and the
   * certification page is opened without the information.
   */
  private cert: CertAuthInfo | undefined;
  private lifecycle: Subscription | undefined;
  /**
   * Kept as a field, and not read in build, so that readAccount can tell when the right is newly
   * gained.
   */
  private canWithdraw = false;

  /**
   * All three must hold: no review mode, detection enabled in SettingManager, and a phone that
   * answered yes to isIOS14. Until that answer comes the row stays hidden.
   */
  private get showsClipboard(): boolean {
    const { reviewModeEnabled, clipboardDetectEnable } = SettingManager.instance;
    return !reviewModeEnabled && clipboardDetectEnable && this.isIOS14;
  }

  /**
   * Nothing here is awaited, so a slow answer delays only its own row and not the page.
   */
  protected override initState(): void {
    super.initState();
    void AppSettingManager.instance.getSettings({ fetchRemote: true });
    void this.readChannel();
    void DevicePlugin.instance.isIOS14().then((isIOS14) => {
      this.setState(() => (this.isIOS14 = isIOS14));
    });
    // Push permission can change while the app is in the background. The settings are read again
    // on return, this time without asking for the remote ones.
    this.lifecycle = platform.lifecycleChanges.listen((state) => {
      // The learner may come back from the phone's settings.
      if (state === "resumed") void AppSettingManager.instance.getSettings();
    });
    // Read once for a profile that is already there; the observer below covers one that comes or
    // changes later.
    this.readAccount();
    const events = NotificationCenter.instance;
    this.own(events.addObserverForName("accountInfoChange", () => this.readAccount()));
  }

  protected override dispose(): void {
    this.lifecycle?.cancel();
    super.dispose();
  }

  /** The profile may come after the page. */
  private readAccount(): void {
    // Must be taken before setState overwrites the field. Going from false to true fetches the
    // certification; a further account change that leaves it true does not fetch again. The check
    // below counts on setState running its callback at once.
    const couldWithdraw = this.canWithdraw;
    this.setState(() => (this.canWithdraw = UserAccountManager.instance.curUserCanWithdraw));
    if (this.canWithdraw && !couldWithdraw) void this.fetchCert();
  }

  /**
   * The stored choice is loaded before the flag is set, because the flag is what makes the tab
   * choice appear. In the other order the tester could see a value that is not the stored one.
   */
  private async readChannel(): Promise<void> {
    const name = await DevicePlugin.instance.getChannelName();
    // The tester's choice shows as it is stored.
    await ClientAbTestHelper.instance.loadData();
    this.setState(() => (this.isLocalTest = name === "local_test"));
  }

  /**
   * The wish is saved first, whatever the phone permits. Only switching on goes further and looks
   * at the permission, opening the phone's settings if it is missing.
   */
  private async switchPush(isOn: boolean): Promise<void> {
    log(`推送消息Switch: ${nameOf(isOn)}`);
    void AppSettingManager.instance.updateSettings({ enablePushNotification: isOn });
    if (!isOn) return;
    // A failed query counts as "not permitted", so the learner is led to the phone's settings then
    // too.
    const isPermitted = await DevicePlugin.instance.isNotificationEnabled().catch(() => false);
    if (!isPermitted) void DevicePlugin.instance.gotoNotificationSetting();
  }

  private switchAutoPlay(isOn: boolean): void {
    log(`非 WiFi 下自动播放Switch: ${nameOf(isOn)}`);
    void AppSettingManager.instance.updateSettings({ autoPlayViaWWAN: isOn });
  }

  /**
   * Only switching off asks for confirmation. If the learner declines, nothing is updated and the
   * switch keeps its value.
   */
  private async switchClipboard(isOn: boolean): Promise<void> {
    if (!isOn && !(await showDisableClipboardDetectDialog())) return;
    void AppSettingManager.instance.updateSettings({ clipboardDetectEnable: isOn });
  }

  /**
   * A string in place of the information means there is no certification to show; whatever was
   * fetched before then stays.
   */
  private async fetchCert(): Promise<void> {
    const cert = await getIDCertAuthInfo();
    if (typeof cert !== "string") this.setState(() => (this.cert = cert));
  }

  /**
   * Waits until the certification page is left and fetches again, since the state may have changed
   * there.
   */
  private async openCert(): Promise<void> {
    const page = pages.IDCertPage({ enterFrom: "mine", certAuthInfo: this.cert });
    await openPage(page);
    void this.fetchCert();
  }

  private async uploadLog(): Promise<void> {
    QZToast.showProgressHud("日志上传中...");
    // An upload that throws is treated like one that reports false, so the learner gets a closing
    // message either way.
    const isDone = await uploadLogOfDay("用户主动上传").catch(() => false);
    QZToast.showToast(isDone ? "日志上传成功" : "日志上传失败，请重试");
  }

  /**
   * Any dialog result other than the confirm label, such as the cancel label, ends here without
   * effect. After the confirmation the page closes with true whether or not signOut succeeded; a
   * failure is told by a toast that outlives the page.
   */
  private async logout(): Promise<void> {
    const { context } = this;
    const child = <CustomizedDialog subtext="确认要退出登录吗" left="取消" right={confirm} />;
    if ((await showCommonDialog<string>({ context, child })) !== confirm) return;
    if (!(await signOut("退出登录中..."))) QZToast.showToast("退出登录失败，请重试");
    // The awaits above leave time for the page to go away by itself, so it closes its route only
    // while still mounted.
    if (this.mounted) context.route?.close(true);
  }

  /**
   * A setting that has no value yet shows as off. The tab choice is built for everyone and told
   * through isShown whether to appear, unlike the other tester rows, which are left out.
   */
  protected build(): ReactNode {
    const settings = AppSettingManager.instance;
    const debug = (
      <SimpleButton
        padding={{ horizontal: 15 }}
        onPressed={() => this.openTestPage(pages.AdvancedSettingsPage({}))}
      >
        <Text size={14}>高级调试</Text>
      </SimpleButton>
    );
    return (
      <Column height="100%" cross="stretch" color={0xffffffff}>
        <CustomizedAppBar context={this.context} title="设置" actions={this.isLocalTest && debug} />
        <ScrollView flex={1}>
          <CustomizedListTile.switchTile
            title="推送消息设置"
            value={settings.enablePushNotification ?? false}
            onChanged={(isOn) => void this.switchPush(isOn)}
          />
          <CustomizedListTile.switchTile
            title="非 WiFi 下自动播放"
            value={settings.autoPlayViaWWAN ?? false}
            onChanged={(isOn) => this.switchAutoPlay(isOn)}
          />
          {this.showsClipboard && (
            <CustomizedListTile.switchTile
              title="剪贴板检测"
              value={settings.isClipboardOpen ?? false}
              onChanged={(isOn) => void this.switchClipboard(isOn)}
            />
          )}
          {this.canWithdraw && this.buildCertTile()}
          {this.isLocalTest && (
            <>
              <CustomizedListTile title="开始一场vuva活动" onTap={openHeroPageByMockData} />
              <CustomizedListTile title="中途进入vuva活动" onTap={joinHeroPageByMockData} />
              <CustomizedListTile
                title="IM调试"
                onTap={() => this.openTestPage(pages.IMMockPage({}))}
              />
            </>
          )}
          <TabAtMachineChoice isShown={this.isLocalTest} onChanged={this.updateUI} />
        </ScrollView>
        {this.buildButtons()}
      </Column>
    );
  }

  /**
   * Pushes a route on the page's own navigator and does not go through openPage, as the
   * certification page does.
   */
  private openTestPage(page: PageView): void {
    void this.context.navigator.push(new CommonPageRoute({ page }));
  }

  /**
   * The subtitle has three states: none while the information is unknown, then certified or not
   * certified.
   */
  private buildCertTile(): ReactNode {
    const { cert } = this;
    return (
      <CustomizedListTile
        title="实名认证"
        subtitle={cert && (cert.isCertified ? "已认证" : "未认证")}
        subTitleStyle={{ size: 14, color: grey }}
        titleArrangementType={TitleArrangementType.leftAndRight}
        showAccessoryArrow
        onTap={() => void this.openCert()}
      />
    );
  }

  /**
   * Signed out, the sign-out button is missing and the space below grows from 30 to 100.
   */
  private buildButtons(): ReactNode {
    const { isLogin } = UserAccountManager.instance;
    return (
      <Column gap={20} cross="stretch" padding={{ horizontal: 15, bottom: isLogin ? 30 : 100 }}>
        {this.isLocalTest && (
          <CustomizedButton.mainYellowStyle title="上传日志" onTap={() => void this.uploadLog()} />
        )}
        {isLogin && (
          <CustomizedButton.mainYellowStyle title="退出登录" onTap={() => void this.logout()} />
        )}
      </Column>
    );
  }
}
