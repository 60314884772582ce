/*
 * Shows one of two layouts, chosen by whether notifications are permitted. With permission a
 * single wide share button swells and shrinks without end. Otherwise a smaller share button stands
 * beside a reminder, which opens a dialog that leads to the notification settings. The steps taken
 * in that dialog are reported as events.
 */
import type { ReactNode } from "react";
import { PushGuideDialog } from "@/common/component/push_guide_dialog";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { onQZEvent } from "@/common/util/applog";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { screenWidth } from "@/common/util/ui_utils";
import { Animated } from "@/toolkit/animated";
import { AnimationController, Curves } from "@/toolkit/animation";
import { Image } from "@/toolkit/image";
import { Row } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { WordHeroManager } from "@/word/manager/word_hero_manager";
import { heroPicture } from "@/word/util/hero_picture";

/**
 * Maps the controller's 0 to 1 onto a scale of 1 to 1.05.
 */
const breathe = (value: number) => ({
  transform: `scale(${1 + 0.05 * Curves.easeInOut(value)})`,
});

/** Invites friends. Beside it stands a reminder, until notifications are allowed. */
export class HeroShareButton extends State<{ onTap: () => void }> {
  private readonly breath = this.own(new AnimationController({ duration: 600 }));

  protected override initState(): void {
    // Running back as well as forward avoids a jump from the largest size to the smallest at each
    // turn.
    void this.breath.repeat({ reverse: true });
  }

  /**
   * Texts from the manager come first. The built-in ones stand in only for null or undefined, so
   * an empty text from the manager would be shown as it is.
   */
  private remind(): void {
    const { pushTitle, pushContent } = WordHeroManager.instance;
    const report = (event: string) => onQZEvent(event, { extMap: { source: "start_remind" } });
    report("push_window_show");
    const child = (
      <PushGuideDialog
        text={pushTitle ?? "开启通知，获取答题提醒"}
        subText={pushContent ?? "「vuva」答题赢奖学金，开场提醒"}
        buttonTitle="立即开启"
        buttonListener={() => {
          // Reports the tap, not the outcome: what the learner then does in the settings isn't
          // known here.
          report("push_window_click_allow");
          void DevicePlugin.instance.gotoNotificationSetting();
        }}
        onClose={() => report("push_window_close")}
      />
    );
    // A tap beside the dialog doesn't close it, so the learner has to use one of its own controls,
    // whose handlers do the reporting.
    void showCommonDialog({ context: this.context, child, barrierDismissible: false });
  }

  protected build(): ReactNode {
    const { onTap } = this.props;
    // Read at build time, so a permission given meanwhile changes the layout at the next rebuild.
    if (WordHeroManager.instance.pushPermissionGranted) {
      return (
        <Animated by={this.breath} style={breathe}>
          <Tap label="分享给好友" onTap={onTap}>
            <Image name={heroPicture("new_big_share")} width={287} height={40} />
          </Tap>
        </Animated>
      );
    }
    // 295 is the width of both buttons and the gap, 158 + 13 + 124. A screen 375 wide has just
    // that much room and gives 1, one of 335 gives 255 / 295, about 0.86. Wider screens don't
    // enlarge the buttons.
    const scale = Math.min(1, (screenWidth() - 80) / 295);
    return (
      <Row gap={13 * scale}>
        <Tap label="分享给好友" onTap={onTap}>
          <Image name={heroPicture("new_small_share")} width={158 * scale} height={40 * scale} />
        </Tap>
        <Tap label="提醒我" onTap={() => this.remind()}>
          <Image name={heroPicture("new_remind")} width={124 * scale} height={40 * scale} />
        </Tap>
      </Row>
    );
  }
}
