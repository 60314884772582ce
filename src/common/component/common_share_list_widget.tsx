import type { ReactNode } from "react";
import { SafeState } from "@/common/component/safe_state";
import { ShareItemView } from "@/common/component/share_item_view";
import { QZToast } from "@/common/component/toast";
import { grey } from "@/common/constant/colors";
import { SettingManager } from "@/common/manager/setting_manager";
import { ShareManager } from "@/common/manager/share_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import type { ShareItem, ShareModel } from "@/common/model/share_model";
import { ShareResult, ShareType } from "@/common/model/share_type";
import { SharePlugin } from "@/common/plugin/share_plugin";
import { oneAtATime } from "@/common/util/one_at_a_time";
import { openLoginPage } from "@/common/util/upper_services";
import { Alog } from "@/packages/zr_alog/alog";
import { afterFrame } from "@/toolkit/frame";
import { Row } from "@/toolkit/layout";
import { textOf } from "@/toolkit/text_of";

interface CommonShareListWidgetProps {
  shareItems: readonly ShareItem[];
  /** Answers null when there is nothing to share; it is asked up to three times. */
  shareModelFetcher: () => Promise<ShareModel | null>;
  onShareResult?: ((item: ShareItem, result: ShareResult) => void) | undefined;
  shareTextColor?: number;
  shareImageSize?: number;
  paddingBetweenImageAndText?: number;
  shareTextFontSize?: number;
  onShareUIComplete?: () => void;
  /** Closes the panel around the row after a successful share. */
  autoPop?: boolean;
  /** Asked before a target is used; only true lets it through. */
  shareFilter?: (item: ShareItem) => Promise<boolean>;
  onShareItemClick?: ((item: ShareItem) => void) | undefined;
  hasShareText?: boolean;
  needLogin?: boolean;
}

const attempts = 3;

const wechatTypes = new Set([ShareType.wx, ShareType.wx_timeline]);
const qqTypes = new Set([ShareType.qq, ShareType.qq_zone]);

/** The targets whose app is missing, which a store's reviewers must not see. */
export async function hiddenShareTypes(): Promise<ReadonlySet<ShareType>> {
  if (!SettingManager.instance.reviewModeEnabled) return new Set();
  const hasWechat = await SharePlugin.instance.checkIfAppInstalled("wechat");
  const hasQQ = await SharePlugin.instance.checkIfAppInstalled("qq");
  return new Set([...(hasWechat ? [] : wechatTypes), ...(hasQQ ? [] : qqTypes)]);
}

/** A row of share targets, which fetches what is shared while the learner chooses. */
export class CommonShareListWidget extends SafeState<CommonShareListWidgetProps> {
  /** What is shared. Where it could not be had it is asked for again. */
  private content: Promise<ShareModel | null> | undefined;
  private hidden: ReadonlySet<ShareType> = new Set();
  private readonly once = oneAtATime();

  private get needLoginFirst(): boolean {
    return (this.props.needLogin ?? false) && !UserAccountManager.instance.isLogin;
  }

  protected override initState(): void {
    super.initState();
    void hiddenShareTypes().then((hidden) => this.setState(() => (this.hidden = hidden)));
    if (this.needLoginFirst) {
      this.observeLoginStatusChange((isLogin) => isLogin && void this.fetchContent());
    } else {
      void this.fetchContent();
    }
    this.whenNetworkConnected(() => {
      if (!this.needLoginFirst) void this.fetchContent();
    });
    afterFrame(() => this.mounted && this.props.onShareUIComplete?.());
  }

  private fetchContent(): Promise<ShareModel | null> {
    return (this.content ??= this.askForContent());
  }

  private async askForContent(): Promise<ShareModel | null> {
    for (let attempt = 0; attempt < attempts; attempt++) {
      const model = await this.props.shareModelFetcher().catch(() => null);
      if (model) return model;
    }
    void Alog.error("CommonShare", "get share content failed.");
    this.content = undefined;
    return null;
  }

  private async share(item: ShareItem): Promise<void> {
    if (this.needLoginFirst) {
      await openLoginPage({ enterFrom: "share_page", fromVideoChat: false });
      return;
    }
    const { shareFilter, onShareItemClick, onShareResult } = this.props;
    if (shareFilter && !(await shareFilter(item))) return;
    onShareItemClick?.(item);
    const model = await this.fetchContent();
    if (!this.mounted) return;
    if (!model) QZToast.showToast("分享链接获取失败，请重试");
    const result = model ? await this.send(item, model) : ShareResult.linkFail;
    onShareResult?.(item, result);
  }

  private async send(shareItem: ShareItem, shareModel: ShareModel): Promise<ShareResult> {
    const successCallback = () => {
      if (this.mounted && (this.props.autoPop ?? true)) this.context.route?.close();
    };
    try {
      return await ShareManager.instance.share({ shareItem, shareModel, successCallback });
    } catch (error) {
      void Alog.error("CommonShare", `share failed: ${textOf(error)}`);
      return ShareResult.failed;
    }
  }

  protected build(): ReactNode {
    const { shareItems, shareImageSize = 44, paddingBetweenImageAndText = 4 } = this.props;
    const { shareTextColor = grey, shareTextFontSize = 11, hasShareText } = this.props;
    return (
      <Row width="100%" main="evenly" cross="start">
        {shareItems
          .filter((item) => !this.hidden.has(item.shareType))
          .map((item) => (
            <ShareItemView
              key={item.shareType}
              item={item}
              size={shareImageSize}
              gap={paddingBetweenImageAndText}
              textStyle={{ color: shareTextColor, size: shareTextFontSize }}
              hasText={hasShareText}
              onTap={() => void this.once(() => this.share(item))}
            />
          ))}
      </Row>
    );
  }
}
