import { CentredProgress } from "@/common/component/customized_progress_indicator";
import { asset, Images } from "@/common/constant/images";
import { Box, Stack } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { useViewContext } from "@/toolkit/view_context";

/** A dark page that waits, and can be left. */
export function CommonLoadingPage() {
  const { screen, navigator } = useViewContext();
  return (
    <Box height="100%" color={0xff000000} padding={screen.padding}>
      <Stack width="100%" height="100%">
        <CentredProgress color={0xfff8e71c} />
        <Tap label="关闭" left={10} top={10} onTap={() => navigator.pop()}>
          <Box width={35} height={35} align="center">
            {asset(Images.closeIcon)}
          </Box>
        </Tap>
      </Stack>
    </Box>
  );
}
