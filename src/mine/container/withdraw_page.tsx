/*
 * Lets the learner type an amount, or take the whole balance, and cash it out. What is typed lands
 * in amountText, from which each build works out the error text and whether the button is enabled.
 * A tap runs confirm, which locks the button and calls withdraw to create an order. The answer
 * leads to an SMS code, to an identity check or straight to the payment's web page. A passed check
 * calls withdraw again, and pendingOrderId carries the order's id from one round to the next.
 */
import type { ReactNode } from "react";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { CustomizedButton } from "@/common/component/customized_button";
import { CustomizedDialog } from "@/common/component/customized_dialog";
import { CustomizedListTile } from "@/common/component/customized_list_tile";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { dark, grey, pale } from "@/common/constant/colors";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import type { CreditConfig } from "@/common/model/credit_config";
import { WebPlugin } from "@/common/plugin/web_plugin";
import { onQZEvent } from "@/common/util/applog";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { badData } from "@/common/util/http_util";
import { watchLearner } from "@/common/util/learner";
import { yuan } from "@/common/util/number_text";
import { openPage } from "@/common/util/push_page_route";
import { CustomSMSCodeDialog } from "@/mine/component/custom_sms_code_dialog";
import { showWithdrawBlockedDialog } from "@/mine/component/withdraw_blocked_dialog";
import { WithdrawManager } from "@/mine/manager/withdraw_manager";
import { loadCreditConfig } from "@/mine/util/load_credit_config";
import { cashOf, checkWithdrawAmount } from "@/mine/util/withdraw_amount";
import { Alog } from "@/packages/zr_alog/alog";
import { pages } from "@/pages";
import { afterFrame } from "@/toolkit/frame";
import { Box, Column, Hairline, Row } from "@/toolkit/layout";
import { platform } from "@/toolkit/platform";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { TextField } from "@/toolkit/text_field";
import { Timer, wait } from "@/toolkit/timer";

/**
 * A caller that already has the config passes it on, and the page then skips its own load.
 */
interface WithdrawPageArgs {
  creditConfig?: CreditConfig | undefined;
}

const tag = "withdraw";
const infoLog = (text: string) => void Alog.info(tag, text);
const errorLog = (text: string) => void Alog.error(tag, text);

/** Turns points into cash. */
export class WithdrawPage extends SafeState<WithdrawPageArgs> {
  private readonly field = new ViewKey<TextField>();
  /**
   * Read from the props once, when the page is made; getCreditConfig fills it in if the caller
   * gave none.
   */
  private creditConfig = this.props.creditConfig;
  /**
   * Written by the field's onChanged alone; withdrawAll sets the field's text and not this.
   */
  private amountText = "";
  /** Of an order that waits for a check of the learner. */
  private pendingOrderId: string | undefined;
  /** From the tap on the button until it has failed, or for good. */
  private isOrdering = false;

  protected override initState(): void {
    super.initState();
    // The sign of loading is a view, too, and none can come while another is being built.
    if (!this.creditConfig) afterFrame(() => void this.getCreditConfig());
  }

  private async getCreditConfig(): Promise<void> {
    const hideHud = QZToast.showProgressHud("加载中");
    const config = await loadCreditConfig();
    if (config) hideHud();
    this.setState(() => (this.creditConfig = config));
  }

  /**
   * Without a user the balance counts as 0 points.
   */
  private get points(): number {
    return UserAccountManager.instance.user?.creditPoint ?? 0;
  }

  private unfocusTextField(): void {
    this.field.state?.blur();
  }

  /**
   * The field gets the very text that the balance line shows, so both agree to the last digit.
   */
  private withdrawAll(all: string): void {
    infoLog("全部提现");
    if (this.field.state) this.field.state.text = all;
    this.unfocusTextField();
  }

  private async confirm(): Promise<void> {
    // The button is disabled by a rebuild, so a second tap that comes before it has to be stopped
    // here.
    if (this.isOrdering) return;
    infoLog(`点击提现，金额 = ${this.amountText}`);
    onQZEvent("click_cash_out");
    this.setState(() => (this.isOrdering = true));
    const isOrdered = await this.withdraw();
    // After a success the lock stays on, so no second order can start while the page is giving way
    // to the payment.
    if (!isOrdered) this.setState(() => (this.isOrdering = false));
  }

