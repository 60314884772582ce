import type { ReactNode } from "react";
import { SafeState } from "@/common/component/safe_state";
import { ShareItemView } from "@/common/component/share_item_view";
import { QZToast } from "@/common/component/toast";
import { dark } from "@/common/constant/colors";
import { ShareContentType, ShareManager } from "@/common/manager/share_manager";
import {
  qqItem,
  qqZoneItem,
  type ShareItem,
  ShareModel,
  wechatItem,
  wechatTimelineItem,
} from "@/common/model/share_model";
import { getShareResultString, ShareResult } from "@/common/model/share_type";
import { SharePlugin } from "@/common/plugin/share_plugin";
import { onQZEvent } from "@/common/util/applog";
import { NotificationCenter } from "@/common/util/notification_center";
import { oneAtATime } from "@/common/util/one_at_a_time";
import { withOpacity } from "@/toolkit/color";
import { Row } from "@/toolkit/layout";
import { Timer } from "@/toolkit/timer";

interface ShareButtonsProps {
  /** The targets' pictures: friend and moments of one app, then friend and zone of the other. */
  shareImages: readonly string[];
  bookId: string;
  complete: boolean;
  type?: ShareContentType;
  enterFrom?: string;
  textColor?: number;
  opacity?: number;
  onSelect: (platform: string) => void;
}

const targets = [wechatItem, wechatTimelineItem, qqItem, qqZoneItem];

/** Only says it when the target's app is missing. */
export async function shareDirectly(item: ShareItem, model: ShareModel): Promise<ShareResult> {
  const result = await SharePlugin.instance
    .shareWithModel(model, item.shareType)
    .catch(() => ShareResult.failed);
  if (result === ShareResult.not_install) QZToast.showToast(item.notInstallText);
  return result;
}

/** Shares that a plan of words is finished. */
export class ShareButtons extends SafeState<ShareButtonsProps> {
  private readonly model = new ShareModel();
  private readonly once = oneAtATime();

  protected override initState(): void {
    super.initState();
    void this.getShareModel();
    NotificationCenter.instance.addObserverWithName(this, "updatePlanShareContent", () =>
      this.own(Timer.once(100, () => void this.getShareModel())),
    );
  }

  private async getShareModel(): Promise<boolean> {
    const { bookId, complete, enterFrom } = this.props;
    const { type = ShareContentType.learningPlanFinish } = this.props;
    const manager = ShareManager.instance;
    const fetched = await manager.getPlanFinishShareModel({ bookId, complete, type });
    if (!fetched) return false;
    if (enterFrom !== undefined) fetched.targetUrl += `&enter_from=${enterFrom}`;
    this.model.copyWith(fetched);
    return true;
  }

  private async share(item: ShareItem): Promise<void> {
    const isReady = this.model.targetUrl !== undefined || (await this.getShareModel());
    if (!this.mounted) return;
    if (!isReady) {
      QZToast.showToast("分享链接获取失败，请重试");
      return;
    }
    const result = await shareDirectly(item, this.model);
    onQZEvent("share_vocabulary_result", {
      extMap: { platform: item.platform, result: getShareResultString(result) },
    });
  }

  protected build(): ReactNode {
    const { shareImages, textColor = dark, opacity = 1, onSelect } = this.props;
    return (
      <Row width="100%" main="evenly">
        {targets.map((item, index) => (
          <ShareItemView
            key={item.shareType}
            item={item}
            image={shareImages[index]}
            size={40}
            gap={8}
            textStyle={{ color: withOpacity(textColor, 1), size: 11 }}
            opacity={opacity}
            onTap={() => {
              void this.once(() => this.share(item));
              onSelect(item.platform);
            }}
          />
        ))}
      </Row>
    );
  }
}
