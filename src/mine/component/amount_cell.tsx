import { Column } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";

/** A number with what it counts. */
export function AmountCell({ amount, label }: { amount: number; label: string }) {
  return (
    <Column flex={1}>
      <Text family="DINCondensed" weight={700} size={28.8}>
        {amount.toFixed(2).replace(/\.00$/, "")}
      </Text>
      <Text size={14.4} color={0xff888888}>
        {label}
      </Text>
    </Column>
  );
}
