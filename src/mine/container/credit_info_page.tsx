import type { ReactNode } from "react";
import { ChatPlanManager } from "@/chat/manager/chat_plan_manager";
import { RTCConfigManager } from "@/chat/manager/rtc_config_manager";
import { openVideoChatPage } from "@/chat/util/chat_tools";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { CustomizedButton, SimpleButton } from "@/common/component/customized_button";
import { CustomizedDialog } from "@/common/component/customized_dialog";
import { CustomizedProgressIndicator } from "@/common/component/customized_progress_indicator";
import { StatusView } from "@/common/component/loaded_view";
import { ObserveVisibilityState } from "@/common/component/observe_visibility_state";
import { QZToast } from "@/common/component/toast";
import { dark, yellow } from "@/common/constant/colors";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import type { CreditConfig } from "@/common/model/credit_config";
import { onQZEvent } from "@/common/util/applog";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { watchLearner } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { yuan } from "@/common/util/number_text";
import type { PageStatus } from "@/common/util/page_status";
import { openPage } from "@/common/util/push_page_route";
import { CreditRewardCard } from "@/mine/component/credit_reward_card";
import { showWithdrawBlockedDialog } from "@/mine/component/withdraw_blocked_dialog";
import { WithdrawManager } from "@/mine/manager/withdraw_manager";
import type { CreditInfo } from "@/mine/model/credit_info";
import { creditExchangeScholarship, getCreditInfo } from "@/mine/util/credit_http_util";
import { loadCreditConfig } from "@/mine/util/load_credit_config";
import { cashOf } from "@/mine/util/withdraw_amount";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { pages } from "@/pages";
import { Image } from "@/toolkit/image";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";
import { Span, Text } from "@/toolkit/text";

interface CreditInfoPageArgs {
  enterFrom: string;
}

/** The learner's points, and what they can become. */
export class CreditInfoPage extends ObserveVisibilityState<CreditInfoPageArgs> {
  private status: PageStatus = "loading";
  /** Until there is an answer; trying again changes nothing on screen. */
  private hasFailed = false;
  private creditInfo: CreditInfo | undefined;
  private creditConfig: CreditConfig | undefined;
  private isAtTop = true;
  private isExchanging = false;

  protected override initState(): void {
    super.initState();
    onQZEvent("my_score", { extMap: { enter_from: this.props.enterFrom } });
    void this.loadInfo();
    void loadCreditConfig().then((config) => this.setState(() => (this.creditConfig = config)));
    void UserAccountManager.instance.getUserProfile();
    const center = NotificationCenter.instance;
    center.addObserverWithName(this, "accountInfoChange", this.updateUI);
    center.addObserverWithName(this, "chatPlanChanged", this.updateUI);
    // An exchange may have gone through although its answer was lost.
    this.whenNetworkConnected(() => void UserAccountManager.instance.getUserBalance());
  }

  override didPopNext(): void {
    super.didPopNext();
    void this.loadInfo();
  }

  /** A withdrawal ends on a web page, which may have taken the points. */
  protected override onVisibilityChangeOnlyObservePage(isVisible: boolean): void {
    if (isVisible && this.creditInfo) void UserAccountManager.instance.getUserBalance();
  }

  /** The page does so by itself as well, and says nothing when it fails again. */
  private async tryAgain(): Promise<void> {
    this.setState(() => (this.status = "loading"));
    void this.loadInfo();
    const config = await RTCConfigManager.instance.getRtcConfig();
    this.setState(() => (this.creditConfig = config?.creditConfig));
  }

  private async loadInfo(): Promise<void> {
    const info = await getCreditInfo();
    this.setState(() => {
      if (typeof info !== "string") this.creditInfo = info;
      this.hasFailed = !this.creditInfo;
      this.status = this.hasFailed ? "error" : "success";
    });
  }

  private get points(): number {
    return UserAccountManager.instance.user?.creditPoint ?? 0;
  }

