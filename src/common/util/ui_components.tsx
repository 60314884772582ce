/*
 * Draws a white row of full width with centred text that closes the route it is shown in when
 * tapped; height, text and style fall back to 50, 关闭 and a dark size 15.
 */
import { dark } from "@/common/constant/colors";
import { Box } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text, type TextStyle } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";

interface CloseButtonProps {
  height?: number;
  text?: string;
  textStyle?: TextStyle;
}

const plainStyle: TextStyle = { color: dark, size: 15 };

/** The last row of sheets and pickers. */
export function ActionSheetCloseButton(props: CloseButtonProps) {
  const { height = 50, text = "关闭", textStyle = plainStyle } = props;
  // The route is read from this context at the tap; where there is none, the tap does nothing.
  const context = useViewContext();
  return (
    <Tap width="100%" color={0xffffffff} onTap={() => context.route?.close()}>
      <Box height={height} align="center">
        <Text {...textStyle}>{text}</Text>
      </Box>
    </Tap>
  );
}
