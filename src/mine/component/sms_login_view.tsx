/*
 * Takes a phone number and a code, has the code sent, and signs the learner in with both. The
 * change handlers copy what is typed into phoneText and code, and the getters judge from these
 * what is allowed next. The sign-in starts from the button, or once by itself when the last digit
 * or the tick completes the form. The countdown holds back a second sending, and isBusy a second
 * sign-in.
 */
import type { ReactNode } from "react";
import { ArrowBubble } from "@/common/component/arrow_bubble";
import { CommonPageRoute } from "@/common/component/common_route";
import { CountingDownWidget } from "@/common/component/counting_down_widget";
import { QZToast } from "@/common/component/toast";
import { dark, grey, light, yellow } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { hosts } from "@/common/constant/hosts";
import { monitorLoginResult } from "@/common/manager/gauntry_monitor_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import {
  type AccountOperationResponse,
  AccountOperationResult,
} from "@/common/model/account_operation_response";
import { onQZEvent } from "@/common/util/applog";
import {
  AgreementBox,
  LoginButton,
  LoginTitleBar,
  LoginView,
  type LoginViewProps,
  TermsLink,
  tipText,
} from "@/mine/component/login_parts";
import { Alog } from "@/packages/zr_alog/alog";
import { pages } from "@/pages";
import { Image } from "@/toolkit/image";
import { Box, Column, Hairline, Row, Stack } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { TextField } from "@/toolkit/text_field";
import { textOf } from "@/toolkit/text_of";
import { AnswerWrongEffect } from "@/word/component/answer_wrong_effect";

interface SMSLoginViewProps extends LoginViewProps {
  /** How the view was come to, for the statistics. */
  type: "normal" | "new_login_fail";
}

const home = "+86";
/**
 * Both the limit of the code field and the length that counts as complete, so the two cannot drift
 * apart.
 */
const codeLength = 4;
const lineColor = 0xffdedede;

const log = (text: string) => void Alog.info("LoginPage", text);
const logError = (text: string) => void Alog.error("LoginPage", text);

/** Signs in with a code that is sent to the learner's phone. */
export class SMSLoginView extends LoginView<SMSLoginViewProps> {
  private readonly phoneField = new ViewKey<TextField>();
  private readonly codeField = new ViewKey<TextField>();
  private areaCode = home;
  private phoneText = "";
  private code = "";
  /**
   * The last full home number that passed. It keeps the focus from jumping to the code again when
   * the same number is completed twice.
   */
  private completedPhone = "";
  private hasPhoneFocus = false;
  /**
   * Drives the error line. checkPhone sets or clears it, and a newly chosen area clears it.
   */
  private isPhoneWrong = false;
  private isCountingDown = false;
  /**
   * Only changes the words on the button, and stays true once the first countdown has ended.
   */
  private hasCounted = false;
  /**
   * True from the end of a countdown until the phone text changes.
   */
  private mayResend = false;
  private isAgreed = false;
  private isTipShown = false;
  private hasSignedInByItself = false;
  private isSignedIn = false;

  /** Blanks may stand between the digits. */
  private get phoneNum(): string {
    // "123 4567 8901" becomes eleven digits without a gap, which is the form that is checked and
    // sent.
    return this.phoneText.replaceAll(" ", "");
  }

  private get isPhoneValid(): boolean {
    // A home number needs exactly eleven digits: ten fail, and so does a letter among them. For
    // other areas anything that is not blank will do.
    return this.areaCode === home ? /^[0-9]{11}$/.test(this.phoneNum) : this.phoneNum !== "";
  }

  private get canSend(): boolean {
    const isReady = this.areaCode === home ? this.isPhoneValid : this.phoneText !== "";
    // After a countdown this is true whatever the number looks like. sendCode still runs
    // checkPhone, so a bad number then gets the error line and no code.
    return isReady || this.mayResend;
  }

  private get isComplete(): boolean {
    return this.isPhoneValid && this.code.length === codeLength;
  }

  protected override initState(): void {
    super.initState();
    // Not waited for: the view is drawn with the home area and an empty field, and is filled in
    // when the answers come.
    void this.restorePhone();
    this.report("auth_login_show");
  }

  protected override dispose(): void {
    UserAccountManager.instance.releaseLoginCallback();
    // A close is reported only for a page that is left without a sign-in.
    if (!this.isSignedIn) this.report("auth_login_close");
    super.dispose();
  }

  /**
   * The details are spread last, so a key of the same name there would win over the common ones.
   */
  private report(event: string, details: object = {}): void {
    const { enterFrom, type } = this.props;
    onQZEvent(event, { extMap: { enter_from: enterFrom, type, ...details } });
  }