  private get canWithdraw(): boolean {
    const isOn = this.creditConfig?.withdrawSwitch ?? false;
    return isOn && UserAccountManager.instance.curUserCanWithdraw;
  }

  private get cash(): number {
    return cashOf(this.points, this.creditConfig);
  }

  /** In whole yuan. */
  private get threshold(): number {
    return Math.trunc((this.creditConfig?.withdrawThreshold ?? 0) / 100);
  }

  private get reachesThreshold(): boolean {
    const threshold = this.creditConfig?.withdrawThreshold;
    return threshold !== undefined && this.cash >= threshold;
  }

  private async withdraw(): Promise<void> {
    if (!this.reachesThreshold) return QZToast.showToast(`满${this.threshold}即可提现`);
    const mayWithdraw = await WithdrawManager.checkIfCouldWithdraw();
    if (!this.mounted) return;
    if (!mayWithdraw) return void showWithdrawBlockedDialog(this.context);
    onQZEvent("score_action", { extMap: { type: "withdraw" } });
    void openPage(pages.WithdrawPage({ creditConfig: this.creditConfig }));
  }

  private async exchange(ratio: number): Promise<void> {
    if (this.isExchanging) return;
    this.isExchanging = true;
    onQZEvent("score_action", { extMap: { type: "scholarship" } });
    await (this.points > 0 ? this.exchangeAll(ratio) : this.explainPoints());
    this.isExchanging = false;
  }

  private async exchangeAll(ratio: number): Promise<void> {
    const { points } = this;
    const worth = yuan(points * ratio);
    const confirm = "确认兑换";
    const answer = await showCommonDialog({
      context: this.context,
      forceShow: true,
      child: (
        <CustomizedDialog
          text="积分全部兑换奖学金"
          subtext={`当前积分 ${points}分，可全部兑换为奖学金 ¥${worth}`}
          left="暂不兑换"
          right={confirm}
        />
      ),
    });
    if (answer !== confirm) return;
    const isHere = watchLearner();
    const hideHud = QZToast.showProgressHud("兑换中");
    const scholarship = await creditExchangeScholarship();
    if (!isHere()) return hideHud();
    if (typeof scholarship === "string") return QZToast.showToast(scholarship);
    QZToast.showToast(`成功兑换奖学金¥${yuan(scholarship)}`);
    this.setState(() => (this.status = "loading"));
    void UserAccountManager.instance.getUserBalance();
    void this.loadInfo();
  }

  private async explainPoints(): Promise<void> {
    const goOn = "好的";
    const answer = await showCommonDialog({
      context: this.context,
      child: (
        <CustomizedDialog
          text="积分不足"
          subtext="闪聊可获取积分，快去闪聊吧"
          left="取消"
          right={goOn}
          barrierDismissible={false}
        />
      ),
      barrierDismissible: false,
    });
    if (answer === goOn && this.mounted) this.gotoVideoChatPage();
  }

  private gotoVideoChatPage(): void {
    if (this.props.enterFrom === "video_chat") this.context.route?.close();
    else void openVideoChatPage({ enterFrom: "score" });
  }

  protected build(): ReactNode {
    return (
      <Stack height="100%" color={0xffffffff}>
        <ScrollView height="100%" onScroll={(offset) => this.onScroll(offset)}>
          {this.buildAmountArea()}
          {this.buildRules()}
          <Box height={this.padding.bottom} />
        </ScrollView>
        <Box left={0} right={0} top={0}>
          <CustomizedAppBar
            context={this.context}
            title="我的积分"
            backgroundColor={this.isAtTop ? 0x00fde234 : yellow}
            actions={
              <SimpleButton
                height="100%"
                padding={{ horizontal: 15 }}
                onPressed={() => void openPage(pages.CreditDetailContainerPage({}))}
              >
                <Text size={17} color={dark}>
                  明细
                </Text>
              </SimpleButton>
            }
          />
        </Box>
      </Stack>
    );
  }

