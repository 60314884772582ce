import type { ReactNode } from "react";
import { SimpleButton } from "@/common/component/customized_button";
import { white } from "@/common/constant/colors";
import { asset, Images } from "@/common/constant/images";
import { showPopup } from "@/common/util/dialog_queue";
import { commonSlideTop } from "@/common/util/ui_utils";
import { EffectPanel } from "@/course/component/challenge/effect_panel";
import { FilterPanel } from "@/course/component/challenge/filter_panel";
import { DuetEffectManager } from "@/course/manager/duet_effect_manager";
import { askRecorder } from "@/course/util/ask_recorder";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { Animated } from "@/toolkit/animated";
import { AnimationController } from "@/toolkit/animation";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";

interface DuetTopBarProps {
  /** Whether the buttons for the camera's picture are there. */
  hasButtons: boolean;
  /** Answers whether such a button may act. */
  onTopButtonClick: () => Promise<boolean>;
}

const stay = 3000;
const iconSize = 21;
/** The camera stays in sight behind a panel. */
const clearBarrier = 0x01ffffff;

/** The close button, which comes and goes, and the buttons for the camera's picture. */
export class DuetTopBar extends State<DuetTopBarProps> {
  private readonly slide = this.own(new AnimationController({ duration: 300, value: 1 }));
  private isCloseShown = true;
  private isPanelOpen = false;
  private isBusy = false;
  private hiding: Timer | undefined;

  protected override initState(): void {
    void DuetEffectManager.instance.loadData();
  }

  /** Once it is shown it goes by itself, unless `dismissAfter` is false. */
  setCloseBtn({ show = true, reverse = false, dismissAfter = true }): void {
    this.hiding?.cancel();
    this.isCloseShown = reverse ? !this.isCloseShown : show;
    void (this.isCloseShown ? this.slide.forward() : this.slide.reverse());
    if (!dismissAfter) return;
    const hide = () => this.setCloseBtn({ show: false, dismissAfter: false });
    this.hiding = this.own(Timer.once(stay, hide));
  }

  private async act(action: () => unknown): Promise<void> {
    if (this.isBusy) return;
    this.isBusy = true;
    try {
      const mayAct = await this.props.onTopButtonClick();
      if (mayAct && this.context.route?.isCurrent) await action();
    } finally {
      this.isBusy = false;
    }
  }

  private async showPanel(panel: ReactNode): Promise<void> {
    this.setState(() => (this.isPanelOpen = true));
    const { context } = this;
    await showPopup({ context, barrierColor: clearBarrier, builder: () => panel });
    this.setState(() => (this.isPanelOpen = false));
  }

  protected build(): ReactNode {
    return (
      <>
        <Box left={0} top={0}>
          <Animated by={this.slide} style={commonSlideTop}>
            <SimpleButton
              width={55}
              height={55}
              label="关闭"
              onPressed={() => void this.context.navigator.maybePop()}
            >
              {asset(Images.closeIcon)}
            </SimpleButton>
          </Animated>
        </Box>
        {this.props.hasButtons && !this.isPanelOpen && this.buildButtons()}
      </>
    );
  }

  private buildButtons(): ReactNode {
    const sticker = DuetEffectManager.instance.getCurrentEffectItem();
    const size = { width: iconSize, height: iconSize };
    const switchCamera = () => askRecorder("switchCamera", {});
    return (
      <Row right={18} top={20.5} gap={29} cross="start">
        {sticker &&
          this.buildButton("道具", <AdvancedImage url={sticker.iconUrl} {...size} />, () =>
            this.showPanel(<EffectPanel />),
          )}
        {this.buildButton("滤镜", <Image name="images/ic_filter.png" {...size} />, () =>
          this.showPanel(<FilterPanel />),
        )}
        {this.buildButton(
          "翻转",
          <Image name="images/ic_switch_camera.png" {...size} />,
          switchCamera,
        )}
      </Row>
    );
  }

  private buildButton(title: string, icon: ReactNode, action: () => unknown): ReactNode {
    return (
      <Tap onTap={() => void this.act(action)}>
        <Column gap={5}>
          {icon}
          <Text size={12} color={white}>
            {title}
          </Text>
        </Column>
      </Tap>
    );
  }
}
