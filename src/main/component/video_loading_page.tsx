/*
 * Fills its place with black and a centred progress indicator; it keeps no state and loads
 * nothing.
 */
import { CustomizedProgressIndicator } from "@/common/component/customized_progress_indicator";
import { Box } from "@/toolkit/layout";

/** Stands where videos will be. */
export function VideoLoadingPage() {
  return (
    <Box height="100%" color={0xff000000} align="center">
      <CustomizedProgressIndicator progressColor={0xfff8e71c} />
    </Box>
  );
}
