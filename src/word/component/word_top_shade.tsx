/*
 * Lays a black gradient over the top of the screen, including the safe area, and lets touches pass
 * through to what lies below.
 */
import { Box } from "@/toolkit/layout";
import { useViewContext } from "@/toolkit/view_context";

/** Darkens a feed behind the bars at its top. */
export function WordTopShade({ hasCounts }: { hasCounts: boolean }) {
  const { padding } = useViewContext().screen;
  // With counts, the shade stays nearly black for 90% of its height.
  const end = hasCounts ? "#000000ee 90%, transparent" : "transparent";
  return (
    <div className="fill" style={{ pointerEvents: "none" }}>
      <Box
        left={0}
        right={0}
        top={0}
        height={padding.top + (hasCounts ? 110 : 72)}
        background={`linear-gradient(black, ${end})`}
      />
    </div>
  );
}