  private async restorePhone(): Promise<void> {
    const account = UserAccountManager.instance;
    const areaCode = await account.getLastLoginAreaCode();
    // A number that cannot be read counts as none, and the learner starts with an empty field.
    const phone = await account.getLastLoginPhoneNum().catch(() => "");
    // Whoever has begun to type goes on undisturbed.
    if (!this.mounted || this.phoneText !== "") return;
    // The area comes before the number, since the rule for a valid number depends on it.
    this.setState(() => (this.areaCode = areaCode));
    if (phone && this.phoneField.state) this.phoneField.state.text = phone;
    // With a number in place the learner can go straight to the code; without one the cursor waits
    // in the phone field.
    (phone ? this.codeField : this.phoneField).state?.focus();
  }

  /**
   * Changing the number ends the right to resend, because a code for another number is a new
   * sending.
   */
  private onPhoneChanged(text: string): void {
    this.setState(() => {
      this.phoneText = text;
      this.mayResend = false;
    });
    const { phoneNum } = this;
    // Only home numbers have a known full length, so only they are checked while typing. Others
    // wait until the code is complete or a button is pressed.
    if (this.areaCode !== home || phoneNum.length !== 11) return;
    // Eleven signs are not yet eleven digits: "1234567890#" gets this far and brings up the error
    // line.
    if (!this.checkPhone()) return log("phone num is invalid");
    log("phone num is valid");
    // The comparison has to come before the next line, which would make the two numbers equal.
    if (phoneNum !== this.completedPhone) this.codeField.state?.focus();
    this.completedPhone = phoneNum;
  }

  private onCodeChanged(code: string): void {
    this.setState(() => (this.code = code));
    // The length is tested first, so a wrong phone number is not pointed out at each digit of the
    // code.
    if (code.length !== codeLength || !this.checkPhone()) return;
    log("verify code is valid");
    // With the tick, the first complete code signs in. Without it, the tip asks for the tick. With
    // the tick and an automatic attempt already spent, nothing happens and the button is left to
    // the learner.
    if (this.isAgreed && !this.hasSignedInByItself) this.signInByItself();
    else if (!this.isAgreed) this.setState(() => (this.isTipShown = true));
  }

  /**
   * More than a question: it also shows or clears the error line. Use isPhoneValid where the view
   * must not change, as the getters do.
   */
  private checkPhone(): boolean {
    this.setState(() => (this.isPhoneWrong = !this.isPhoneValid));
    return this.isPhoneValid;
  }

  private toggleAgreement(): void {
    this.setState(() => {
      this.isAgreed = !this.isAgreed;
      this.isTipShown = false;
    });
    // Covers the learner who ticks last: eleven digits, four for the code, then the tick, and the
    // sign-in starts. Taking the tick away only clears the tip.
    if (this.isAgreed && this.isComplete && !this.hasSignedInByItself) this.signInByItself();
  }

  /** Once for each page: after a failure the learner decides. */
  private signInByItself(): void {
    // Set before the attempt and not reset after a refusal, so correcting the code does not send
    // it off again unasked.
    this.hasSignedInByItself = true;
    void this.signIn();
  }

  private async sendCode(): Promise<void> {
    // checkPhone stands last because it may draw the error line, which a tap during the countdown
    // should not do.
    if (this.isCountingDown || !this.canSend || !this.checkPhone()) return;
    // Starts before the request, so a second tap cannot send another code while the first is under
    // way. A failed sending does not stop it.
    this.setState(() => (this.isCountingDown = true));
    this.phoneField.state?.blur();
    log("click send auth code button");
    const { enterFrom } = this.props;
    const response = await UserAccountManager.instance
      .sendAuthCode({
        forLogin: true,
        areaCode: this.areaCode,
        phoneNum: this.phoneNum,
        isFirstTimeSendCode: true,
        enterFrom,
        onShowVerifyView: () => this.leaveFields(),
      })
      .catch((error: unknown) => failureOf(error));
    // A rejected call has already been turned into a response, so this one test covers it as well.
    const isSent = response.code === AccountOperationResult.success;
    if (isSent) {
      log("send auth code success");
    } else {
      logError(`send auth code fail:${response.errorMsg}`);
      showFailure(response);
    }
    const result = isSent ? "success" : "fail";
    onQZEvent("send_msg", { extMap: { result, enter_from: enterFrom } });
  }

