import { yellow } from "@/common/constant/colors";
import { Box, Row } from "@/toolkit/layout";

/** Filled from the left to a part of its width. */
export function ProgressBar(props: { progress: number; trackColor?: number }) {
  const { progress, trackColor } = props;
  return (
    <Box width="100%" height={8} radius={4} color={trackColor}>
      <Box width={`${progress * 100}%`} height={8} radius={4} color={0xff2a4dff} />
    </Box>
  );
}

interface CustomProgressSegmentProps {
  total: number;
  /** Counted from 1. */
  progress: number;
  progressColor?: number;
  cornerRadius?: number;
  indicatorWidth?: number;
  indicatorHeight?: number;
  /** Also highlights the steps before the one reached. */
  highlightAllProgress?: boolean;
}

const plain = 0x0d000000;

/** The steps of something, with the one that is reached. */
export function CustomProgressSegment(props: CustomProgressSegmentProps) {
  const { total, progress, progressColor = yellow, cornerRadius = 1 } = props;
  const { indicatorWidth = 22, indicatorHeight = 6, highlightAllProgress = false } = props;
  const isReached = (step: number) =>
    highlightAllProgress ? step < progress : step === progress - 1;
  return (
    <Row gap={3}>
      {Array.from({ length: total }, (_, step) => (
        <Box
          key={step}
          width={indicatorWidth}
          height={indicatorHeight}
          radius={cornerRadius}
          color={isReached(step) ? progressColor : plain}
        />
      ))}
    </Row>
  );
}
