import { CommonShareListWidget } from "@/common/component/common_share_list_widget";
import { QZToast } from "@/common/component/toast";
import { dark } from "@/common/constant/colors";
import { ShareManager } from "@/common/manager/share_manager";
import {
  copyItem,
  qqItem,
  qqZoneItem,
  type ShareItem,
  type ShareModel,
  wechatItem,
  wechatTimelineItem,
} from "@/common/model/share_model";
import { getShareResultString } from "@/common/model/share_type";
import { checkLoginAndProfile } from "@/common/util/login_guards";
import { callFacts } from "@/im/util/im_services";
import { Column } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";

const shareItems = [wechatTimelineItem, wechatItem, qqZoneItem, qqItem, copyItem];

/** Under the friends to invite: ways to those who do not use the app yet. */
export function FriendSharePanel() {
  const { padding } = useViewContext().screen;
  return (
    <Column
      width="100%"
      height={132 + padding.bottom}
      padding={{ top: 16, horizontal: 21 }}
      gap={16}
      color={0xfff7f7f7}
    >
      <Text size={14} weight={500} color={dark}>
        站外好友
      </Text>
      <CommonShareListWidget
        shareItems={shareItems}
        shareImageSize={44}
        paddingBetweenImageAndText={8}
        shareTextColor={dark}
        autoPop={false}
        shareFilter={mayShare}
        shareModelFetcher={fetchContent}
        onShareItemClick={(item) => report(item, "click")}
        onShareResult={(item, result) => report(item, getShareResultString(result) ?? "")}
      />
    </Column>
  );
}

function report({ platform }: ShareItem, result: string): void {
  ShareManager.instance.onVideoChatShareEvent(platform, result);
}

async function mayShare(): Promise<boolean> {
  const { loginPassed, profilePassed } = await checkLoginAndProfile({
    enterFrom: "video_chat_share_button",
    fromVideoChat: true,
  });
  if (loginPassed && profilePassed) return true;
  QZToast.showToast(`${loginPassed ? "请补充资料" : "请先登录"}后使用`);
  return false;
}

function fetchContent(): Promise<ShareModel | null> {
  return ShareManager.instance.getFinishVideoChatShareModel(callFacts.topic() ?? {});
}
