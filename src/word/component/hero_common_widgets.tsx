/*
 * Provides the background picture and the white loading sign for hero pages.
 */
import { CentredProgress } from "@/common/component/customized_progress_indicator";
import { white } from "@/common/constant/colors";
import { Image } from "@/toolkit/image";
import { heroPicture } from "@/word/util/hero_picture";

export function HeroBackground() {
  const name = heroPicture("count_down_bg");
  // Stretched to the parent's full size, even if that changes the picture's proportions.
  return <Image name={name} fit="fill" left={0} top={0} width="100%" height="100%" />;
}

export function HeroLoading() {
  return <CentredProgress color={white} />;
}
