/*
 * Offers a sign-in with one tap for the phone's own number, with the code page as the other way
 * in. A refused attempt disables the shared oneKeyLogin object and moves on to the code page by
 * itself. The inherited isBusy flag keeps the two ways from running at once. A flag in the phone's
 * store decides whether the terms must be ticked first, and only a success by one tap clears it
 * here.
 */
import type { ReactNode } from "react";
import { ArrowBubble } from "@/common/component/arrow_bubble";
import { QZToast } from "@/common/component/toast";
import { dark, grey, yellow } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { hosts } from "@/common/constant/hosts";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { onQZEvent } from "@/common/util/applog";
import { phoneStore } from "@/common/util/learner";
import { openPage } from "@/common/util/push_page_route";
import { textHeightWrapOS } from "@/common/util/ui_utils";
import {
  AgreementBox,
  LoginButton,
  LoginTitleBar,
  LoginView,
  type LoginViewProps,
  TermsLink,
  tipText,
} from "@/mine/component/login_parts";
import { oneKeyLogin } from "@/mine/manager/one_key_login";
import { pages } from "@/pages";
import { Box, Column, Row } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { AnswerWrongEffect } from "@/word/component/answer_wrong_effect";

const firstTimeKey = "oneKeyLoginFirstTime";
const lightGrey = 0xffbbbbbb;

/** Signs in with the number of the phone's own card, which the carrier vouches for. */
export class OneKeyLoginView extends LoginView<LoginViewProps> {
  // The terms stay those of the carrier that the learner saw.
  private readonly phone = oneKeyLogin.phone;
  /**
   * Without a title, dots fill the gap in the sentence about the carrier, and the terms link falls
   * back to the general carrier host.
   */
  private readonly carrierTitle = oneKeyLogin.carrierTitle ?? " ... ";
  private readonly termsUrl = oneKeyLogin.termsUrl ?? hosts.carrier;
  /**
   * Starts as true, so the tick is asked for until the store has said otherwise.
   */
  private isFirstTime = true;
  private isAgreed = false;
  /**
   * Set when a sign-in was tried without the tick. It also tells toggleAgreement that this attempt
   * is still waiting.
   */
  private isTipShown = false;

  protected override initState(): void {
    super.initState();
    onQZEvent("new_auth_login_show");
    void phoneStore().then((store) => {
      // A phone with nothing stored counts as a first time.
      this.setState(() => (this.isFirstTime = store.getBool(firstTimeKey) ?? true));
    });
  }

  protected override dispose(): void {
    onQZEvent("new_auth_login_close");
    UserAccountManager.instance.releaseLoginCallback();
    // onRefused disables oneKeyLogin, so this second event marks a page that closes after a failed
    // attempt.
    if (!oneKeyLogin.isEnabled) {
      const { enterFrom } = this.props;
      onQZEvent("auth_login_close", { extMap: { enter_from: enterFrom, type: "new_login_fail" } });
    }
    super.dispose();
  }

  private toggleAgreement(): void {
    // Read before the update, which clears isTipShown; read afterwards, this would always be
    // false. Button without tick, then tick: the sign-in goes on by itself. A tick with no tip
    // showing only ticks.
    const isAskedFor = !this.isAgreed && this.isTipShown;
    this.setState(() => {
      this.isAgreed = !this.isAgreed;
      this.isTipShown = false;
    });
    if (isAskedFor) void this.signIn();
  }

  private async signIn(): Promise<void> {
    if (this.isBusy) return;
    // Only a first sign-in insists on the tick. Later the line of text says that signing in means
    // consent, and there is no box to tick.
    if (this.isFirstTime && !this.isAgreed) {
      this.setState(() => (this.isTipShown = true));
      return;
    }
    this.setState(() => (this.isBusy = true));
    // A rejected call counts as a refusal, so both kinds of failure take the same path.
    const isSignedIn = await UserAccountManager.instance.oneKeyLogin().catch(() => false);
    onQZEvent("new_auth_login_result", { extMap: { result: isSignedIn ? "success" : "fail" } });
    await (isSignedIn ? this.onSignedIn() : this.onRefused());
  }

  /**
   * The flag is saved without waiting, so leaving the page is not held up by the store.
   */
  private async onSignedIn(): Promise<void> {
    void phoneStore().then((store) => store.setBool(firstTimeKey, false));
    await this.leaveSignedIn();
  }