  /** Answers whether the payment service has taken over; the learner knows why not. */
  private async withdraw(): Promise<boolean> {
    this.unfocusTextField();
    // Taken before the request, so that the check after it notices a change of learner in between.
    const isHere = watchLearner();
    const hideHud = QZToast.showProgressHud("发起提现");
    infoLog("发起提现请求");
    // The text is in yuan and the order in hundredths. Rounding removes the error of binary
    // fractions: "19.99" times 100 gives 1998.9999999999998, which becomes 1999.
    const amount = Math.round(Number(this.amountText) * 100);
    // The id is undefined for a new order; after a passed check it names the order that waits for
    // it.
    const result = await WithdrawManager.createWithdrawOrder(amount, this.pendingOrderId);
    hideHud();
    // Whoever is signed in by now did not ask for this order, so neither its result nor its
    // failure is shown.
    if (!isHere()) return false;
    if (result.failure !== undefined) {
      this.showFailure(result.failure, result.showAsDialog);
      return false;
    }
    // The steps below need the page's state and context, so they are skipped if it closed during
    // the request.
    if (!this.mounted) return false;
    // Must be stored before the branches, because both checks come back to withdraw, which sends
    // it.
    this.pendingOrderId = result.orderId;
    // If both checks are asked for, the code comes first; the next answer decides whether the
    // identity is still wanted.
    if (result.needSMSAuth) return this.verifyBySMS();
    if (result.needIDCert) return this.certifyIdentity();
    return this.openWithdrawalPage(result.withdrawUrl);
  }

  /**
   * Shows a toast unless a dialog is asked for. The dialog is not awaited, so the button is
   * unlocked while it is still open.
   */
  private showFailure(message: string, showAsDialog = false): void {
    errorLog(`创建提现订单失败：${message}`);
    if (!showAsDialog) {
      return QZToast.showHud(message, { duration: QZToast.middleShowDuration });
    }
    void showCommonDialog({
      context: this.context,
      child: <CustomizedDialog subtext={message} singleButtonText="好的" modal />,
      barrierDismissible: false,
    });
  }

  /**
   * On iOS the web page takes this page's place in the app. Elsewhere the plugin opens it, and
   * this page closes itself a second later. A missing address or a failed opening is shown and
   * answers false, which unlocks the button.
   */
  private async openWithdrawalPage(url: string | undefined): Promise<boolean> {
    if (!url) {
      this.showFailure(badData);
      return false;
    }
    infoLog("提现订单创建成功，前往提现 h5");
    void UserAccountManager.instance.getUserBalance();
    const page = { url, title: "提现" };
    if (platform.isIOS) {
      void openPage(pages.WebViewPage(page), { replace: true });
      return true;
    }
    try {
      await WebPlugin.instance.openWebView(page);
    } catch {
      this.showFailure(badData);
      return false;
    }
    // Not a timer of the page's: that would rest while the host shows the web page.
    Timer.once(1000, () => this.context.route?.close());
    return true;
  }

  private async certifyIdentity(): Promise<boolean> {
    infoLog("need id certification");
    // Just an exact true counts as passed; any other result of the page counts as a failure.
    const isPassed = (await openPage(pages.IDCertPage({ enterFrom: "withdraw" }))) === true;
    infoLog(isPassed ? "id cert succeed" : "id cert failed");
    await wait(300);
    // Checked after the pause, as the page can close during it. A failed check leaves
    // pendingOrderId in place, so the next tap sends the same id.
    return isPassed && this.mounted && this.withdraw();
  }

