import type { ReactNode } from "react";
import { CustomizedButton, SimpleButton } from "@/common/component/customized_button";
import { DialogButtons, DialogCard } from "@/common/component/dialog_card";
import { dark, yellow } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { asset, Images } from "@/common/constant/images";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { Animated } from "@/toolkit/animated";
import { AnimationController, cubic, curved } from "@/toolkit/animation";
import { Image } from "@/toolkit/image";
import { Box, Column } from "@/toolkit/layout";
import { platform } from "@/toolkit/platform";
import { State } from "@/toolkit/state";
import { Text } from "@/toolkit/text";

const entrance = cubic(0.22, 1, 0.36, 1);

export interface CustomizedDialogProps {
  text?: string;
  subtext?: string;
  left?: string;
  right?: string;
  /** A tap outside never closes it. */
  modal?: boolean;
  barrierDismissible?: boolean;
  showCat?: boolean;
  showClose?: boolean;
  /** One yellow button in place of the row. */
  singleButtonText?: string;
  textAlign?: "left" | "center" | "right";
  subTextAlign?: "left" | "center" | "right";
  /** Each line of the body by itself, from the left. */
  splitContent?: boolean;
}

/** Asks from outside of a page. Answers the text of the tapped button; null without one. */
export function showCustomizedDialog(
  options: CustomizedDialogProps & { forceShow?: boolean; mustBeAnswered?: boolean },
): Promise<string | null> {
  const { forceShow, mustBeAnswered, ...question } = options;
  const child = <CustomizedDialog {...question} />;
  return showCommonDialog<string>({ context: homeKey.context, child, forceShow, mustBeAnswered });
}

/** The app's question to the learner. Its route is closed with the text of the tapped button. */
export class CustomizedDialog extends State<CustomizedDialogProps> {
  private animation!: AnimationController;

  protected override initState(): void {
    this.animation = this.own(
      new AnimationController({
        duration: platform.isIOS ? 400 : 300,
      }),
    );
    void this.animation.forward();
  }

  private close(answer?: string): void {
    this.context.route?.close(answer);
  }

  private dismiss(): void {
    if (!this.context.route?.isNew) this.close();
  }

  protected build(): ReactNode {
    const { modal = false, barrierDismissible = true, showCat, showClose } = this.props;
    const closesOutside = !modal && barrierDismissible;
    const grow = (value: number) => ({ transform: `scale(${0.5 + value / 2})`, opacity: value });
    return (
      <>
        {/* Does not grow, so that no tap passes beside it. */}
        <div className="fill" onClick={() => closesOutside && this.dismiss()} />
        <Animated by={curved(this.animation, entrance)} className="place-center" style={grow}>
          <DialogCard content={this.buildTexts()}>
            {this.buildButtons()}
            {showCat && (
              <Box left={(300 - 99) / 2} top={-29.5}>
                {asset(Images.logoIcon)}
              </Box>
            )}
            {showClose && (
              <Box right={8} top={8}>
                <SimpleButton label="关闭" onPressed={() => this.close()}>
                  <Image name="images/ic_dialog_close.png" width={30} height={30} />
                </SimpleButton>
              </Box>
            )}
          </DialogCard>
        </Animated>
      </>
    );
  }

  private buildTexts(): ReactNode {
    const { text, subtext, textAlign, subTextAlign = "center", splitContent } = this.props;
    const lines = splitContent ? (subtext?.split("\n") ?? []) : [];
    return (
      <>
        <Text size={18} weight={QZFonts.medium} color={dark} align={textAlign}>
          {text}
        </Text>
        {lines.length > 1 ? (
          <Column width="100%" cross="start" gap={10}>
            {lines.map((line, index) => (
              <Text key={index} size={16} color={dark}>
                {line}
              </Text>
            ))}
          </Column>
        ) : (
          subtext && (
            <Text size={16} color={dark} align={subTextAlign}>
              {subtext}
            </Text>
          )
        )}
      </>
    );
  }

  private buildButtons(): ReactNode {
    const { left, right, singleButtonText } = this.props;
    if (singleButtonText) {
      return (
        <CustomizedButton
          width={256}
          buttonColor={yellow}
          title={singleButtonText}
          titleStyle={{ color: dark, size: 16, weight: 600 }}
          onTap={() => this.close(singleButtonText)}
        />
      );
    }
    const answers = left && right ? [left, right] : [left ?? right ?? "确定"];
    return <DialogButtons texts={answers} onTap={(index) => this.close(answers[index])} />;
  }
}
