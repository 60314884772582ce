import { platform } from "@/toolkit/platform";

/** The faces and the weight of headings, as the platform has them. */
export const QZFonts = {
  get Avenir_Medium() {
    return platform.isIOS ? "AvenirNext-DemiBold" : "Muli-Bold";
  },
  get Avenir_Heavy() {
    return platform.isIOS ? "AvenirNext-Bold" : "Muli-ExtraBold";
  },
  get medium() {
    return platform.isIOS ? 500 : 600;
  },
};
