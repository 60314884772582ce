/*
 * Draws a tappable column with a number above its label. A whole number loses its decimals and
 * others keep two, so 12 shows as "12" and 12.5 as "12.50".
 */
import { grey } from "@/common/constant/colors";
import { Column } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

/** A number with what it counts. */
export function AmountCell(props: { amount: number; label: string; onTap: () => void }) {
  const { amount, label, onTap } = props;
  return (
    <Tap flex={1} onTap={onTap}>
      <Column>
        <Text family="DINCondensed" weight={700} size={28.8}>
          {amount.toFixed(2).replace(/\.00$/, "")}
        </Text>
        <Text size={14.4} color={grey}>
          {label}
        </Text>
      </Column>
    </Tap>
  );
}
