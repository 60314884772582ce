/*
 * Shows today's count against the plan in one line and redraws when "chatPlanChanged" is
 * announced. The numbers are read from the shared plan manager on each build, so the widget keeps
 * no copy of them. A tap leads to the plan dialog, a fetch of the plan, or one of two sheets,
 * depending on what the manager knows.
 */
import type { ReactNode } from "react";
import { ChatPlanFinishDialog } from "@/chat/component/plan/chat_plan_finish_dialog";
import { ChatPlanPanel } from "@/chat/component/plan/chat_plan_panel";
import { showSetPlanDialog } from "@/chat/component/plan/plan_dialog";
import { ChatPlanManager } from "@/chat/manager/chat_plan_manager";
import { onClickVideoChatPlan } from "@/chat/util/chat_plan_event_util";
import { SafeState } from "@/common/component/safe_state";
import { dark, white } from "@/common/constant/colors";
import { showPopup } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { NotificationCenter } from "@/common/util/notification_center";
import { Image } from "@/toolkit/image";
import { Box, Row, Stack } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Span, Text } from "@/toolkit/text";

const enterFrom = "learning_record";

function showOrSetPlan(): void {
  const plan = ChatPlanManager.instance;
  // The order matters: a plan known to be lacking has no count to show either, so it must be
  // caught before the check on the count, which asks for the plan and opens nothing.
  if (plan.lacksPlan) return void showSetPlanDialog(enterFrom);
  // Another plan would take the place of hers.
  if (plan.chatCount <= 0) return void plan.getStudyPlan();
  onClickVideoChatPlan(plan, enterFrom);
  // The red packet decides between the sheets, not the counts: with 5 of 5 calls and no packet
  // acquired, the panel with the progress strip still comes up.
  const panel = plan.hasAcquiredRedPacket ? (
    <ChatPlanFinishDialog plan={plan} />
  ) : (
    <ChatPlanPanel plan={plan} />
  );
  // Shown from the home context, not from that of the bar. The element is made once at the tap,
  // and the builder hands out that same one.
  void showPopup({ context: homeKey.context, barrier: false, builder: () => panel });
}

/** Today's calls against the plan, in a line. */
export class ChatPlanProgressBar extends SafeState {
  protected override initState(): void {
    super.initState();
    NotificationCenter.instance.addObserverWithName(this, "chatPlanChanged", this.updateUI);
  }

  protected build(): ReactNode {
    const { chatCount, todayCount, lacksPlan } = ChatPlanManager.instance;
    // Stands in while there is no positive count. The dash means that the plan is not known to be
    // lacking; a tap then fetches it.
    const nothing = lacksPlan ? "去制定" : "-";
    return (
      <Tap width="100%" padding={{ horizontal: 16 }} onTap={showOrSetPlan}>
        <Stack height={52} radius={16} color={white} shadow={{ color: 0x99ededed, y: 8, blur: 20 }}>
          <Box right={0} bottom={0} radius={[0, 0, 16, 0]} clip>
            <Image name="images/chat/ic_count_bar_background.png" height={52} />
          </Box>
          <Row height={52} main="between" padding={{ left: 24, right: 16 }}>
            <Text size={16} weight={500} color={dark}>
              今日学习计划
            </Text>
            <Row gap={10}>
              <Text size={14} color={dark}>
                {chatCount > 0 ? (
                  <>
                    闪聊{" "}
                    <Span weight={600} color={0xfff58c14}>
                      {todayCount}
                    </Span>
                    <Span weight={500}>/{chatCount} </Span>次
                  </>
                ) : (
                  nothing
                )}
              </Text>
              <Image name="images/ic_arrow_next.png" height={12} tint={dark} />
            </Row>
          </Row>
        </Stack>
      </Tap>
    );
  }
}
