import type { ReactNode } from "react";
import { CustomizedButton, SimpleButton } from "@/common/component/customized_button";
import { QZFonts } from "@/common/constant/fonts";
import { asset, Images } from "@/common/constant/images";
import { homeKey } from "@/common/util/home_key";
import { showCommonDialog } from "@/common/util/ui_utils";
import { Animated } from "@/toolkit/animated";
import { AnimationController, cubic, curved } from "@/toolkit/animation";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import { platform } from "@/toolkit/platform";
import { State } from "@/toolkit/state";
import { Text } from "@/toolkit/text";

const dark = 0xff202020;
const yellow = 0xfffde234;
const grey = 0xffeaeaea;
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
  options: CustomizedDialogProps & { forceShow?: boolean },
): Promise<string | null> {
  const { forceShow, ...question } = options;
  const child = <CustomizedDialog {...question} />;
  return showCommonDialog<string>({ context: homeKey.context, child, forceShow });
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

  protected build(): ReactNode {
    const { modal = false, barrierDismissible = true, showCat, showClose } = this.props;
    const closesOutside = !modal && barrierDismissible;
    const grow = (value: number) => ({ transform: `scale(${0.5 + value / 2})`, opacity: value });
    return (
      <Animated by={curved(this.animation, entrance)} className="fill" style={grow}>
        <div className="fill" onClick={closesOutside ? () => this.close() : undefined} />
        <div className="place-center">
          <Column
            width={300}
            maxHeight="85%"
            radius={12}
            color={0xffffffff}
            padding={{ vertical: 24 }}
          >
            {showCat && (
              <Box left={(300 - 99) / 2} top={-29.5}>
                {asset(Images.logoIcon)}
              </Box>
            )}
            <div className="scroll-view" style={{ flexShrink: 1, marginBottom: 24 }}>
              {this.buildTexts()}
            </div>
            {this.buildButtons()}
            {showClose && (
              <Box right={8} top={8}>
                <SimpleButton label="关闭" onPressed={() => this.close()}>
                  <Image name="images/ic_dialog_close.png" width={30} height={30} />
                </SimpleButton>
              </Box>
            )}
          </Column>
        </div>
      </Animated>
    );
  }

  private buildTexts(): ReactNode {
    const { text, subtext, textAlign, subTextAlign = "center", splitContent } = this.props;
    const lines = splitContent ? (subtext?.split("\n") ?? []) : [];
    return (
      <Column width={260} gap={12}>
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
      </Column>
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
    if (!left || !right) return this.buildButton(left ?? right ?? "确定", 260, yellow);
    return (
      <Row gap={12}>
        {this.buildButton(left, 124, grey)}
        {this.buildButton(right, 124, yellow)}
      </Row>
    );
  }

  private buildButton(title: string, width: number, buttonColor: number): ReactNode {
    return (
      <CustomizedButton
        width={width}
        height={48}
        buttonColor={buttonColor}
        title={title}
        titleStyle={{ color: dark, size: 16, weight: QZFonts.medium }}
        onTap={() => this.close(title)}
      />
    );
  }
}