  private async verifyBySMS(): Promise<boolean> {
    infoLog("需要验证码验证");
    const account = UserAccountManager.instance;
    // A number that cannot be read must not end the withdrawal, so a rejected lookup becomes an
    // empty text.
    const lastMobile = await account.getLastLoginPhoneNum().catch(() => "");
    // The last sign-in by code can have been another person's.
    const mobile = (await account.getCurrentUserPhoneNum().catch(() => "")) || lastMobile;
    // The stored area code belongs to the number of the last sign-in. If that was another number
    // with "+852", the current one gets "+86" instead.
    const areaCode = mobile === lastMobile ? await account.getLastLoginAreaCode() : "+86";
    if (!this.mounted) return false;
    infoLog("显示验证码弹窗");
    const isVerified = await showCommonDialog<boolean>({
      context: this.context,
      child: <CustomSMSCodeDialog mobile={mobile} areaCode={areaCode} />,
      barrierDismissible: false,
    });
    if (!this.mounted) return false;
    if (isVerified) {
      infoLog("验证成功，继续请求");
      return this.withdraw();
    }
    // Without a passed code the order is given up, and the next tap creates a new one.
    this.pendingOrderId = undefined;
    // Null means that the dialog was closed without a verdict, so the service is not asked about
    // further tries.
    if (isVerified === null) {
      infoLog("直接关闭验证码窗口");
      return false;
    }
    errorLog("验证失败");
    // If she may still withdraw, the page stays open for another try. Otherwise she is told so,
    // and the page closes once that dialog has ended.
    if (await WithdrawManager.checkIfCouldWithdraw()) return false;
    errorLog("今日验证错误次数已达三次，退出提现页");
    await showWithdrawBlockedDialog(this.context);
    this.context.route?.close();
    return false;
  }

  protected build(): ReactNode {
    const { canWithdraw, error } = checkWithdrawAmount(
      this.amountText,
      this.points,
      this.creditConfig,
    );
    // A tap below the app bar blurs the field. The zero minHeight lets that area shrink below its
    // content, so that the scroll view scrolls instead of growing.
    return (
      <Column height="100%" cross="stretch" color={0xffffffff}>
        <CustomizedAppBar context={this.context} title="提现" showBottomLine />
        <div style={{ flex: 1, minHeight: 0 }} onClick={() => this.unfocusTextField()}>
          <ScrollView height="100%" padding={{ bottom: this.padding.bottom }}>
            <CustomizedListTile title="提现金额" titleStyle={{ size: 16, color: dark }} />
            {this.buildAmountField()}
            <Hairline margin={{ horizontal: 15 }} color={pale} />
            <Box minHeight={44} padding={{ horizontal: 15, vertical: 12 }}>
              {this.buildBalance(error)}
            </Box>
            <Column cross="start" gap={6} padding={{ horizontal: 15, top: 12 }}>
              <Hint>1 每个账号每日可提现3次</Hint>
              <Hint>2 提现到账时间预计在2个工作日内，以实际情况为准</Hint>
            </Column>
            <Box padding={{ horizontal: 15, vertical: 32 }}>
              <CustomizedButton.mainYellowStyle
                title="确认提现"
                enabled={canWithdraw && !this.isOrdering}
                onTap={() => void this.confirm()}
              />
            </Box>
          </ScrollView>
        </div>
      </Column>
    );
  }

  private buildAmountField(): ReactNode {
    // Keeps a tap in this row from reaching the area around it, whose handler would take the focus
    // away again.
    return (
      <div onClick={(event) => event.stopPropagation()}>
        <Row height={64} gap={8} padding={{ horizontal: 15 }}>
          <Text size={32} weight={600} color={dark}>
            ¥
          </Text>
          <Box flex={1}>
            <TextField
              viewKey={this.field}
              label="提现金额"
              keyboard="decimal"
              family="DINCondensed"
              size={36}
              weight={700}
              color={dark}
              onChanged={(text) => this.setState(() => (this.amountText = text))}
            />
          </Box>
        </Row>
      </div>
    );
  }

  private buildBalance(error: string | undefined): ReactNode {
    // An error takes the place of the balance, and with it of the link that fills in the whole
    // amount.
    if (error) {
      return (
        <Text size={14} color={0xfff5222d}>
          {error}
        </Text>
      );
    }
    // Points cannot be turned into cash before the config is there, so the line stays empty until
    // then.
    if (!this.creditConfig) return null;
    const all = yuan(cashOf(this.points, this.creditConfig));
    return (
      <Row>
        <Text size={14} color={grey}>{`全部金额¥${all}，`}</Text>
        <Tap onTap={() => this.withdrawAll(all)}>
          <Text size={14} color={0xff2a4dff}>
            全部提取
          </Text>
        </Tap>
      </Row>
    );
  }
}

function Hint({ children }: { children: string }) {
  return (
    <Text size={12} color={grey}>
      {children}
    </Text>
  );
}
