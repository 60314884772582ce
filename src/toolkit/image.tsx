import { assetAddress } from "@/toolkit/assets";
import { type BoxStyle, boxStyle } from "@/toolkit/box_style";
import { css } from "@/toolkit/color";

interface ImageProps extends Omit<BoxStyle, "color"> {
  /** The name of one of the app's pictures. */
  name: string;
  fit?: "contain" | "cover" | "fill" | undefined;
  /** Draws the picture's shape in one colour. */
  tint?: number | undefined;
  /** What the picture says to those who do not see it; without it the picture is decoration. */
  label?: string | undefined;
}

/** One of the app's own pictures. */
export function Image({ name, fit = "contain", tint, label = "", ...style }: ImageProps) {
  const address = assetAddress(name);
  const look = { ...boxStyle(style), objectFit: fit };
  if (tint === undefined) return <img src={address} alt={label} style={look} />;
  const size = fit === "fill" ? "100% 100%" : fit;
  const mask = `url("${address}") center / ${size} no-repeat`;
  // The picture itself gives the size that is left out; it lies out of sight.
  const shape = { backgroundColor: css(tint), mask, WebkitMask: mask, objectPosition: "-9999px" };
  return <img src={address} alt={label} style={{ ...look, ...shape }} />;
}
