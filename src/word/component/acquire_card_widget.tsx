/*
 * Plays the arrival of a card as a chain of timed steps, from the darkening of the screen to the
 * dismissal. `initState` sets timers that fade in the card and swap the Lottie numbers in
 * `animations`; at 2300 ms the card becomes tappable. A tap runs `take`, which after 310 ms runs
 * `leave`: the fades run back while the Lottie square flies to the destination.
 * `onUpdateCardCount` is called when the flight ends, and `onDismiss` follows once the shade is
 * gone.
 */
import type { ReactNode } from "react";
import { onQZEvent } from "@/common/util/applog";
import { Animated } from "@/toolkit/animated";
import { AnimationController } from "@/toolkit/animation";
import { Image } from "@/toolkit/image";
import { Box, Column } from "@/toolkit/layout";
import { Lottie } from "@/toolkit/lottie";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Timer, wait } from "@/toolkit/timer";
import { heroPicture } from "@/word/util/hero_picture";

interface AcquireCardWidgetProps {
  /** The invitation that has brought the card. */
  invitationToken: string;
  /** Where the card flies in the end. */
  destinationPosition?: { x: number; y: number };
  /** The card has arrived. */
  onUpdateCardCount?: () => void;
  onDismiss?: () => void;
}

const card = { width: 238, height: 91 };
const gap = 16;
const opacity = (value: number) => ({ opacity: value });

/** Covers the screen and hands the learner a new revival card. */
export class AcquireCardWidget extends State<AcquireCardWidgetProps> {
  private readonly shade = this.own(new AnimationController({ duration: 300 }));
  private readonly cardFade = this.own(new AnimationController({ duration: 300 }));
  private readonly press = this.own(new AnimationController({ duration: 150 }));
  /**
   * Moves the Lottie square alone; the card picture below it fades out where it stands.
   */
  private readonly flight = this.own(new AnimationController({ duration: 250 }));
  /** Those that are seen, by their number. */
  private animations: readonly number[] = [];
  private isTappable = false;

  protected override initState(): void {
    this.report("show");
    void this.shade.forward();
    this.after(300, () => {
      void this.cardFade.forward();
      this.play(1);
    });
    // The flag is set before `play`, because the rebuild that `play` causes is what gives the
    // `Tap` its handler. Numbers 1 and 2 are both mounted for 50 ms, so the second is in place
    // before the first is removed.
    this.after(2300, () => {
      this.isTappable = true;
      this.play(1, 2);
    });
    this.after(2350, () => this.play(2));
  }

  private after(time: number, run: () => void): void {
    this.own(Timer.once(time, run));
  }

  private play(...animations: number[]): void {
    this.setState(() => (this.animations = animations));
  }

  private report(type: string): void {
    const extMap = { type, invitation_code: this.props.invitationToken };
    onQZEvent("get_relive_card", { extMap });
  }

  private readonly take = (): void => {
    this.isTappable = false;
    this.report("click");
    // Down and up take 150 ms each, so the press is over at 300 ms, just before `leave` begins at
    // 310 ms.
    void this.press.forward().then(() => this.press.reverse());
    this.play(2, 3);
    this.after(10, () => this.play(3));
    this.after(310, () => void this.leave());
  };

  /**
   * Both fades take 300 ms. The flight starts 50 ms into them and takes 250 ms, so the two end at
   * about the same time; awaiting `faded` keeps `onDismiss` from coming before the shade has gone.
   */
  private async leave(): Promise<void> {
    void this.cardFade.reverse();
    const faded = this.shade.reverse();
    await wait(50);
    await this.flight.forward();
    this.props.onUpdateCardCount?.();
    await faded;
    this.props.onDismiss?.();
  }

  protected build(): ReactNode {
    const { width, height, padding } = this.context.screen;
    const { x, y } = this.props.destinationPosition ?? {};
    const raised = padding.top > 0 ? 30 : 45;
    // Centres the square, the gap and the card, then lifts them by half of `raised`. A screen of
    // 360 by 800 without top padding gives (800 - 16 - 360 - 91 - 45) / 2 = 144.
    const top = (height - gap - width - card.height - raised) / 2;
    // The way from the square's centre to the destination. With a width of 360 and a top of 144,
    // the target (40, 60) gives (-140, -264). Without a target the way is zero, yet the flight
    // still takes its time, so the callbacks keep their order.
    const [wayX, wayY] =
      x === undefined || y === undefined ? [0, 0] : [x - width / 2, y - top - width / 2];
    const fly = (way: number) => ({ transform: `translate(${wayX * way}px, ${wayY * way}px)` });
    return (
      <div className="fill">
        <Animated by={this.shade} className="fill" style={opacity}>
          <Box height="100%" color={0xb30e0720} />
        </Animated>
        <Column gap={gap} padding={{ top }}>
          <Animated by={this.flight} style={fly}>
            <Box width={width} height={width}>
              {this.animations.map((number) => (
                <Lottie
                  key={number}
                  name={`assets/lottie/get_card_${number}.json`}
                  repeat={number === 2}
                  left={0}
                  top={0}
                  width={width}
                  height={width}
                />
              ))}
            </Box>
          </Animated>
          <Animated by={this.cardFade} style={opacity}>
            <Animated
              by={this.press}
              style={(value) => ({ transform: `scale(${1 - 0.1 * value})` })}
            >
              <Tap
                label="收下复活卡"
                feedback={false}
                onTap={this.isTappable ? this.take : undefined}
              >
                <Image name={heroPicture("ic_acquire_card")} {...card} />
              </Tap>
            </Animated>
          </Animated>
        </Column>
      </div>
    );
  }
}
