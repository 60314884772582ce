import { Image } from "@/toolkit/image";
import { Box } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { useViewContext } from "@/toolkit/view_context";

const iconSize = 18;
const inset = 16;

/** Closes a dialog that fills the screen, from its top right corner. */
export function ShadowCloseButton() {
  const { route, screen } = useViewContext();
  return (
    <Box top={screen.padding.top} right={0}>
      <Tap label="关闭" padding={inset} onTap={() => route?.close()}>
        <Image name="images/chat/ic_close_shadow.png" width={iconSize} height={iconSize} />
      </Tap>
    </Box>
  );
}
