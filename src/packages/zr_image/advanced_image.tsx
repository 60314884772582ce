import type { ReactNode } from "react";
import {
  AdvancedNetworkImageProvider,
  type ImageProvider,
  NativeImageProvider,
} from "@/packages/zr_image/advanced_image_provider";
import type { ImageListener, ImageStream } from "@/packages/zr_image/image_stream";
import type { Picture } from "@/packages/zr_image/picture";
import { PictureCanvas, type Tint } from "@/packages/zr_image/picture_canvas";
import { type BoxStyle, boxStyle } from "@/toolkit/box_style";
import { State } from "@/toolkit/state";
import "@/packages/zr_image/advanced_image.css";

interface AdvancedImageProps extends Tint {
  /** Without it the view stays as it is while a picture loads. */
  url: string | null | undefined;
  /** Further addresses of the same picture. */
  urlList?: readonly string[] | undefined;
  /** Without a size the view is as large as the picture. */
  width?: number | string | undefined;
  height?: number | string | undefined;
  /** Without it a picture that is smaller than the view keeps its size. */
  fit?: "contain" | "cover" | "fill" | undefined;
  alignment?: "center" | "top" | "bottom" | "left" | "right" | undefined;
  /** The size to decode to, in physical pixels, for pictures that may be much larger. */
  cacheWidth?: number | undefined;
  cacheHeight?: number | undefined;
  useNativeDecode?: boolean | undefined;
  useFadeAnimation?: boolean | undefined;
  /** Behind the picture; with `radius` and `clip` it cuts the picture's corners. */
  decoration?: BoxStyle | undefined;
  /** The colour behind the picture where there is no `decoration`. */
  colorDecoration?: number | undefined;
  placeHolder?: ReactNode;
}

/** A remote picture, still or moving. */
export class AdvancedImage extends State<AdvancedImageProps> {
  private provider: ImageProvider | undefined;
  private stream: ImageStream | undefined;
  private picture: Picture | undefined;
  private fadesIn = false;
  private isListening = false;
  private error: unknown;
  private handledError: unknown;

  private readonly listener: ImageListener = {
    onPicture: (picture, isPresent) => {
      this.settleError();
      if (picture === this.picture) return;
      this.setState(() => {
        if (!this.picture) this.fadesIn = !isPresent && (this.props.useFadeAnimation ?? true);
        this.replacePicture(picture);
      });
    },
    onError: (error) => {
      if (error !== this.handledError) this.error = error;
    },
  };

  protected override initState(): void {
    this.provider = providerOf(this.props);
    this.stream = this.provider?.resolve();
    this.listen(this.isFront);
  }

  protected override frontChanged(isFront: boolean): void {
    this.listen(isFront);
  }

  /** A picture that failed is tried again whenever the view around this one is built again. */
  protected override didUpdateWidget(): void {
    const provider = providerOf(this.props);
    const isSame = provider ? provider.equals(this.provider) : !this.provider;
    if (isSame && this.error === undefined) return;
    this.provider = provider;
    this.changeStream(provider?.resolve());
  }

  protected override dispose(): void {
    this.listen(false);
    this.replacePicture(undefined);
  }

  protected build(): ReactNode {
    const { width, height, fit = "scale-down", alignment, placeHolder } = this.props;
    const { color, colorBlendMode, colorDecoration } = this.props;
    const decoration = this.props.decoration ?? { color: colorDecoration };
    return (
      <div aria-hidden className="picture" style={boxStyle({ ...decoration, width, height })}>
        {this.picture ? (
          <PictureCanvas
            picture={this.picture}
            fadesIn={this.fadesIn}
            color={color}
            colorBlendMode={colorBlendMode}
            style={{
              width: width === undefined ? undefined : "100%",
              height: height === undefined ? undefined : "100%",
              objectFit: fit,
              objectPosition: alignment,
            }}
          />
        ) : (
          placeHolder
        )}
      </div>
    );
  }

  /** A view that is covered wants no picture, but keeps the one that it has. */
  private listen(isListening: boolean): void {
    if (isListening === this.isListening) return;
    this.isListening = isListening;
    if (isListening) this.stream?.addListener(this.listener);
    else this.stream?.removeListener(this.listener);
  }

  private changeStream(stream: ImageStream | undefined): void {
    this.settleError();
    if (this.isListening) this.stream?.removeListener(this.listener);
    this.replacePicture(undefined);
    this.stream = stream;
    if (this.isListening) stream?.addListener(this.listener);
  }

  private settleError(): void {
    this.handledError = this.error;
    this.error = undefined;
  }

  private replacePicture(picture: Picture | undefined): void {
    this.picture?.release();
    this.picture = picture?.hold();
  }
}

function providerOf(props: AdvancedImageProps): ImageProvider | undefined {
  const { url, urlList, cacheWidth, cacheHeight } = props;
  if (!url) return undefined;
  return props.useNativeDecode
    ? new NativeImageProvider(url, { width: cacheWidth, height: cacheHeight })
    : new AdvancedNetworkImageProvider(url, { urlList, cacheWidth, cacheHeight });
}