  /**
   * Used before signing in, and handed to the code sending as the callback for its verify view.
   */
  private leaveFields(): void {
    this.phoneField.state?.blur();
    this.codeField.state?.blur();
  }

  private async signIn(): Promise<void> {
    // Automatic attempts do not pass through the button's enabled state, so the same conditions
    // are tested again here. A wrong number shows its error line on the way.
    if (this.isBusy || !this.checkPhone() || !this.isComplete) return;
    // Reached only with a complete form, so the tip never competes with a missing number or code.
    if (!this.isAgreed) {
      this.setState(() => (this.isTipShown = true));
      return;
    }
    this.leaveFields();
    // In this class only onRefused takes this back; after a success the form stays locked while
    // the page leaves.
    this.setState(() => (this.isBusy = true));
    const { enterFrom } = this.props;
    const response = await UserAccountManager.instance
      .loginWithAuthCode(this.areaCode, this.phoneNum, this.code, enterFrom)
      .catch((error: unknown) => failureOf(error));
    // Both handlers work on the view and its page, so neither runs once the view has gone.
    if (!this.mounted) return;
    if (response.code === AccountOperationResult.success) await this.onSignedIn();
    else this.onRefused(response);
  }

  private onRefused(response: AccountOperationResponse): void {
    // Unlocks the button, so the learner can try again. The agreement and both typed texts stay as
    // they were.
    this.setState(() => (this.isBusy = false));
    const { errorReason, errorMsg } = response;
    this.report("auth_login_result", { result: "fail", error_reason: errorReason });
    // Without a reason the key is left out, instead of being sent as undefined.
    monitorLoginResult(false, errorReason === undefined ? {} : { error: errorReason });
    logError(`login failed:${errorMsg}`);
    showFailure(response);
    // Puts the cursor back where a mistyped code can be corrected.
    this.codeField.state?.focus();
  }

  private async onSignedIn(): Promise<void> {
    // Set before leaving, since dispose reads it and would otherwise report a close without a
    // sign-in.
    this.isSignedIn = true;
    this.report("auth_login_result", { result: "success" });
    monitorLoginResult(true);
    log("login success");
    await this.leaveSignedIn();
  }

  private async chooseArea(): Promise<void> {
    // The sign-in would close this page below the list.
    if (this.isBusy) return;
    log("gotoAreaSelectPage");
    const route = new CommonPageRoute<string>({ page: pages.AreaSelectPage({}) });
    // Waits until the list is closed. Leaving it without a choice gives no code, and the old area
    // stays.
    const areaCode = await this.context.navigator.push(route);
    log(`areacode:${areaCode}`);
    if (!this.mounted) return;
    if (areaCode) {
      this.setState(() => {
        this.areaCode = areaCode;
        // The error was judged by the old area's rule: "12345" is wrong for +86 but enough
        // elsewhere.
        this.isPhoneWrong = false;
      });
    }
    // Runs with or without a choice, so typing can go on where it stopped.
    this.phoneField.state?.focus();
  }

  protected build(): ReactNode {
    return (
      <Column height="100%" cross="stretch">
        <LoginTitleBar />
        <ScrollView flex={1} padding={{ horizontal: 30 }}>
          <Column cross="stretch" padding={{ top: 24, bottom: 24 }}>
            <Text size={24} weight={QZFonts.medium} color={dark}>
              欢迎登录
            </Text>
            {this.buildPhone()}
            {this.buildCode()}
            {this.buildAgreement()}
            <LoginButton
              title="立即登录"
              enabled={this.isComplete && !this.isBusy}
              isBusy={this.isBusy}
              onTap={() => void this.signIn()}
            />
          </Column>
        </ScrollView>
      </Column>
    );
  }

  /**
   * The error line sits in a box of fixed height, so the form does not jump when it appears. The
   * clear button needs both the focus and some text.
   */
  private buildPhone(): ReactNode {
    return (
      <Box padding={{ top: 32 }}>
        <Row height={48}>
          <Tap label={`国家和地区代码 ${this.areaCode}`} onTap={() => void this.chooseArea()}>
            <Row gap={6} height={48}>
              <Text size={17} color={dark}>
                {this.areaCode}
              </Text>
              <Image name="images/ic_arrow_down.png" width={8} height={5} />
              <Hairline height={16} color={lineColor} margin={{ horizontal: 6 }} />
            </Row>
          </Tap>
          <Box flex={1}>
            <TextField
              viewKey={this.phoneField}
              placeholder="请输入手机号"
              keyboard="phone"
              size={18}
              color={dark}
              onChanged={(text) => this.onPhoneChanged(text)}
              onFocusChanged={(hasFocus) => this.setState(() => (this.hasPhoneFocus = hasFocus))}
            />
          </Box>
          {this.hasPhoneFocus && this.phoneText !== "" && this.buildClearButton()}
        </Row>
        <Hairline color={lineColor} />
        <Box height={20} padding={{ top: 2 }}>
          {this.isPhoneWrong && (
            <Text size={12} color={0xffe82424}>
              请输入正确的手机号
            </Text>
          )}
        </Box>
      </Box>
    );
  }

