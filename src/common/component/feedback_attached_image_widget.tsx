/*
 * Draws a square thumbnail with a delete mark at its upper right corner. A tap on the mark hands
 * the picture's index to the owner; nothing is removed here, so the picture goes when the owner
 * renders without it.
 */
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { fileUrl } from "@/packages/zr_image/advanced_image_provider";
import { Image } from "@/toolkit/image";
import { Box, Stack } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";

interface FeedbackAttachedImageWidgetProps {
  /** The path of the picture. */
  file: string;
  /**
   * Counts from zero, while the label adds one: index 0 is read out as picture 1.
   */
  index: number;
  size: number;
  deleteCallback: (index: number) => void;
}

/** A picture that will go with a message, and can be taken off again. */
export function FeedbackAttachedImageWidget(props: FeedbackAttachedImageWidgetProps) {
  const { file, index, size, deleteCallback } = props;
  // The extra 3 lets the mark stick out above and to the right of the picture: a size of 60 gives
  // a stack of 63.
  return (
    <Stack width={size + 3} height={size + 3}>
      <Box left={0} bottom={0} radius={3} clip>
        <AdvancedImage url={fileUrl(file)} width={size} height={size} fit="cover" alignment="top" />
      </Box>
      <Tap
        label={`删除第${index + 1}图`}
        right={0}
        top={0}
        padding={{ left: 15, bottom: 15 }}
        onTap={() => deleteCallback(index)}
      >
        <Image name="images/ic_delete.png" width={15} height={15} />
      </Tap>
    </Stack>
  );
}
