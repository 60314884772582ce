import type { ReactNode } from "react";
import { CustomizedButton } from "@/common/component/customized_button";
import { blue, dark, light, white, yellow } from "@/common/constant/colors";
import { checkAccountIsBlocked } from "@/common/util/login_guards";
import { Box, Row } from "@/toolkit/layout";
import { platform } from "@/toolkit/platform";
import { State, ViewKey } from "@/toolkit/state";
import { TextField } from "@/toolkit/text_field";
import "@/im/component/send_msg_panel.css";

interface SendMsgPanelProps {
  onSubmitted: (text: string) => void;
  onChatClick: () => void;
  onChanged?: ((text: string) => void) | undefined;
}

/** Longer than between the taps of a double tap. */
const doubleTapTime = 500;

/** Where a message is typed, or a call begun. The text stays until it is cleared. */
export class SendMsgPanel extends State<SendMsgPanelProps> {
  private readonly field = new ViewKey<TextField>();
  private hasText = false;
  private submitTime = -Infinity;

  setDraft(text: string): void {
    if (this.field.state) this.field.state.text = text;
  }

  clear(): void {
    this.setDraft("");
  }

  /** The keyboard comes up with it. */
  readonly focus = (): void => this.field.state?.focus();

  unfocus(): void {
    this.field.state?.blur();
  }

  private readonly change = (text: string): void => {
    if (this.hasText !== text.length > 0) this.setState(() => (this.hasText = text.length > 0));
    this.props.onChanged?.(text);
  };

  private readonly submit = (): void => {
    if (checkAccountIsBlocked()) return;
    this.submitTime = performance.now();
    this.props.onSubmitted(this.field.state?.text ?? "");
  };

  /** The button takes the place of the other one, which may still be tapped a second time. */
  private readonly chat = (): void => {
    if (performance.now() - this.submitTime > doubleTapTime) this.props.onChatClick();
  };

  protected build(): ReactNode {
    const { isIOS } = platform;
    const canSend = this.hasText && !isIOS;
    return (
      <Row
        padding={{ horizontal: 16, vertical: 8 }}
        gap={12}
        cross="end"
        color={white}
        shadow={{ color: 0x0f000000, blur: 8, y: -2 }}
      >
        <div style={{ flex: 1, minWidth: 0 }} onClick={this.focus}>
          <Row
            minHeight={36}
            maxHeight={100}
            padding={{ horizontal: 12, vertical: 6 }}
            radius={8}
            color={0xfff5f5f5}
          >
            <TextField
              viewKey={this.field}
              size={17}
              lineHeight={22 / 17}
              color={dark}
              placeholder="输入想说的话"
              placeholderColor={light}
              maxLines={4}
              action={isIOS ? "send" : undefined}
              onChanged={this.change}
              onSubmitted={this.submit}
            />
          </Row>
        </div>
        {/* The keyboard stays open for the next text. */}
        <div onMouseDown={(event) => event.preventDefault()}>
          <Box width={72} height={36}>
            <FadingButton isShown={!canSend}>
              <Button title="闪聊" color={dark} buttonColor={yellow} onTap={this.chat} />
            </FadingButton>
            <FadingButton isShown={canSend}>
              <Button title="发送" color={white} buttonColor={blue} onTap={this.submit} />
            </FadingButton>
          </Box>
        </div>
      </Row>
    );
  }
}

function FadingButton({ isShown, children }: { isShown: boolean; children: ReactNode }) {
  return (
    <div className="fading-button" aria-hidden={!isShown}>
      {children}
    </div>
  );
}

interface ButtonProps {
  title: string;
  color: number;
  buttonColor: number;
  onTap: () => void;
}

function Button({ color, ...props }: ButtonProps) {
  const titleStyle = { size: 17, color };
  return (
    <CustomizedButton {...props} {...{ titleStyle, width: 72, height: 36, borderRadius: 8 }} />
  );
}
