/*
 * Builds the sheet for a finished daily plan: a badge over the top edge, four figures that can be
 * tapped, a button to change the plan and a list of share targets. The figures come from the plan
 * passed in and from the account manager when the component renders. Taps on them go through
 * `isTalking`, which holds them back during a call. `enterFrom` tells the opened pages and the
 * share events whether the sheet followed a chat.
 */
import { ModifyPlanButton } from "@/chat/component/plan/modify_plan_button";
import { showSetPlanDialog } from "@/chat/component/plan/plan_dialog";
import type { ChatPlanManager } from "@/chat/manager/chat_plan_manager";
import { currentCall } from "@/chat/manager/current_call";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { onShareVideoChatPlan } from "@/chat/util/chat_plan_event_util";
import { AutoSizeText } from "@/common/component/auto_size_text";
import { CommonShareListWidget } from "@/common/component/common_share_list_widget";
import { QZToast } from "@/common/component/toast";
import { dark, grey, pale, white } from "@/common/constant/colors";
import { ShareBizType, ShareManager } from "@/common/manager/share_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { BalanceViewType } from "@/common/model/balance_view_type";
import { qqItem, qqZoneItem, wechatItem, wechatTimelineItem } from "@/common/model/share_model";
import { openPage } from "@/common/util/push_page_route";
import { pages } from "@/pages";
import { Image } from "@/toolkit/image";
import { Box, Column, Hairline, Row, Stack } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";

/**
 * How far the badge stands out above the white sheet. The outer box keeps this much room on top
 * and the badge is moved up by the same amount, so the two must agree. Of its 212 pixels, 81 reach
 * down into the sheet, and the column's top padding of 85 keeps the heading clear of them.
 */
const badgeHeight = 131;
const shareItems = [wechatTimelineItem, wechatItem, qqZoneItem, qqItem];

/** Other pages would take the learner away from the one she talks to. */
function isTalking(): boolean {
  // Without a current call the state is undefined, which matches neither case, and the figures can
  // be tapped.
  const state = currentCall.value?.chatState;
  return state === VideoChatState.freeChat || state === VideoChatState.success;
}

interface ChatPlanFinishDialogProps {
  plan: ChatPlanManager;
  afterChat?: boolean;
}

/** Congratulates on the calls of the day. */
export function ChatPlanFinishDialog({ plan, afterChat = false }: ChatPlanFinishDialogProps) {
  const { route, screen } = useViewContext();
  const { chatCount, todayCount, totalDays } = plan;
  const { user, curScholarshipWithUnit } = UserAccountManager.instance;
  const enterFrom = afterChat ? "finish_video_chat_plan" : "my_video_chat_plan";
  const modify = async () => {
    // Waits for the plan dialog and ignores its answer: this sheet closes after a save and after a
    // cancel alike. The source given here is fixed, whatever `enterFrom` is.
    await showSetPlanDialog("finish_video_chat_plan");
    route?.close();
  };
  const scholarship = { isLogin: true, enterFrom, viewType: BalanceViewType.scholarship };
  // One entry for each figure, from left to right. The label also serves as the React key, so no
  // two may be the same. A missing user counts as 0 points.
  const data = [
    {
      value: `${todayCount}/${chatCount}`,
      label: "今日闪聊数",
      open: () => void openPage(pages.PracticedTopicsPage({ initStatus: -1 })),
    },
    {
      value: String(user?.creditPoint ?? 0),
      label: "闪聊积分",
      open: () => void openPage(pages.CreditInfoPage({ enterFrom })),
    },
    {
      value: curScholarshipWithUnit.toFixed(2),
      label: "奖学金",
      open: () => void openPage(pages.BalancePage(scholarship)),
    },
    {
      value: String(totalDays),
      label: "坚持学习",
      // Opens no page, but is called through the same check as the others, so during a call this
      // tap does nothing either.
      open: () => QZToast.showToast(`已坚持学习 ${totalDays} 天`),
    },
  ];
  // The share list reports twice: once without a platform when its display completes, and again
  // with the platform when an item is clicked. `getShareModel` is called from the fetcher, not
  // while the sheet is built.
  return (
    <Box width={screen.width} padding={{ top: badgeHeight }}>
      <Stack color={white} radius={[16, 16, 0, 0]}>
        <Column padding={{ top: 85, bottom: screen.padding.bottom }}>
          <Text size={24} weight={500} color={0xff000000}>
            恭喜完成今日学习计划
          </Text>
          <Box height={8} />
          <ModifyPlanButton onTap={() => void modify()} />
          <Row width="100%" main="evenly" cross="end" padding={{ vertical: 24 }}>
            {data.map(({ value, label, open }) => (
              <Tap key={label} width={78} onTap={() => !isTalking() && open()}>
                <Column cross="stretch" gap={2}>
                  <AutoSizeText
                    maxLines={1}
                    maxFontSize={32}
                    minFontSize={12}
                    textAlign="center"
                    style={{ weight: 700, family: "DINCondensed", color: dark }}
                  >
                    {value}
                  </AutoSizeText>
                  <Text size={14} weight={500} color={grey} align="center">
                    {label}
                  </Text>
                </Column>
              </Tap>
            ))}
          </Row>
          <Hairline width="100%" color={pale} />
          <Box width="100%" padding={{ vertical: 20 }}>
            <CommonShareListWidget
              shareItems={shareItems}
              shareModelFetcher={() =>
                ShareManager.instance.getShareModel({ shareBiz: ShareBizType.chatPlanFinish })
              }
              autoPop={false}
              shareTextFontSize={14}
              paddingBetweenImageAndText={6}
              onShareUIComplete={() => onShareVideoChatPlan(enterFrom)}
              onShareItemClick={({ platform }) => onShareVideoChatPlan(enterFrom, platform)}
            />
          </Box>
        </Column>
        <Box left={0} right={0} top={-badgeHeight} align="center">
          <Stack width={212} height={212}>
            <Image name="images/learning_value/finish_plan_big.png" width={212} height={212} />
            <Box left={0} right={0} bottom={19}>
              <Text size={20} weight={600} color={white} align="center">
                闪聊 {todayCount} 次
              </Text>
            </Box>
          </Stack>
        </Box>
      </Stack>
    </Box>
  );
}
