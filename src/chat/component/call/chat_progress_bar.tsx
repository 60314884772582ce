import type { ReactNode } from "react";
import { Box, Row } from "@/toolkit/layout";
import { State } from "@/toolkit/state";

/** A dash for each line of the dialogue, lit up to the current one. */
export class ChatProgressBar extends State<{ sentenceCount: number }> {
  private current = 0;

  setCurSentence(index: number): void {
    this.setState(() => (this.current = index));
  }

  protected build(): ReactNode {
    const dashes = Array.from({ length: this.props.sentenceCount }, (_, index) => (
      <Box
        key={index}
        width={12}
        height={4}
        color={index <= this.current ? 0xfafde234 : 0x66575757}
      />
    ));
    return <Row gap={3}>{dashes}</Row>;
  }
}
