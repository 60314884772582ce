/*
 * Two buttons, one for filters and one for masks, that share a single path: check for friendship,
 * ask for the camera, then start it and show the matching panel. The engine supplies the
 * friendship flag, the camera and the dialog manager, and the bar keeps no state of its own.
 */
import type { ReactNode } from "react";
import { TitleBarButton } from "@/chat/component/call/title_bar_button";
import type { CallEngine } from "@/chat/manager/call_engine";
import { QZToast } from "@/common/component/toast";
import { executeWithPermission } from "@/common/util/permission_guards";
import { EffectPanel } from "@/course/component/challenge/effect_panel";
import { FilterPanel } from "@/course/component/challenge/filter_panel";
import { DuetEffectManager } from "@/course/manager/duet_effect_manager";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { Image } from "@/toolkit/image";
import { Row } from "@/toolkit/layout";
import { State } from "@/toolkit/state";

const size = { width: 24, height: 24 };

/** Friends choose what the camera shows of them; strangers see the mask. */
export class CameraOperationBar extends State<{ scheduler: CallEngine }> {
  /**
   * The friendship check comes first, so a stranger gets the refusal text and is not asked for
   * camera permission in vain. The panel is just an element at this point; it mounts once the
   * dialog manager shows it.
   */
  private open(panel: ReactNode, refusal: string): void {
    const { scheduler } = this.props;
    if (!scheduler.isFriend) {
      QZToast.showToast(refusal);
      return;
    }
    // Handed to the permission helper rather than run here. The start of the camera is not
    // awaited, so the panel can appear before the picture does.
    const executeCallback = () => {
      void scheduler.pictures.camera.start();
      scheduler.dialogManager.showCameraPanel(panel);
    };
    executeWithPermission({ permission: "camera", executeCallback });
  }

  protected build(): ReactNode {
    // Read anew at each build, so the button shows the current mask whenever the bar is rebuilt.
    const { currentEffectIcon } = DuetEffectManager.instance;
    return (
      <Row cross="start" gap={23}>
        <TitleBarButton
          icon={<Image name="images/ic_filter.png" {...size} />}
          text="滤镜"
          onTap={() => this.open(<FilterPanel />, "和好友聊天才能选择滤镜")}
        />
        <TitleBarButton
          icon={<AdvancedImage url={currentEffectIcon} fit="contain" {...size} />}
          text="面具"
          onTap={() => this.open(<EffectPanel />, "和好友聊天才能选择个性面具")}
        />
      </Row>
    );
  }
}
