import { asset, Images } from "@/common/constant/images";
import { Box, Row } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";

/** The round button at the end of the row above a card, which closes it. */
export function CloseRow({ onTap }: { onTap: () => void }) {
  return (
    <Row width="100%" main="end">
      <Tap label="关闭" radius={15} color={0x1affffff} onTap={onTap}>
        <Box width={30} height={30} align="center">
          {asset(Images.closeIcon)}
        </Box>
      </Tap>
    </Row>
  );
}
