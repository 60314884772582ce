import { Box } from "@/toolkit/layout";

const rim = {
  height: "100%",
  borderRadius: 10,
  boxShadow: "inset 0 0 8px 1px #bf96ed",
};

/** The white card with a violet rim on which the dialogs of the live quiz stand. */
export function HeroDialogBackground({ height }: { height: number }) {
  return (
    <Box height={height} margin={{ horizontal: 24 }} padding={4} radius={12} color={0xffffffff}>
      <div style={rim} />
    </Box>
  );
}
