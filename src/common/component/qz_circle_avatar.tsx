import { light } from "@/common/constant/colors";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { Image } from "@/toolkit/image";
import { Box } from "@/toolkit/layout";
import { useViewContext } from "@/toolkit/view_context";

interface QZCircleAvatarProps {
  radius: number;
  /** A web address, or one of the app's own pictures. */
  avatarUrl?: string | null | undefined;
  /** Shows while there is no picture. */
  backgroundColor?: number;
  /** Of a ring around the avatar. */
  borderWidth?: number;
  borderColor?: number;
}

export function QZCircleAvatar(props: QZCircleAvatarProps) {
  const { radius, avatarUrl, backgroundColor = light } = props;
  const { borderWidth = 0, borderColor = 0xffffffff } = props;
  const size = 2 * radius;
  const avatar = (
    <Box width={size} height={size} radius={radius} color={backgroundColor} clip>
      {avatarUrl && <Picture url={avatarUrl} size={size} />}
    </Box>
  );
  if (borderWidth === 0) return avatar;
  const ring = { width: borderWidth, color: borderColor };
  return (
    <Box width={size + 2 * borderWidth} radius={radius + borderWidth} border={ring}>
      {avatar}
    </Box>
  );
}

/** Decoded no larger than it is shown. */
function Picture({ url, size }: { url: string; size: number }) {
  const pixels = size * useViewContext().screen.pixelRatio;
  if (!url.startsWith("http")) return <Image name={url} width={size} height={size} fit="cover" />;
  return (
    <AdvancedImage
      url={url}
      width={size}
      height={size}
      fit="cover"
      useNativeDecode
      cacheWidth={pixels}
      cacheHeight={pixels}
    />
  );
}
