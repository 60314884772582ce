import { white } from "@/common/constant/colors";
import { screenHeight } from "@/common/util/ui_utils";
import { Box } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

/** Says that the words or videos of a page did not come. */
export function LoadRetryView({ onTap }: { onTap: () => void }) {
  return (
    <Tap height="100%" color={0xff000000} onTap={onTap}>
      <Box height="100%" padding={{ top: screenHeight() * 0.06 }} align="center">
        <Text color={white}>加载失败，点击重试</Text>
      </Box>
    </Tap>
  );
}
