import { screenBrightnessChannel } from "@/channels/screen_brightness";
import { currentRouteName } from "@/common/util/route_utils";

const routesThatStayLit = ["/ClassDetailPage", "/DuetChallengePage"];

export class ScreenBrightnessPlugin {
  static readonly instance = new ScreenBrightnessPlugin();

  private constructor() {}

  /** Lessons and challenges keep the screen on, whatever is asked while they are on top. */
  setScreenKeepOn(keepOn: boolean): void {
    if (!keepOn && routesThatStayLit.includes(currentRouteName() ?? "")) return;
    void screenBrightnessChannel.invoke("setScreenKeepOn", { keepOn });
  }
}
