import { Image } from "@/toolkit/image";

/** Lies behind everything that shows words; fills the place that it stands in. */
export function WordBackground() {
  return (
    <div className="fill" style={{ pointerEvents: "none" }}>
      <Image name="images/word_bg.jpeg" width="100%" height="100%" fit="cover" />
      <div className="fill" style={{ backgroundColor: "#000000bf" }} />
    </div>
  );
}
