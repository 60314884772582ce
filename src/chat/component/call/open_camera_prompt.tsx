/*
 * Draws a white tile with a speech bubble and a cat, which passes a tap anywhere on it to its
 * caller.
 */
import { white } from "@/common/constant/colors";
import { Image } from "@/toolkit/image";
import { Box } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";

interface OpenCameraPromptProps {
  width: number;
  height: number;
  onTap: () => void;
}

/** Stands in the place of a camera that may not be used. */
export function OpenCameraPrompt({ width, height, onTap }: OpenCameraPromptProps) {
  // Leaves 20 on either side. The height follows the picture's proportions: a tile 170 wide gets a
  // bubble of 130 by 136.
  const bubbleWidth = width - 40;
  return (
    <Tap width={width} height={height} radius={12} color={white} label="打开相机" onTap={onTap}>
      <div className="place-center">
        <Image
          name="images/chat/open_camera_bubble.png"
          width={bubbleWidth}
          height={(bubbleWidth * 136) / 130}
        />
      </div>
      <Box right={0} bottom={-1}>
        <Image name="images/chat/ic_cat.png" width={36} height={37} />
      </Box>
    </Tap>
  );
}
