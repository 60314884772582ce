import { CentredProgress } from "@/common/component/customized_progress_indicator";
import { Box } from "@/toolkit/layout";

/** Stands where videos will be. */
export function VideoLoadingPage() {
  return (
    <Box height="100%" color={0xff000000}>
      <CentredProgress color={0xfff8e71c} />
    </Box>
  );
}
