/*
 * Draws one segment for each photo and gives the current one the highlight colour; below two
 * photos it draws nothing. Segments have the given width, or divide the full width evenly without
 * one.
 */
import { yellow } from "@/common/constant/colors";
import { Box, Row } from "@/toolkit/layout";

interface PhotoBrowseIndicatorProps {
  photoCount: number;
  currentIndex: number;
  /** Of a segment; without it they share the room. */
  rectWidth?: number;
  height?: number;
  padding?: number;
  normalColor?: number;
  highlightColor?: number;
  isRounded?: boolean;
}

/** Tells which of somebody's photos is showing. */
export function PhotoBrowseIndicator(props: PhotoBrowseIndicatorProps) {
  const { photoCount, currentIndex, rectWidth, height = 6, padding = 8 } = props;
  const { normalColor = 0x33ffffff, highlightColor = yellow, isRounded = true } = props;
  if (photoCount < 2) return null;
  const left = isRounded ? height : 0;
  // Rounds just the outer ends of the whole row. With three photos and height 6, the first segment
  // gets [6, 0, 0, 6], the middle one zeros and the last [0, 6, 6, 0].
  const radius = (index: number) => {
    const [start, end] = [index === 0 ? left : 0, index === photoCount - 1 ? left : 0];
    return [start, end, end, start] as const;
  };
  return (
    <Row width={rectWidth === undefined ? "100%" : undefined} gap={padding}>
      {Array.from({ length: photoCount }, (_, index) => (
        <Box
          key={index}
          flex={rectWidth === undefined ? 1 : undefined}
          width={rectWidth}
          height={height}
          radius={radius(index)}
          color={index === currentIndex ? highlightColor : normalColor}
        />
      ))}
    </Row>
  );
}
