/*
 * Lets the user open one or two red packets over a darkened page, one after the other. Three
 * animations carry this: the entrance runs when the view appears, the swap puts the first card
 * away and brings the second forward, and the exit fades everything out. A card reports when it is
 * open, and after a rest either the swap or the exit follows. The view then closes its route or
 * tells its parent, depending on inDialog.
 */
import type { ReactNode } from "react";
import { cardHeight, cardWidth, RedPacketCard } from "@/common/component/red_packet_card";
import { SafeState } from "@/common/component/safe_state";
import { type RedPacket, RedPacketType } from "@/common/model/red_packet";
import { Animated } from "@/toolkit/animated";
import { AnimationController, Curves } from "@/toolkit/animation";
import { Stack } from "@/toolkit/layout";
import { Timer } from "@/toolkit/timer";

interface BonusWidgetProps {
  /** Two are shown at most; the first is opened first. */
  redPackets: readonly RedPacket[];
  /** Whether the view closes its route at the end. */
  inDialog?: boolean;
  /** Told at the end when the view is in no dialog. */
  onAnimationCompleted?: () => void;
  onClickRedPacket?: (index: number) => void;
}

const rest = 1500;
const peek = 22;
const darkTypes = new Set([RedPacketType.wordLearning, RedPacketType.wordReview]);

/**
 * Squeezes a step into the first part of an animation: with an end of 1/3, a value of 1/6 gives
 * 0.5, and from 1/3 on it stays 1.
 */
const within = (value: number, end: number) => Math.min(value / end, 1);
const between = (from: number, to: number, share: number) => from + (to - from) * share;

/** Red packets to open, over a darkened page. */
export class BonusWidget extends SafeState<BonusWidgetProps> {
  private entrance!: AnimationController;
  private swap!: AnimationController;
  private exit!: AnimationController;
  /**
   * Decides which card of a pair takes taps: the front one while false, the back one once the swap
   * is over.
   */
  private isFrontDone = false;

  protected override initState(): void {
    super.initState();
    this.entrance = this.own(new AnimationController({ duration: 300 }));
    this.swap = this.own(new AnimationController({ duration: 300 }));
    this.exit = this.own(new AnimationController({ duration: 100 }));
    void this.entrance.forward();
  }

  protected override dispose(): void {
    for (const animation of [this.entrance, this.swap, this.exit]) animation.dispose();
    super.dispose();
  }

  private get redPackets(): readonly RedPacket[] {
    // The last packet is counted in this cut list, so with three in the props the second one still
    // leads to the exit.
    return this.props.redPackets.slice(0, 2);
  }

  private onOpened(index: number): void {
    const isLast = index === this.redPackets.length - 1;
    // With two packets, index 0 leads to the swap and index 1 to the exit; a single packet goes
    // straight to the exit.
    this.own(Timer.once(rest, () => void (isLast ? this.leave() : this.showNext())));
  }

  private async showNext(): Promise<void> {
    await this.swap.forward();
    this.setState(() => (this.isFrontDone = true));
  }

  private async leave(): Promise<void> {
    await this.exit.forward();
    // Waits for the fade, which closing the route earlier would cut short.
    if (this.props.inDialog) this.context.route?.close();
    else this.props.onAnimationCompleted?.();
  }

  protected build(): ReactNode {
    const { redPackets } = this;
    const [first] = redPackets;
    const darkness = first && darkTypes.has(first.type) ? 0.85 : 0.65;
    // Full darkness is reached after a third of the entrance, 100 of its 300 milliseconds.
    const darken = (value: number) => ({ opacity: darkness * within(value, 1 / 3) });
    const grow = (value: number) => ({
      opacity: within(value, 2 / 3),
      transform: `scale(${between(0.7, 1, Curves.easeOutExpo(value))})`,
    });
    return (
      <Animated by={this.exit} className="fill" style={(value) => ({ opacity: 1 - value })}>
        <Animated by={this.entrance} className="fill" style={darken}>
          <div className="fill" style={{ backgroundColor: "black" }} />
        </Animated>
        <Animated by={this.entrance} className="place-center" style={grow}>
          {redPackets.length > 1 ? this.buildPair() : this.buildCard(0)}
        </Animated>
      </Animated>
    );
  }

  private buildPair(): ReactNode {
    const back = (value: number) => {
      const share = Curves.easeOutCubic(value);
      // At a scale of 0.9 the upper edge drops by a twentieth of the card's height, and the first
      // shift lifts it back, so the card shows 22 pixels above the front one. At the end it has
      // its full size and lies 22 lower, where the front card was.
      const shift = between(-0.05 * cardHeight, peek, share);
      return {
        opacity: between(0.8, 1, within(value, 1 / 3)),
        bottom: peek,
        transform: `translateY(${shift}px) scale(${between(0.9, 1, share)})`,
      };
    };
    // Starts 22 pixels down to leave the back card's edge in view, then sinks 40 more while it
    // fades during the first two thirds of the swap.
    const front = (value: number) => ({
      opacity: 1 - within(value, 2 / 3),
      transform: `translateY(${peek + 40 * Curves.easeOutExpo(value)}px)`,
    });
    return (
      <Stack width={cardWidth} height={cardHeight + peek}>
        <Animated by={this.swap} className="fill" style={back}>
          <div inert={!this.isFrontDone}>{this.buildCard(1)}</div>
        </Animated>
        <div className="fill" inert={this.isFrontDone}>
          <Animated by={this.swap} style={front}>
            {this.buildCard(0)}
          </Animated>
        </div>
      </Stack>
    );
  }

  private buildCard(index: number): ReactNode {
    const redPacket = this.redPackets[index];
    return (
      redPacket && (
        <RedPacketCard
          redPacket={redPacket}
          onOpen={() => this.props.onClickRedPacket?.(index)}
          onOpened={() => this.onOpened(index)}
        />
      )
    );
  }
}
