/*
 * A small pill with text and arrow that leaves the action to its caller.
 */
import { Image } from "@/toolkit/image";
import { Row } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

/**
 * The ground of the pill repeats this colour at about a tenth of its opacity (0x1a of 0xff), so
 * change both together.
 */
const orange = 0xfff58c14;

export function ModifyPlanButton({ onTap }: { onTap: () => void }) {
  return (
    <Tap radius={25} color={0x1af58c14} onTap={onTap}>
      <Row width={80} height={22} main="center" gap={4}>
        <Text size={13} weight={600} color={orange}>
          修改计划
        </Text>
        <Image name="images/ic_arrow_next.png" width={6} tint={orange} />
      </Row>
    </Tap>
  );
}
