import { type CSSProperties, useLayoutEffect, useRef } from "react";
import type { Picture } from "@/packages/zr_image/picture";
import { css } from "@/toolkit/color";

export interface Tint {
  /** Painted over the picture, or in its shape where no mode is given. */
  color?: number | undefined;
  colorBlendMode?: GlobalCompositeOperation | undefined;
}

interface PictureCanvasProps extends Tint {
  picture: Picture;
  fadesIn: boolean;
  style: CSSProperties;
}

export function PictureCanvas({ picture, fadesIn, style, ...tint }: PictureCanvasProps) {
  const canvas = useRef<HTMLCanvasElement & HTMLImageElement>(null);
  const movesByItself = picture.address !== undefined && tint.color === undefined;
  useLayoutEffect(() => {
    const element = canvas.current;
    if (!element) return;
    if (fadesIn) element.animate({ opacity: [0, 1] }, 300);
    // Some browsers keep the pixels of a removed canvas for long.
    return () => void (element.width = 0);
  }, []);
  useLayoutEffect(() => {
    if (canvas.current && !movesByItself) draw(canvas.current, picture, tint);
  }, [picture, tint.color, tint.colorBlendMode]);
  if (movesByItself) return <img ref={canvas} src={picture.address} alt="" style={style} />;
  return <canvas ref={canvas} style={style} />;
}

/** A canvas that only takes finished pixels costs nothing while the page around it scrolls. */
function draw(canvas: HTMLCanvasElement, { pixels }: Picture, tint: Tint): void {
  const { width, height } = pixels;
  const easel = new OffscreenCanvas(width, height);
  const context = easel.getContext("2d");
  if (!context) return;
  context.drawImage(pixels, 0, 0);
  if (tint.color !== undefined) {
    context.globalCompositeOperation = tint.colorBlendMode ?? "source-in";
    context.fillStyle = css(tint.color);
    context.fillRect(0, 0, width, height);
  }
  // The canvas keeps its own proportions otherwise.
  canvas.width = width;
  canvas.height = height;
  canvas.getContext("bitmaprenderer")?.transferFromImageBitmap(easel.transferToImageBitmap());
}
