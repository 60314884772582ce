/*
 * Pairs each picture's file name with the size it is drawn at, and turns such a pair into an Image
 * element: callers pick an entry of `Images` and hand it to `asset`.
 */
import { Image } from "@/toolkit/image";

/** One of the app's pictures with its size on the screen. */
export interface Asset {
  readonly name: string;
  readonly width: number;
  readonly height: number;
}

const picture = (name: string, width: number, height: number): Asset => ({ name, width, height });

/**
 * Nothing here compares the sizes with the files, so a picture redrawn in another shape needs new
 * numbers too.
 */
export const Images = {
  nextIcon: picture("images/ic_next.png", 18, 18),
  classRetryIcon: picture("images/ic_class_retry.png", 18, 18),
  perfectScoreIcon: picture("images/ic_perfect_score.png", 48, 48),
  badScoreIcon: picture("images/ic_bad_score.png", 14.5, 14),
  blankLogoIcon: picture("images/ic_logo_cat_blank.png", 99, 30),
  logoIcon: picture("images/ic_logo_cat.png", 99, 30),
  nextClassIcon: picture("images/ic_class_next.png", 45, 45),
  lastClassIcon: picture("images/ic_class_previous.png", 45, 45),
  classListIcon: picture("images/ic_class_list.png", 45, 45),
  classSuccessIcon: picture("images/ic_class_success.png", 113, 78),
  moreIcon: picture("images/ic_titlebar_more.png", 18, 4),
  blackMoreIcon: picture("images/ic_titlebar_more_black.png", 18, 4),
  backIcon: picture("images/ic_titlebar_back.png", 11, 16),
  blackBackIcon: picture("images/ic_titlebar_back_black.png", 10, 16),
  closeIcon: picture("images/ic_title_bar_close.png", 12, 12),
  arrowNextIcon: picture("images/ic_arrow_next.png", 9, 14),
  watermarkIcon: picture("images/ic_watermark_icon.png", 96, 30),
};

/**
 * Takes the three fields out of its argument, so an object of that shape will do even when it is
 * not listed in `Images`.
 */
export function asset({ name, width, height }: Asset) {
  return <Image name={name} width={width} height={height} />;
}
