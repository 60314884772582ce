/*
 * Draws a row of full width that shows either a spinner or a prompt, and asks for more on a tap.
 * It holds no state; the owner switches `isLoading`.
 */
import { CustomActivityIndicator } from "@/common/component/custom_activity_indicator";
import { grey, yellow } from "@/common/constant/colors";
import { Box } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface LoadMoreWidgetProps {
  isLoading: boolean;
  loadMore?: (() => void) | undefined;
  text?: string;
}

/** The last row of a list that has more to show. */
export function LoadMoreWidget({ isLoading, loadMore, text }: LoadMoreWidgetProps) {
  // The handler is withheld during loading, so that impatient taps do not start a second request.
  // Without `loadMore` the prompt is shown but a tap has no effect.
  return (
    <Tap width="100%" onTap={isLoading ? undefined : loadMore}>
      <Box padding={{ vertical: 20 }} align="center">
        {isLoading ? (
          <CustomActivityIndicator lineColor={yellow} />
        ) : (
          <Text color={grey} size={12}>
            {text ?? "点击加载更多"}
          </Text>
        )}
      </Box>
    </Tap>
  );
}