  private buildClearButton(): ReactNode {
    // Emptying goes through the field's own state, since phoneText is only a copy of what the
    // field holds.
    const clear = () => {
      if (this.phoneField.state) this.phoneField.state.text = "";
      this.phoneField.state?.focus();
    };
    // The field keeps its focus, or the button would be gone before the tap ends.
    return (
      <div onPointerDown={(event) => event.preventDefault()}>
        <Tap label="清空手机号" onTap={clear}>
          <Box width={48} height={48} align="center">
            <Image name="images/ic_close.png" width={12} height={12} tint={light} />
          </Box>
        </Tap>
      </div>
    );
  }

  /**
   * One slot holds either the countdown or the send button. The countdown is mounted anew for each
   * sending, so it starts from the beginning every time.
   */
  private buildCode(): ReactNode {
    return (
      <Box padding={{ bottom: 36 }}>
        <Row height={48}>
          <Box flex={1}>
            <TextField
              viewKey={this.codeField}
              placeholder="请输入验证码"
              keyboard="number"
              maxLength={codeLength}
              size={18}
              color={dark}
              onChanged={(code) => this.onCodeChanged(code)}
            />
          </Box>
          <Box width={100} align="right">
            {this.isCountingDown ? (
              <CountingDownWidget countDownComplete={() => this.onCountedDown()} />
            ) : (
              <Tap onTap={() => void this.sendCode()}>
                <Text size={18} color={this.canSend ? dark : light}>
                  {this.hasCounted ? "重新发送" : "发送验证码"}
                </Text>
              </Tap>
            )}
          </Box>
        </Row>
        <Hairline color={lineColor} />
      </Box>
    );
  }

  /**
   * The flags change in one update: the button returns, now worded as a resend, and may be tapped
   * for the same number.
   */
  private onCountedDown(): void {
    this.setState(() => {
      this.isCountingDown = false;
      this.hasCounted = true;
      this.mayResend = true;
    });
  }

  /**
   * Unlike the one-tap view, this one shows the box every time, as no stored consent is read here.
   */
  private buildAgreement(): ReactNode {
    const style = { size: 12, color: grey };
    const { isBusy } = this;
    const toggle = () => this.toggleAgreement();
    const row = (
      <Row gap={6}>
        <AgreementBox isTicked={this.isAgreed} onTap={toggle} />
        <Text {...style}>
          <span onClick={toggle}>我已阅读并同意</span>{" "}
          <TermsLink {...style} title="用户协议" url={`${hosts.web}/share/rule`} isBusy={isBusy} />{" "}
          和{" "}
          <TermsLink
            {...style}
            title="隐私政策"
            url={`${hosts.web}/share/policy`}
            isBusy={isBusy}
          />
        </Text>
      </Row>
    );
    // The bubble is placed over the stack, above the row, so showing it does not push the form
    // down.
    return (
      <Stack padding={{ bottom: 24 }}>
        {this.isTipShown ? <AnswerWrongEffect>{row}</AnswerWrongEffect> : row}
        {this.isTipShown && (
          <Box left={-5} top={-43}>
            <ArrowBubble
              bubbleWidth={132}
              bubbleHeight={35}
              bubbleRadius={4}
              arrowWidth={8}
              arrowHeight={5}
              arrowOffset={9}
              color={yellow}
              text={tipText}
              textStyle={{ size: 12, weight: QZFonts.medium, color: dark }}
            />
          </Box>
        )}
      </Stack>
    );
  }
}

/**
 * Gives a thrown error the shape of a refused response, so callers need one failure path. It
 * carries no errorReason, so onRefused passes an empty object to the monitor.
 */
function failureOf(error: unknown): AccountOperationResponse {
  return { code: AccountOperationResult.fail, errorMsg: textOf(error) };
}

/**
 * The general message steps in only when the response has no errorMsg at all.
 */
function showFailure({ errorMsg = "出现错误，请重试" }: AccountOperationResponse): void {
  QZToast.showHud(errorMsg, { duration: QZToast.middleShowDuration });
}
