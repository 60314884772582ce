import type { ReactNode } from "react";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { CustomizedButton } from "@/common/component/customized_button";
import { CustomizedDialog } from "@/common/component/customized_dialog";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { grey } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { onQZEvent } from "@/common/util/applog";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { watchLearner } from "@/common/util/learner";
import type { CertAuthInfo } from "@/mine/model/cert_auth_status";
import { validIDCert } from "@/mine/util/cert_http_util";
import { Alog } from "@/packages/zr_alog/alog";
import { afterFrame } from "@/toolkit/frame";
import { Box, Column, Hairline, Row } from "@/toolkit/layout";
import { ViewKey } from "@/toolkit/state";
import { Text } from "@/toolkit/text";
import { TextField } from "@/toolkit/text_field";
import { Timer } from "@/toolkit/timer";

interface IDCertPageArgs {
  enterFrom: string;
  certAuthInfo?: CertAuthInfo | undefined;
}

const tag = "IDCert";
const agree = "同意";
const explanation =
  "根据相关法律法规，您使用积分提现功能所产生的收入需要Mirelo履行代扣代缴义务，因此我们需要收集您的身份信息(姓名、身份证号)，并向税务机关提供以履行前述法定义务。";

/** Takes the learner's identity, or shows the one that is known. Closed with true once accepted. */
export class IDCertPage extends SafeState<IDCertPageArgs> {
  private readonly nameField = new ViewKey<TextField>();
  private readonly numberField = new ViewKey<TextField>();
  private readonly needsForm = !this.props.certAuthInfo?.isCertified;
  private name = "";
  private number = "";
  private result: "unauthorized" | "success" | "fail" = "unauthorized";

  private get isValid(): boolean {
    return this.name.length >= 2 && this.number.length >= 15;
  }

  protected override initState(): void {
    super.initState();
    onQZEvent("enter_authentication", { extMap: { enter_from: this.props.enterFrom } });
    if (this.needsForm) afterFrame(() => this.mounted && void this.askForConsent());
  }

  protected override dispose(): void {
    const { result } = this;
    const { enterFrom } = this.props;
    onQZEvent("leave_authentication", { extMap: { enter_from: enterFrom, result } });
    super.dispose();
  }

  private async askForConsent(): Promise<void> {
    const report = (type: string) => onQZEvent("authentication_dialog", { extMap: { type } });
    report("show");
    const { context } = this;
    const answer = await showCommonDialog<string>({
      context,
      child: (
        <CustomizedDialog
          text="实名信息授权"
          subtext={explanation}
          subTextAlign="left"
          left="取消"
          right={agree}
          modal
        />
      ),
    });
    report(answer === agree ? "confirm" : "cancel");
    if (!this.mounted) return;
    if (answer === agree) this.nameField.state?.focus();
    else context.route?.close();
  }

  private blur(): void {
    this.nameField.state?.blur();
    this.numberField.state?.blur();
  }

  private async submit(): Promise<void> {
    if (!this.isValid) {
      QZToast.showToast("请填写信息");
      return;
    }
    void Alog.info(tag, "start id cert");
    this.blur();
    const isHere = watchLearner();
    const hideHud = QZToast.showProgressHud("实名认证中");
    const refusal = await validIDCert(this.name, this.number);
    if (!isHere()) return hideHud();
    if (refusal !== null) {
      this.result = "fail";
      QZToast.showToast(refusal);
      return;
    }
    void Alog.info(tag, "id cert succeed");
    this.result = "success";
    const duration = QZToast.shortShowDuration;
    QZToast.showHud("认证成功", { duration });
    this.own(Timer.once(duration, () => this.context.route?.close(true)));
  }

  protected build(): ReactNode {
    const { needsForm } = this;
    return (
      <Column height="100%" cross="stretch" color={needsForm ? 0xffffffff : 0xfff6f6f6}>
        <CustomizedAppBar context={this.context} title={needsForm ? "" : "实名信息"} />
        {needsForm ? this.buildForm() : this.buildInfo()}
      </Column>
    );
  }

  private buildForm(): ReactNode {
    return (
      <div style={{ flex: 1 }} onClick={() => this.blur()}>
        <Box padding={{ horizontal: 20, top: 16 }}>
          <Text size={24} weight={QZFonts.medium}>
            实名认证
          </Text>
          <Box padding={{ top: 8, bottom: 24 }}>
            <Text size={13} color={grey}>
              为保障账号资金安全，请使用本人身份证进行实名认证，认证后无法修改
            </Text>
          </Box>
          {this.buildInput("姓名", this.nameField, (text) => (this.name = text))}
          {this.buildInput("身份证号", this.numberField, (text) => (this.number = text))}
          <Box padding={{ top: 40 }}>
            <CustomizedButton.mainYellowStyle
              height={52}
              title="确定"
              enabled={this.isValid}
              alwaysTouchable
              onTap={() => void this.submit()}
            />
          </Box>
        </Box>
      </div>
    );
  }

  private buildInput(
    label: string,
    field: ViewKey<TextField>,
    take: (text: string) => void,
  ): ReactNode {
    return (
      <div onClick={(event) => event.stopPropagation()}>
        <Row height={56}>
          <Box width={90}>
            <Text size={16}>{label}</Text>
          </Box>
          <Box flex={1}>
            <TextField
              viewKey={field}
              label={label}
              placeholder="点击输入"
              size={16}
              onChanged={(text) => this.setState(() => take(text))}
            />
          </Box>
        </Row>
        <Hairline color={0xffdedede} />
      </div>
    );
  }

  private buildInfo(): ReactNode {
    const { identityName, identityNumber } = this.props.certAuthInfo ?? {};
    const rows = [
      ["姓名", identityName],
      ["证件号码", identityNumber],
    ];
    return (
      <Box margin={15} radius={8} color={0xffffffff} padding={{ horizontal: 15 }}>
        {rows.map(([label, value]) => (
          <Row key={label} height={54} main="between">
            <Text size={16}>{label}</Text>
            <Text size={16} color={grey}>
              {value}
            </Text>
          </Row>
        ))}
      </Box>
    );
  }
}
