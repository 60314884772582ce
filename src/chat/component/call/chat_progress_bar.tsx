/*
 * A row of dashes that shrink to fit the screen, with the current index held as state.
 */
import type { ReactNode } from "react";
import { Box, Row } from "@/toolkit/layout";
import { State } from "@/toolkit/state";

const gap = 3;

/** A dash for each line of the dialogue, lit up to the current one. */
export class ChatProgressBar extends State<{ sentenceCount: number }> {
  private current = 0;

  setCurSentence(index: number): void {
    this.setState(() => (this.current = index));
  }

  protected build(): ReactNode {
    const { sentenceCount } = this.props;
    const room = this.context.screen.width - 32;
    // At a width of 375, 20 lines would allow 14.15 each and are capped at 12; 40 lines get 343 /
    // 40 - 3, about 5.6.
    const width = Math.min(12, room / sentenceCount - gap);
    const dashes = Array.from({ length: sentenceCount }, (_, index) => (
      <Box
        key={index}
        width={width}
        height={4}
        color={index <= this.current ? 0xfafde234 : 0x66575757}
      />
    ));
    return <Row gap={gap}>{dashes}</Row>;
  }
}
