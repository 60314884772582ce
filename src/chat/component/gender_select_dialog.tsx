/*
 * Asks in two steps on one card: first the choices, then a warning that the gender is final.
 * `isWarning` says which step is drawn, and the choices live in fields, so going back to the first
 * step keeps them. The route is closed from the second step, with the gender and the preference as
 * a pair.
 */
import type { ReactNode } from "react";
import { CustomRadioGroupWidget } from "@/common/component/custom_radio_group_widget";
import { CustomizedButton } from "@/common/component/customized_button";
import { SelectGenderWidget } from "@/common/component/select_gender_widget";
import { QZToast } from "@/common/component/toast";
import { dark, yellow } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { Gender } from "@/common/model/user";
import { Box, Column, Row } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Text } from "@/toolkit/text";

/**
 * Paired by position with the titles 不限, 男生, 女生 in `buildGenderSelect`; reorder both together.
 */
const genders = [Gender.uncertain, Gender.boy, Gender.girl];

/** Asks for the learner's gender, and for that of her partners. Closed with both, in this order. */
export class GenderSelectDialog extends State {
  private isWarning = false;
  /**
   * Undefined until the learner picks one, and `confirmGender` does not go on before that.
   */
  private gender: Gender | undefined;
  private preferred: Gender | undefined;

  protected override initState(): void {
    // Starts from the preference in the account. Without a user or a preference it stays
    // undefined, which is drawn and answered as `Gender.uncertain`.
    this.preferred = UserAccountManager.instance.user?.preferGender;
  }

  /**
   * Picking a gender also overwrites the preference, even one chosen by hand before: boy gives
   * girl, and anything else gives boy. The learner can still change the preference afterwards.
   */
  private select(gender: Gender): void {
    this.setState(() => {
      this.gender = gender;
      this.preferred = gender === Gender.boy ? Gender.girl : Gender.boy;
    });
  }

  private readonly confirmGender = (): void => {
    // The only way to the warning, so the gender is set whenever that step is drawn.
    if (this.gender === undefined) QZToast.showToast("请选择你的性别");
    else this.setState(() => (this.isWarning = true));
  };

  private readonly reselectGender = (): void => this.setState(() => (this.isWarning = false));

  protected build(): ReactNode {
    // Taking 60 off the screen's width leaves 30 on either side of the centred card.
    const { width } = this.context.screen;
    return (
      <>
        {/* A tap beside the card closes nothing. */}
        <div className="fill" />
        <div className="place-center">
          <Box width={width - 60} radius={12} color={0xffffffff} padding={24}>
            {this.isWarning ? this.buildWarning() : this.buildGenderSelect()}
          </Box>
        </div>
      </>
    );
  }

  /**
   * The fallback to `Gender.uncertain` is for display and is not stored; `choose` applies the same
   * one when it answers.
   */
  private buildGenderSelect(): ReactNode {
    return (
      <Column>
        <Heading text="你的性别" />
        <Box height={20} />
        <SelectGenderWidget
          selectedGender={this.gender}
          onSelected={(gender) => this.select(gender)}
        />
        <Box height={28} />
        <Heading text="优先和谁练口语" />
        <Box height={20} />
        <CustomRadioGroupWidget
          selectedValue={this.preferred ?? Gender.uncertain}
          groupValues={genders}
          titles={["不限", "男生", "女生"]}
          radioPadding={28}
          onChanged={(gender) => this.setState(() => (this.preferred = gender))}
        />
        <Box height={28} />
        {buildButton("确定", yellow, this.confirmGender)}
      </Column>
    );
  }

  private buildWarning(): ReactNode {
    // Read at the tap, so the pair holds the latest choices. Whoever awaits the route relies on
    // its order.
    const choose = () =>
      this.context.route?.close([this.gender, this.preferred ?? Gender.uncertain]);
    return (
      <Column>
        <Heading text="提示" />
        <Box height={16} />
        <Text size={16} color={dark} align="center">
          性别选定后不可再更改哟
        </Text>
        <Box height={28} />
        <Row width="100%" gap={12}>
          <Box flex={1}>{buildButton("重选", 0xffeaeaea, this.reselectGender, 400)}</Box>
          <Box flex={1}>{buildButton("确定", yellow, choose)}</Box>
        </Row>
      </Column>
    );
  }
}

function Heading({ text }: { text: string }) {
  return (
    <Text size={18} weight={QZFonts.medium} color={dark}>
      {text}
    </Text>
  );
}

/**
 * The weight falls back to medium; 重选 passes 400 to look lighter than the button beside it.
 */
const buildButton = (
  title: string,
  buttonColor: number,
  onTap: () => void,
  weight: number = QZFonts.medium,
) => (
  <CustomizedButton
    height={48}
    borderRadius={24}
    buttonColor={buttonColor}
    title={title}
    titleStyle={{ size: 16, color: dark, weight }}
    onTap={onTap}
  />
);
