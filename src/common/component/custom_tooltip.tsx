import { createRef, type ReactNode, useLayoutEffect, useRef } from "react";
import { dark } from "@/common/constant/colors";
import { Animated } from "@/toolkit/animated";
import { type Animation, AnimationController, curved, Curves } from "@/toolkit/animation";
import type { Edges } from "@/toolkit/box_style";
import { Box } from "@/toolkit/layout";
import { LongPress } from "@/toolkit/long_press";
import { type Rect, rectOf } from "@/toolkit/measure";
import type { OverlayEntry } from "@/toolkit/overlay";
import { platform } from "@/toolkit/platform";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";
import { useViewContext } from "@/toolkit/view_context";

const margin = 10;

interface BubbleProps {
  message: string;
  height?: number;
  padding?: Edges;
  /** From the middle of the content to the bubble. */
  verticalOffset?: number;
  /** Where the bubble goes when there is room both above and below. */
  preferBelow?: boolean;
  onTap?: () => void;
}

interface CustomTooltipProps extends BubbleProps {
  children: ReactNode;
}

/** Offers something to do with its content in a bubble, after a long press. */
export class CustomTooltip extends State<CustomTooltipProps> {
  private readonly content = createRef<HTMLDivElement>();
  private animation!: AnimationController;
  private entry: OverlayEntry | undefined;
  private hiding: Timer | undefined;

  /** Answers whether the bubble was not there yet. */
  ensureTooltipVisible(): boolean {
    this.hiding?.cancel();
    const isNew = !this.entry;
    if (isNew) this.insertBubble();
    void this.animation.forward();
    return isNew;
  }

  protected override initState(): void {
    this.animation = new AnimationController({ duration: 200 });
    this.animation.addStatusListener((status) => {
      if (status === "dismissed") this.removeBubble();
    });
  }

  protected override dispose(): void {
    this.removeBubble();
    this.animation.dispose();
  }

  private insertBubble(): void {
    if (!this.content.current) return;
    const { children: _, onTap, ...bubble } = this.props;
    const choose = () => {
      onTap?.();
      void this.animation.reverse();
    };
    const animation = curved(this.animation, Curves.fastOutSlowIn);
    const target = rectOf(this.content.current);
    this.entry = this.context.overlay.insert(
      <Bubble {...bubble} onTap={choose} animation={animation} target={target} />,
    );
    for (const type of pointerEvents) window.addEventListener(type, this.watch, true);
  }

  private removeBubble(): void {
    this.hiding?.cancel();
    this.entry?.remove();
    this.entry = undefined;
    for (const type of pointerEvents) window.removeEventListener(type, this.watch, true);
  }

  private readonly watch = ({ type, target }: Event): void => {
    // A slow finger on the bubble still finds it there when it lifts.
    if (target instanceof Element && target.closest(".tooltip-bubble")) return;
    if (type === "pointerdown") void this.animation.reverse();
    else if (!this.hiding?.isActive) {
      this.hiding = Timer.once(1500, () => void this.animation.reverse());
    }
  };

  private readonly offer = (): void => {
    if (this.ensureTooltipVisible()) platform.haptic("longPress");
  };

  protected build(): ReactNode {
    return (
      <LongPress onLongPress={this.offer}>
        <div ref={this.content} tabIndex={0} aria-description={this.props.message}>
          {this.props.children}
        </div>
      </LongPress>
    );
  }
}

const pointerEvents = ["pointerdown", "pointerup", "pointercancel"];

function Bubble(props: BubbleProps & { animation: Animation; target: Rect }) {
  const { message, height = 32, padding = { horizontal: 16 }, onTap, animation, target } = props;
  const { verticalOffset = 24, preferBelow = true } = props;
  const { size } = useViewContext().screen;
  const element = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (!element.current) return;
    const { offsetWidth, offsetHeight, style } = element.current;
    const x = target.left + target.width / 2 - offsetWidth / 2;
    const y = target.top + target.height / 2;
    const above = y - verticalOffset - offsetHeight;
    const below = y + verticalOffset;
    const fitsAbove = above >= margin;
    const fitsBelow = below + offsetHeight <= size.height - margin;
    const goesBelow = preferBelow ? fitsBelow || !fitsAbove : fitsBelow && !fitsAbove;
    style.top = `${goesBelow ? Math.min(below, size.height - margin) : Math.max(above, margin)}px`;
    const last = size.width - margin - offsetWidth;
    style.left = `${last < margin ? (size.width - offsetWidth) / 2 : Math.min(Math.max(x, margin), last)}px`;
  });
  return (
    <div
      ref={element}
      className="tooltip-bubble"
      style={{ position: "absolute", width: "max-content", maxWidth: "100%" }}
    >
      <Animated by={animation} style={(value) => ({ opacity: value * 0.9 })}>
        <Tap radius={2} color={0xffffffff} shadow={{ color: 0x33000000, blur: 6 }} onTap={onTap}>
          <Box minHeight={height} padding={padding} align="center">
            <Text size={14} color={dark}>
              {message}
            </Text>
          </Box>
        </Tap>
      </Animated>
    </div>
  );
}
