import type { ReactNode } from "react";
import type { DataFrom } from "@/channels/service/route";
import { openVideoChatPage } from "@/chat/util/chat_tools";
import { CustomizedButton } from "@/common/component/customized_button";
import { QZCircleAvatar } from "@/common/component/qz_circle_avatar";
import { SafeState } from "@/common/component/safe_state";
import { dark, white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { isNetworkNotAvailable } from "@/common/plugin/reachability_plugin";
import { askFor, get } from "@/common/util/http_util";
import { imListViewIsScrolling } from "@/im/util/list_scrolling";
import { Animated, type MovingStyle } from "@/toolkit/animated";
import { AnimationController, cubic } from "@/toolkit/animation";
import { asList, asText } from "@/toolkit/json";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";

const refreshPause = 1_000_000;
const stepPause = 5000;
const ease = cubic(0.76, 0, 0.24, 1);

/** The part of a step from `start` on that lasts 400 of its 500 ms. */
const part = (value: number, start = 0) => ease(Math.min(Math.max((value - start) / 0.8, 0), 1));
const slide = (progress: number) => `translateX(${-50 * progress}%)`;

/** How the pictures move in a step, from the left to the right. */
const moves: readonly ((value: number) => MovingStyle)[] = [
  (value) => ({ opacity: 1 - part(value), transform: slide(part(value)) }),
  (value) => ({ opacity: 1, transform: slide(part(value)) }),
  (value) => ({ opacity: part(value), transform: slide(part(value, 0.2)) }),
];

/** Invites to talk to people, over the messages. */
export class VideoChatEntrancePanel extends SafeState {
  private avatars: string[] = [];
  private index = 0;
  private step!: AnimationController;

  protected override initState(): void {
    super.initState();
    this.step = this.own(new AnimationController({ duration: 500 }));
    void this.refresh();
    this.whenNetworkConnected(() => void this.refresh());
    this.own(
      Timer.periodic(refreshPause, () => {
        if (!isNetworkNotAvailable()) void this.refresh();
      }),
    );
    this.own(Timer.periodic(stepPause, () => void this.moveOn()));
  }

  private async refresh(): Promise<void> {
    const read = ({ avatars }: DataFrom<"GET /qz_rtc/v1/video_chat_entrance">) =>
      asList(avatars, asText);
    const avatars = await askFor(get, "/qz_rtc/v1/video_chat_entrance", read);
    if (typeof avatars !== "string") this.setState(() => (this.avatars = avatars));
  }

  private async moveOn(): Promise<void> {
    if (this.avatars.length === 0) return;
    await this.step.forward({ from: 0 });
    this.setState(() => this.index++);
    this.step.reset();
  }

  protected build(): ReactNode {
    const open = (autoMatch: boolean) =>
      void openVideoChatPage({ enterFrom: "message", autoMatch });
    return (
      <div style={imListViewIsScrolling.value ? { display: "none" } : {}}>
        <Box margin={{ horizontal: 16 }}>
          <Tap
            width="100%"
            radius={16}
            color={white}
            shadow={{ color: 0x80bdbdbd, y: 4, blur: 20 }}
            onTap={() => open(false)}
          >
            <Row padding={{ left: 20, top: 16, right: 16, bottom: 16 }} main="between">
              <Box flex={1}>
                <Column cross="start" gap={2}>
                  <Text size={16} weight={600} color={dark}>
                    真人练口语
                  </Text>
                  <Text size={12} color={dark}>
                    戴上面具练口语，拒绝尴尬
                  </Text>
                </Column>
              </Box>
              <CustomizedButton.mainYellowStyle
                width={144}
                height={40}
                titleWidget={this.buildButtonContent()}
                onTap={() => open(true)}
              />
            </Row>
          </Tap>
        </Box>
      </div>
    );
  }

  private buildButtonContent(): ReactNode {
    return (
      <Row>
        {this.avatars.length > 0 && (
          <Stack width={52} height={23}>
            {moves.map((move, slot) => (
              <Box key={slot} left={10 * (slot + 1)} top={0}>
                <Animated by={this.step} style={move}>
                  <QZCircleAvatar
                    radius={10}
                    borderWidth={1.5}
                    avatarUrl={this.avatars[(this.index + slot) % this.avatars.length]}
                  />
                </Animated>
              </Box>
            ))}
          </Stack>
        )}
        <Text size={16} weight={QZFonts.medium} color={dark}>
          真人闪聊
        </Text>
        {this.avatars.length > 0 && <Box width={12} />}
      </Row>
    );
  }
}