  private onScroll(offset: number): void {
    const isAtTop = offset <= 0;
    if (isAtTop !== this.isAtTop) this.setState(() => (this.isAtTop = isAtTop));
  }

  private buildAmountArea(): ReactNode {
    const { canWithdraw } = this;
    const top = this.padding.top + 44;
    const picture = canWithdraw ? "withdraw" : "normal";
    return (
      <Stack color={yellow}>
        <Box right={0} top={canWithdraw ? top - 8 : top + 7}>
          <Image name={`images/credit/ic_credit_background_${picture}.png`} height={187} />
        </Box>
        <Column
          cross="stretch"
          padding={{ horizontal: 20, top: top + 4, bottom: canWithdraw ? 70 : 76 }}
        >
          <Row main="between">
            {this.buildPoints()}
            {!canWithdraw && <Box margin={{ bottom: 8 }}>{this.buildExchangeButton()}</Box>}
          </Row>
          <Box height={22} margin={{ top: 8, bottom: 22 }}>
            {this.buildToday()}
          </Box>
          {canWithdraw && (
            <Row gap={12}>
              {this.buildWithdrawButton()}
              {this.buildExchangeButton()}
            </Row>
          )}
        </Column>
        <Box left={16} right={16} bottom={-49}>
          <CreditRewardCard
            levels={this.creditInfo?.dailyInfo?.targets ?? []}
            placeholder={!this.hasFailed && <CustomizedProgressIndicator progressColor={yellow} />}
            onChat={() => this.gotoVideoChatPage()}
          />
        </Box>
      </Stack>
    );
  }

  private buildPoints(): ReactNode {
    return (
      <Column cross="start">
        <Text size={14} color={dark}>
          当前积分
        </Text>
        <Text family="DINCondensed" weight={700} size={48} color={dark} maxLines={1}>
          {this.points}
          <Span size={24}>分</Span>
          {this.canWithdraw && (
            <Span size={14} weight={400}>{`（折现 ${yuan(this.cash)}元）`}</Span>
          )}
        </Text>
      </Column>
    );
  }

  private buildToday(): ReactNode {
    if (this.creditInfo) {
      const { bonusPoint = 0 } = this.creditInfo.dailyInfo ?? {};
      const { todayCount } = ChatPlanManager.instance;
      return (
        <Row gap={20}>
          <Text size={14} color={dark}>{`今日闪聊  ${todayCount}次`}</Text>
          <Text size={14} color={dark}>{`今日积分  ${bonusPoint}分`}</Text>
        </Row>
      );
    }
    if (this.hasFailed) return null;
    return <CustomizedProgressIndicator size={20} progressColor={0xffffffff} />;
  }

  private buildExchangeButton(): ReactNode {
    const ratio = this.creditConfig?.scholarshipRatio;
    if (ratio === undefined) return null;
    return (
      <CustomizedButton.mainWhiteStyle
        width={144}
        height={48}
        title="兑换奖学金"
        onTap={() => void this.exchange(ratio)}
      />
    );
  }

  private buildWithdrawButton(): ReactNode {
    return (
      <CustomizedButton.mainWhiteStyle
        width={144}
        height={48}
        title={this.reachesThreshold ? "立即提现" : `满¥${this.threshold}提现`}
        enabled={this.reachesThreshold}
        alwaysTouchable
        onTap={() => void this.withdraw()}
      />
    );
  }

  private buildRules(): ReactNode {
    return (
      <Box height={this.status === "success" ? undefined : 400}>
        <StatusView
          status={this.status}
          load={() => void this.tryAgain()}
          build={() => (
            <Box padding={{ top: 80 }}>
              {this.creditInfo?.attach.map((url) => (
                <AdvancedImage key={url} url={url} width="100%" fit="contain" />
              ))}
            </Box>
          )}
        />
      </Box>
    );
  }
}
