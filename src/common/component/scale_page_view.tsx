import type { ReactNode } from "react";
import { Animated } from "@/toolkit/animated";
import { Box } from "@/toolkit/layout";
import { Pager } from "@/toolkit/pager";
import type { ViewKey } from "@/toolkit/state";

interface ScalePageViewProps {
  viewKey?: ViewKey<Pager>;
  height?: number;
  itemCount: number;
  itemBuilder: (index: number) => ReactNode;
  initialPage?: number;
  viewportFraction?: number;
  /** How much smaller a page is that is not in the middle. */
  maxScale?: number;
  maxOpacity?: number;
  onPageChanged?: (index: number) => void;
}

/** Pages of which those at the sides are smaller and paler. */
export function ScalePageView(props: ScalePageViewProps) {
  const { height, itemBuilder, maxScale = 0.2, maxOpacity = 0.5, ...pager } = props;
  const { viewportFraction = 0.5 } = props;
  const styleOf = (index: number) => (page: number) => {
    const distance = Math.min(Math.abs(page - index), 1);
    return {
      opacity: 1 - distance * maxOpacity,
      transform: `scale(${1 - distance * maxScale})`,
    };
  };
  return (
    <Box width="100%" height={height ?? "100%"}>
      <Pager
        {...pager}
        viewportFraction={viewportFraction}
        itemBuilder={(index, position) => (
          <Animated by={position} className="fill" style={styleOf(index)}>
            {itemBuilder(index)}
          </Animated>
        )}
      />
    </Box>
  );
}
