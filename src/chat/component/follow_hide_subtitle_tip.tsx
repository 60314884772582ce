/*
 * Praises the score and announces that the English subtitle will be hidden; it has no timer, so
 * its parent decides how long it stays.
 */
import { Image } from "@/toolkit/image";
import { Column, Row } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";

const color = 0xf2202020;

/** Shows before the English text goes. */
export function FollowHideSubtitleTip({ score = 0 }: { score: number | undefined }) {
  return (
    <Column gap={8}>
      <Row gap={4}>
        <Text size={16} color={color}>
          {score}分，厉害！
        </Text>
        <Image name="images/ic_finished_congratulation.png" width={24} height={22} />
      </Row>
      <Text size={16} color={color}>
        下面为你隐藏英文字幕
      </Text>
    </Column>
  );
}
