import type { ReactNode } from "react";
import { CustomActivityIndicator } from "@/common/component/custom_activity_indicator";
import { CustomizedButton } from "@/common/component/customized_button";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { grey } from "@/common/constant/colors";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import {
  type AccountOperationResponse,
  AccountOperationResult,
} from "@/common/model/account_operation_response";
import { oneAtATime } from "@/common/util/one_at_a_time";
import "@/mine/component/custom_sms_code_dialog.css";
import { WithdrawManager } from "@/mine/manager/withdraw_manager";
import { Image } from "@/toolkit/image";
import { Box, Column, Stack } from "@/toolkit/layout";
import { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { TextField } from "@/toolkit/text_field";
import { Timer } from "@/toolkit/timer";

interface CustomSMSCodeDialogProps {
  mobile: string;
  areaCode: string;
}

const codeLength = 4;
/** Seconds until another code can be asked for. */
const codePause = 60;

/**
 * Has the learner prove that the phone number is theirs. The route is closed with true for the
 * right code, and with false after too many wrong ones.
 */
export class CustomSMSCodeDialog extends SafeState<CustomSMSCodeDialogProps> {
  private readonly field = new ViewKey<TextField>();
  private readonly oneSending = oneAtATime();
  private code = "";
  private hasFocus = false;
  private isVerifying = false;
  private secondsLeft = 0;
  private countDown: Timer | undefined;
  private error: string | undefined;

  protected override initState(): void {
    super.initState();
    document.addEventListener("selectionchange", this.keepCaretAtEnd);
    this.own(() => document.removeEventListener("selectionchange", this.keepCaretAtEnd));
  }

  /** There the drawn one stands; a tap on a box would leave the field's own among the digits. */
  private readonly keepCaretAtEnd = (): void => {
    const field = this.field.state;
    if (field?.hasFocus) field.select(codeLength);
  };

  private get maskedMobile(): string {
    const { mobile } = this.props;
    return mobile.length === 11 ? `${mobile.slice(0, 3)}xxxx${mobile.slice(7)}` : mobile;
  }

  private async send(): Promise<void> {
    if (this.isVerifying) return;
    this.setState(() => (this.error = undefined));
    if (this.field.state) this.field.state.text = "";
    const { areaCode, mobile: phoneNum } = this.props;
    const response = await UserAccountManager.instance
      .sendAuthCode({ forLogin: false, areaCode, phoneNum, enterFrom: "withdraw" })
      .catch(() => undefined);
    if (!this.mounted) return;
    if (response?.code === AccountOperationResult.success) this.startCountDown();
    else QZToast.showToast(response?.errorMsg ?? "验证码发送失败");
  }

  private startCountDown(): void {
    this.countDown?.cancel();
    this.setState(() => (this.secondsLeft = codePause));
    const end = performance.now() + codePause * 1000;
    this.countDown = this.own(
      Timer.periodic(1000, (timer) => {
        const left = Math.max(Math.round((end - performance.now()) / 1000), 0);
        this.setState(() => (this.secondsLeft = left));
        if (left === 0) timer.cancel();
      }),
    );
  }

  private onChanged(code: string): void {
    this.setState(() => {
      this.code = code;
      this.error = undefined;
    });
    if (code.length !== codeLength) return;
    this.field.state?.blur();
    if (!this.isVerifying) void this.verify();
  }

  private async verify(): Promise<void> {
    const { code } = this;
    this.setState(() => {
      this.isVerifying = true;
      this.error = undefined;
    });
    const response = await UserAccountManager.instance
      .verifyNormalAuthCode(code.trim())
      .catch(() => undefined);
    if (!this.mounted) return;
    if (response?.code === AccountOperationResult.success) {
      this.context.route?.close(true);
      return;
    }
    const mayTryAgain = await mayTryAgainAfter(response);
    if (!this.mounted) return;
    this.setState(() => {
      this.isVerifying = false;
      this.error = "请输入正确验证码";
    });
    if (!mayTryAgain) this.context.route?.close(false);
    else if (this.code !== code && this.code.length === codeLength) void this.verify();
  }

  protected build(): ReactNode {
    return (
      <div className="place-center">
        <div
          className="sms-code-card"
          style={{ width: this.context.screen.width - 2 * 30 }}
          onClick={() => this.field.state?.blur()}
        >
          <Column padding={{ top: 24, bottom: 24 }} gap={8}>
            <Text size={16} weight={500}>
              请填写手机短信验证码
            </Text>
            <Text size={12} color={grey}>{`发送验证发至${this.maskedMobile}`}</Text>
            <Box margin={{ top: 12 }}>{this.buildInput()}</Box>
          </Column>
          <Tap
            label="关闭"
            right={0}
            top={0}
            padding={12}
            onTap={() => this.context.route?.close()}
          >
            <Image name="images/ic_close.png" width={15} height={15} tint={0xffbbbbbb} />
          </Tap>
          {this.buildSendButton()}
        </div>
      </div>
    );
  }

  private buildInput(): ReactNode {
    return (
      <div onClick={(event) => event.stopPropagation()}>
        <Stack width={180} height={45}>
          <div className="sms-code-field">
            <TextField
              viewKey={this.field}
              label="验证码"
              keyboard="number"
              maxLength={codeLength}
              onChanged={(code) => this.onChanged(code)}
              onFocusChanged={(hasFocus) => this.setState(() => (this.hasFocus = hasFocus))}
            />
          </div>
          <InputHolder code={this.code} hasFocus={this.hasFocus} />
        </Stack>
        <Box height={18}>
          <Text size={12} color={0xffe82424}>
            {this.error}
          </Text>
        </Box>
      </div>
    );
  }

  private buildSendButton(): ReactNode {
    const isCounting = this.secondsLeft > 0;
    return (
      <CustomizedButton
        height={55}
        borderRadius={0}
        buttonColor={0xffffffff}
        disableColor={0xffffffff}
        enable={!this.isVerifying && !isCounting}
        title={isCounting ? `${this.secondsLeft}后重新发送` : "发送验证码"}
        titleStyle={{ size: 15, color: isCounting ? grey : 0xff2a4dff }}
        titleWidget={
          this.isVerifying ? <CustomActivityIndicator lineColor={0xffd1d1d1} /> : undefined
        }
        onTap={() => void this.oneSending(() => this.send())}
      />
    );
  }
}

/** A check without a proper answer says nothing about the code. */
async function mayTryAgainAfter(response: AccountOperationResponse | undefined): Promise<boolean> {
  if (!response || response.errorReason) return true;
  return WithdrawManager.increaseVerifyErrorCountAndCheckIfCouldWithdraw();
}

/** The boxes of the digits, drawn over the field that takes them. */
function InputHolder({ code, hasFocus }: { code: string; hasFocus: boolean }) {
  return (
    <div className="sms-code-boxes">
      {Array.from({ length: codeLength }, (_, index) => (
        <div key={index}>
          {code[index] && <Text size={24}>{code[index]}</Text>}
          {hasFocus && index === code.length && <span className="caret" />}
        </div>
      ))}
    </div>
  );
}
