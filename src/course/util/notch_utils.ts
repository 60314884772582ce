import { DevicePlugin } from "@/common/plugin/device_plugin";
import { platform } from "@/toolkit/platform";
import type { ViewContext } from "@/toolkit/view_context";

/** On some Android phones the camera's pages reach under the notch and must leave room for it. */
export class NotchUtils {
  static readonly instance = new NotchUtils();

  hasNotch = false;
  private topInset: number | undefined;

  private constructor() {}

  async initNotchDevice(): Promise<void> {
    if (platform.isIOS) return;
    const { hasNotch } = this;
    this.hasNotch = await DevicePlugin.instance.isShittyNotch().catch(() => hasNotch);
  }

  /** Adds the room of the notch to a margin. */
  unWrapMarginIfNotch(margin: number, context: ViewContext): number {
    if (!this.needsRoom) return margin;
    this.topInset = context.screen.padding.top;
    return margin + this.topInset;
  }

  /** Takes the room of the notch off a margin. */
  wrapMarginIfNotch(margin: number, context: ViewContext): number {
    return this.needsRoom ? margin - (this.topInset ?? context.screen.padding.top) : margin;
  }

  /** Of a film that is nine wide and eight high. */
  getDuetVideoHeight({ screen }: ViewContext): number {
    return (screen.width / 9) * 8 + (this.needsRoom ? screen.padding.top : 0);
  }

  private get needsRoom(): boolean {
    return platform.isAndroid && this.hasNotch;
  }
}
