/*
 * Shows a yellow line saying that the word is marked as mastered, with a small outlined button
 * beside it. It keeps no state of its own: a tap on the button only calls `onResetClick`, so the
 * parent does the undoing and decides when this line goes away.
 */
import { QZFonts } from "@/common/constant/fonts";
import { Image } from "@/toolkit/image";
import { Row } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Span, Text } from "@/toolkit/text";

const color = 0xffffda18;

/** Says that the learner knows the word, and takes that back. */
export function WordRecallButton({ onResetClick }: { onResetClick: () => void }) {
  return (
    <Row>
      <Text size={14} color={color}>
        {"被标记为 「"}
        <Span weight={QZFonts.medium}>已掌握</Span>
        {"」 "}
      </Text>
      <Tap width={56} height={20} radius={10} border={{ width: 0.5, color }} onTap={onResetClick}>
        <Row height="100%" main="center" gap={3}>
          <Image name="images/word_feed/ic_recall_small.png" width={12} height={12} />
          <Text size={12} weight={QZFonts.medium} color={color}>
            撤销
          </Text>
        </Row>
      </Tap>
    </Row>
  );
}
