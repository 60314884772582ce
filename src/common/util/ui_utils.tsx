import { homeKey } from "@/common/util/home_key";
import { Curves } from "@/toolkit/animation";
import { measureText } from "@/toolkit/measure";
import { platform } from "@/toolkit/platform";
import { Screen } from "@/toolkit/screen";
import { wait } from "@/toolkit/timer";

/** Closes the route on top, unless it is the main page. */
export function safePopRoute(): void {
  homeKey.context?.navigator.pop();
}

export const dismissAfter = () => wait(3000);

const slideFrom = (x: number, y: number) => (value: number) => {
  const rest = (1 - Curves.fastOutSlowIn(value)) * 100;
  return { transform: `translate(${x * rest}%, ${y * rest}%)` };
};

/** Styles for `Animated` that slide bars and panels in from the side that they are named after. */
export const commonSlideLeft = slideFrom(1, 0);
export const commonSlideBottom = slideFrom(0, 1);
export const commonSlideTop = slideFrom(0, -1);

const screen = new Screen();

/** The longer side of the screen, however the phone is held. */
export const screenHeight = () => Math.max(screen.width, screen.height);
export const screenWidth = () => Math.min(screen.width, screen.height);
export const screenHeightPix = () => screenHeight() * screen.pixelRatio;
export const screenWidthPix = () => screenWidth() * screen.pixelRatio;
export const isLargeScreen = () => screenHeight() > 850;

/** The line height that Android's texts get; elsewhere that of their own style. */
export const textHeightWrapOS = () => (platform.isAndroid ? 1.25 : undefined);

/** The width of the widest word of a text. */
export function getTextWidth(text: string, fontSize: number, fontFamily?: string): number {
  const widths = text.split(/\s+/).map((word) => {
    return measureText(word, { size: fontSize, family: fontFamily }).width;
  });
  return Math.ceil(Math.min(Math.max(...widths), 800));
}

export function containsChinese(text: string | null | undefined): boolean {
  return /[一-龥]/.test(text ?? "");
}

/** Whether pages run on behind the tab bar: on phones whose screen has no home indicator. */
export function shouldFeedTabBarTransparent(bottomPadding = screen.padding.bottom): boolean {
  return platform.isIOS && bottomPadding === 0;
}

export function fixOffsetIfNeeded(originOffset: number): number {
  const { bottom } = screen.padding;
  return shouldFeedTabBarTransparent(bottom) ? originOffset + 49 + bottom : originOffset;
}
