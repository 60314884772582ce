import { Box, Column } from "@/toolkit/layout";

interface DashedLineProps {
  totalLength: number;
  dashLength: number;
  dashPadding: number;
}

/** A line from top to bottom. */
export function DashedLine({ totalLength, dashLength, dashPadding }: DashedLineProps) {
  const count = Math.floor(totalLength / (dashLength + dashPadding));
  return (
    <Column width={1} height={totalLength} main="between">
      {Array.from({ length: count }, (_, index) => (
        <Box key={index} width={1} height={dashLength} color={0x4c888888} />
      ))}
    </Column>
  );
}
