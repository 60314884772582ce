import type { CSSProperties, ReactNode } from "react";
import type { Edges } from "@/toolkit/box_style";
import { Box } from "@/toolkit/layout";

interface CustomizedCollectionWidgetProps {
  itemCount: number;
  itemBuilder: (index: number) => ReactNode;
  /** How many items make a line. */
  crossAxisCount: number;
  /** Between two lines. */
  mainAxisSpacing: number;
  /** Between two items of a line. */
  crossAxisSpacing: number;
  /** The width of each item in heights; without it items are as high as their content. */
  childAspectRatio?: number;
  contentPadding?: Edges;
}

/** A small grid that shows all of its items at once. */
export function CustomizedCollectionWidget(props: CustomizedCollectionWidgetProps) {
  const { itemCount, itemBuilder, crossAxisCount, childAspectRatio, contentPadding } = props;
  const { mainAxisSpacing, crossAxisSpacing } = props;
  const grid: CSSProperties = {
    display: "grid",
    gridTemplateColumns: `repeat(${crossAxisCount}, minmax(0, 1fr))`,
    gap: `${mainAxisSpacing}px ${crossAxisSpacing}px`,
    alignItems: "center",
  };
  const cell: CSSProperties = { display: "grid", aspectRatio: childAspectRatio, minHeight: 0 };
  return (
    <Box width="100%" padding={contentPadding}>
      <div style={grid}>
        {Array.from({ length: itemCount }, (_, index) => (
          <div key={index} style={cell}>
            {itemBuilder(index)}
          </div>
        ))}
      </div>
    </Box>
  );
}