  private async onRefused(): Promise<void> {
    // Comes before the mounted check, so the failure is remembered even if the view has gone
    // meanwhile.
    oneKeyLogin.disable();
    if (!this.mounted) return;
    // Must be released before signInByCode, which returns at once while the view is busy.
    this.setState(() => (this.isBusy = false));
    QZToast.showToast("一键登录失败，请使用手机验证码登录");
    await this.signInByCode({ loginFailed: true });
  }

  /**
   * Opens the code page and waits for its answer. A true answer leaves this page as signed in.
   * Otherwise the learner stays here if they chose the other way themselves, but after a failed
   * attempt this page closes with false.
   */
  private async signInByCode({ loginFailed = false } = {}): Promise<void> {
    if (this.isBusy) return;
    // A sign-in there counts as this page's own.
    this.isBusy = true;
    const { checkProfile } = this.props;
    const page = pages.LoginPage({
      enterFrom: "OneKeyLoginPage",
      oneKeyLogin: false,
      checkProfile,
    });
    // This page may have been opened just before.
    const isSignedIn = await openPage<boolean>(page, { fromBottom: true, mayRepeat: true });
    if (isSignedIn === true) return this.leaveSignedIn();
    // Released only when nobody signed in. After a success the lock stays on while the page
    // leaves.
    this.isBusy = false;
    if (loginFailed && this.mounted) this.context.route?.close(false);
  }

  protected build(): ReactNode {
    return (
      <Column height="100%" cross="stretch">
        <LoginTitleBar />
        <Column flex={1} padding={{ top: 81.5, horizontal: 30, bottom: 44 }}>
          <Text size={34} weight={QZFonts.medium} color={dark}>
            {this.phone}
          </Text>
          <Box padding={{ top: 4, bottom: 60 }}>
            <Text size={14} color={grey}>{`认证服务由${this.carrierTitle}提供`}</Text>
          </Box>
          <LoginButton
            title="本机号码一键登录 "
            isBusy={this.isBusy}
            onTap={() => void this.signIn()}
          />
          {this.buildAgreement()}
          <Box flex={1} />
          <Tap onTap={() => void this.signInByCode()}>
            <Text size={14} color={grey}>
              其他手机号码登录
            </Text>
          </Tap>
        </Column>
      </Column>
    );
  }

  /**
   * Has two forms: the first time a box with text that can be tapped, later only the text,
   * indented by 20 and without a box.
   */
  private buildAgreement(): ReactNode {
    const { isFirstTime, isBusy, carrierTitle } = this;
    const toggle = () => this.toggleAgreement();
    const link = { size: 12, color: grey, isBusy };
    const row = (
      <Row cross="start" gap={6} padding={{ top: 16, left: isFirstTime ? 0 : 20 }}>
        {isFirstTime && <AgreementBox isTicked={this.isAgreed} onTap={toggle} />}
        <Box flex={1}>
          <Text size={12} color={lightGrey}>
            {isFirstTime ? <span onClick={toggle}>我已阅读并同意 </span> : "登录即表明同意 "}
            <TermsLink {...link} title="用户协议" url={`${hosts.web}/share/rule`} />
            {" 和 "}
            <TermsLink {...link} title="隐私政策" url={`${hosts.web}/share/policy`} />
            {" 以及 "}
            <TermsLink {...link} title={`${carrierTitle}认证服务条款`} url={this.termsUrl} />
          </Text>
        </Box>
      </Row>
    );
    // The effect and the bubble both hang on isTipShown, so ticking the box takes them away
    // together.
    return (
      <Column width="100%" cross="start" gap={4}>
        {this.isTipShown ? <AnswerWrongEffect>{row}</AnswerWrongEffect> : row}
        {this.isTipShown && (
          <Box margin={{ left: 1 }}>
            <ArrowBubble
              bubbleWidth={132}
              bubbleHeight={35}
              bubbleRadius={4}
              arrowWidth={12}
              arrowHeight={6}
              arrowOffset={6}
              arrowDown={false}
              color={yellow}
              text={tipText}
              textStyle={{
                size: 12,
                weight: QZFonts.medium,
                lineHeight: textHeightWrapOS(),
                color: dark,
              }}
            />
          </Box>
        )}
      </Column>
    );
  }
}
