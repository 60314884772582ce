import type { ReactNode } from "react";
import { TitleBarButton } from "@/chat/component/call/title_bar_button";
import type { CallEngine } from "@/chat/manager/call_engine";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { NotificationCenter } from "@/common/util/notification_center";
import { executeWithPermission } from "@/common/util/permission_guards";
import { showPopup } from "@/common/util/ui_utils";
import { EffectPanel } from "@/course/component/challenge/effect_panel";
import { FilterPanel } from "@/course/component/challenge/filter_panel";
import { DuetEffectManager } from "@/course/manager/duet_effect_manager";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { Image } from "@/toolkit/image";
import { Row } from "@/toolkit/layout";

const size = { width: 24, height: 24 };

/** Friends choose what the camera shows of them; strangers see the mask. */
export class CameraOperationBar extends SafeState<{ scheduler: CallEngine }> {
  protected override initState(): void {
    super.initState();
    for (const name of ["effectRestoreFinished", "changeEffect"] as const) {
      NotificationCenter.instance.addObserverWithName(this, name, this.updateUI);
    }
  }

  private open(panel: ReactNode, refusal: string): void {
    const { scheduler } = this.props;
    if (!scheduler.isFriend) {
      QZToast.showToast(refusal);
      return;
    }
    const show = async () => {
      scheduler.initRtcLocalViewIfNeed();
      const { context } = this;
      await showPopup({ context, barrierColor: 0x01000000, builder: () => panel });
      this.updateUI();
    };
    executeWithPermission({ permission: "camera", executeCallback: () => void show() });
  }

  protected build(): ReactNode {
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
