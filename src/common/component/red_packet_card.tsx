import type { ReactNode } from "react";
import { SafeState } from "@/common/component/safe_state";
import { type RedPacket, type RedPacketLines, RedPacketType } from "@/common/model/red_packet";
import { yuan } from "@/common/util/number_text";
import { Animated } from "@/toolkit/animated";
import { AnimationController, springMotion } from "@/toolkit/animation";
import { Image } from "@/toolkit/image";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { Lottie } from "@/toolkit/lottie";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";

interface RedPacketCardProps {
  redPacket: RedPacket;
  onOpen: () => void;
  onOpened: () => void;
}

export const cardWidth = 300;
export const cardHeight = 479;

const coverHeight = 354;
const red = 0xffef3838;
const reward = 0xffcf4d4d;
// The flap ends in an arc of radius 250 that hangs 50 below the corners.
const flap = `M0 0H${cardWidth}V304A250 250 0 0 1 0 304Z`;

const spring = { mass: 1, stiffness: 341, damping: 20, velocity: 0 };
const liftText = springMotion({ ...spring, from: 146, to: 224 });
const liftReward = springMotion({ ...spring, from: -354.33, to: -164 });

type Phase = "closed" | "opening" | "opened";

/** A red packet. A tap on its button throws a coin, and then the reward rises out of it. */
export class RedPacketCard extends SafeState<RedPacketCardProps> {
  private coin!: AnimationController;
  private coinFade!: AnimationController;
  private lift!: AnimationController;
  private phase: Phase = "closed";

  protected override initState(): void {
    super.initState();
    this.coin = this.own(new AnimationController({ duration: 500 }));
    this.coinFade = this.own(new AnimationController({ duration: 100 }));
    this.lift = this.own(new AnimationController({ duration: 800 }));
  }

  protected override dispose(): void {
    for (const animation of [this.coin, this.coinFade, this.lift]) animation.dispose();
    super.dispose();
  }

  private open(): void {
    this.props.onOpen();
    this.setState(() => (this.phase = "opening"));
    void this.coin.forward({ from: 0 });
    this.own(Timer.once(500, () => void this.showReward()));
  }

  private async showReward(): Promise<void> {
    this.coin.stop();
    await this.coinFade.forward({ from: 0 });
    this.setState(() => (this.phase = "opened"));
    await this.lift.forward({ from: 0 });
    this.props.onOpened();
  }

  protected build(): ReactNode {
    return (
      <Stack width={cardWidth} height={cardHeight} radius={16} color={red} clip>
        {this.buildCover()}
        {this.phase === "opened" && (
          <Box left={0} right={0} bottom={0} height={175}>
            <Image name="images/ic_red_packet_bottom.png" width="100%" height="100%" fit="fill" />
          </Box>
        )}
        <Box left={112.5} top={316.5} width={75} height={75}>
          {this.phase !== "opened" && this.buildCoin()}
          {this.phase === "closed" && this.buildButton()}
        </Box>
        <Box left={0} right={0} bottom={26}>
          <Text align="center" size={18} color={0x4d5a0000}>
            Mirelo英语
          </Text>
        </Box>
      </Stack>
    );
  }

  private buildCover(): ReactNode {
    const { redPacket } = this.props;
    const isOpened = this.phase === "opened";
    const shadow = isOpened ? undefined : "drop-shadow(0 4px 4px #d8000080)";
    const rise = (motion: typeof liftText) => (value: number) => ({
      transform: `translateY(${-motion(value * 1000).value}px)`,
    });
    return (
      <>
        <svg width={cardWidth} height={coverHeight} className="fill" style={{ filter: shadow }}>
          <path d={flap} fill="#ef3838" />
        </svg>
        <Box left={0} top={0} width={cardWidth} height={coverHeight} clip>
          <Box left={0} right={0} bottom={0}>
            <Animated by={this.lift} style={rise(liftText)}>
              <Lines {...(isOpened ? redPacket.openedLines : redPacket.closedLines)} />
            </Animated>
          </Box>
          <Box left={28.5} bottom={0}>
            <Animated by={this.lift} style={rise(liftReward)}>
              <Reward redPacket={redPacket} />
            </Animated>
          </Box>
        </Box>
      </>
    );
  }

  private buildCoin(): ReactNode {
    // It is there before the tap, or it would still be loading when it has to spin.
    const isShown = this.phase === "opening";
    return (
      <Animated
        by={this.coinFade}
        className="fill"
        style={(value) => ({ opacity: isShown ? 1 - value : 0, pointerEvents: "none" })}
      >
        <Lottie
          name="assets/lottie/golden_coin.zip"
          controller={this.coin}
          width={75}
          height={75}
          onLoaded={(duration) => (this.coin.duration = duration)}
        />
      </Animated>
    );
  }

  private buildButton(): ReactNode {
    return (
      <Tap label="拆红包" radius={37.5} color={0xffffb436} onTap={() => this.open()}>
        <Box width={75} height={75} align="center">
          <Image name="images/ic_open_text.png" width={35} height={36} />
        </Box>
      </Tap>
    );
  }
}

function Lines(lines: RedPacketLines) {
  const { title, subtitle, titleFontSize = 24, subtitleFontSize = 18, subtitleSpacing = 9 } = lines;
  return (
    <Column gap={subtitleSpacing}>
      <Text color={0xffffffff} weight={600} size={titleFontSize}>
        {title}
      </Text>
      {subtitle && (
        <Text color={0xffffffff} weight={600} size={subtitleFontSize}>
          {subtitle}
        </Text>
      )}
    </Column>
  );
}

/** Only its upper part ever shows. */
function Reward({ redPacket: { type, amount = 0, emptyText } }: { redPacket: RedPacket }) {
  return (
    <Box width={243} height={coverHeight} radius={[19, 19, 0, 0]} color={0xffffe3c1}>
      <Column height={190} main="center" gap={9}>
        {type === RedPacketType.empty ? (
          <>
            <Image name="images/ic_circle_logo.png" width={50} height={50} />
            <Text color={reward} size={15}>
              {emptyText ?? "这次木有拆到钱"}
            </Text>
          </>
        ) : (
          <>
            <Row cross="baseline">
              <Text color={reward} size={24} weight={600}>
                ¥
              </Text>
              <Text color={reward} size={60} weight={700} family="DINAlternate" lineHeight={1.1}>
                {yuan(amount)}
              </Text>
            </Row>
            <Text color={reward} size={15}>
              已存入奖学金
            </Text>
          </>
        )}
      </Column>
    </Box>
  );
}
