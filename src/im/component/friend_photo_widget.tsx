import { CentredProgress } from "@/common/component/customized_progress_indicator";
import { pale, white } from "@/common/constant/colors";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { fileUrl } from "@/packages/zr_image/advanced_image_provider";
import { Box } from "@/toolkit/layout";
import { useViewContext } from "@/toolkit/view_context";

interface FriendPhotoWidgetProps {
  /** An address, or the path of a file. */
  photoUrl: string;
}

/** A photo that fills its place. */
export function FriendPhotoWidget({ photoUrl }: FriendPhotoWidgetProps) {
  const { width, height, pixelRatio } = useViewContext().screen;
  const isNetwork = /^[a-z][a-z\d+.-]*:/i.test(photoUrl);
  return (
    <AdvancedImage
      url={isNetwork ? photoUrl : fileUrl(photoUrl)}
      width="100%"
      height="100%"
      fit="cover"
      // Half as fine as the screen is fine enough.
      cacheWidth={(width * pixelRatio) / 2}
      cacheHeight={(height * pixelRatio) / 2}
      useNativeDecode
      useFadeAnimation={false}
      placeHolder={
        isNetwork && (
          <Box width="100%" height="100%" color={pale}>
            <CentredProgress color={white} />
          </Box>
        )
      }
    />
  );
}
