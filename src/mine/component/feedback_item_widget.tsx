import { CustomTooltip } from "@/common/component/custom_tooltip";
import { QZCircleAvatar } from "@/common/component/qz_circle_avatar";
import { dark } from "@/common/constant/colors";
import { SettingManager } from "@/common/manager/setting_manager";
import { defaultAvatarUrl } from "@/common/model/user";
import { redeemCodeIn, showRedeemDialog } from "@/mine/manager/redeem_manager";
import { type FeedbackItem, type FeedbackPicture, FeedbackType } from "@/mine/model/feedback_item";
import { findCourseOf } from "@/mine/util/redeem_http_util";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { Box, Column, Row } from "@/toolkit/layout";
import { platform } from "@/toolkit/platform";
import { Text } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";

const avatarSize = 30;
const gap = 10;
const edge = 15;
const free = 54;
const bubblePadding = 12;

/** One entry of the conversation: the service speaks from the left. */
export function FeedbackItemWidget({ feedbackItem }: { feedbackItem: FeedbackItem }) {
  const { type, timeText } = feedbackItem;
  const isReply = type === FeedbackType.reply;
  const avatar = (
    <QZCircleAvatar
      radius={avatarSize / 2}
      avatarUrl={isReply ? "images/ic_app_logo.png" : defaultAvatarUrl}
    />
  );
  return (
    <Column cross="stretch" gap={10} padding={{ vertical: 10 }}>
      <Text size={11} color={0xff6f6f6f} align="center">
        {timeText}
      </Text>
      <Row
        cross="start"
        gap={gap}
        main={isReply ? "start" : "end"}
        padding={isReply ? { left: edge, right: free } : { left: free, right: edge }}
      >
        {isReply && avatar}
        <Bubble item={feedbackItem} isReply={isReply} />
        {!isReply && avatar}
      </Row>
    </Column>
  );
}

function Bubble({ item, isReply }: { item: FeedbackItem; isReply: boolean }) {
  const { content, pictures } = item;
  const { screen } = useViewContext();
  const most = screen.width - avatarSize - gap - edge - free;
  const copy = async () => {
    void platform.writeClipboard(content);
    const redeemCode = redeemCodeIn(content);
    const course = redeemCode && (await findCourseOf(redeemCode));
    if (course) void showRedeemDialog(course);
  };
  return (
    <Box
      maxWidth={most}
      radius={6}
      padding={bubblePadding}
      color={isReply ? 0xfff2f2f2 : 0xffffffff}
      border={{ width: 0.5, color: isReply ? 0xfff2f2f2 : 0xffdedede }}
    >
      <Column cross={isReply ? "start" : "end"}>
        <CustomTooltip message="复制" preferBelow={false} onTap={() => void copy()}>
          <Text size={14} color={isReply ? dark : 0xff444444} maxLines={99}>
            {content}
          </Text>
        </CustomTooltip>
        {pictures.map((picture, index) => (
          <Box key={`${index} ${picture.url}`} padding={{ top: index === 0 ? 9 : 15 }}>
            <BubblePicture picture={picture} width={most - 2 * bubblePadding - 1} />
          </Box>
        ))}
      </Column>
    </Box>
  );
}

/** A picture whose size the service does not know gets its height when it is there. */
function BubblePicture({ picture, width }: { picture: FeedbackPicture; width: number }) {
  const { width: ownWidth, height: ownHeight } = picture;
  return (
    <AdvancedImage
      url={picture.url}
      width={width}
      height={ownWidth && ownHeight ? (width / ownWidth) * ownHeight : undefined}
      useNativeDecode={SettingManager.instance.useNativeImageDecoder}
      fit="cover"
    />
  );
}
