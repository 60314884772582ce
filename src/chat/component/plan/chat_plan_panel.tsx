/*
 * Shows how far today's calls have come against the plan, as a sentence and as a strip, with
 * buttons to change the plan or start a call. Both buttons close the sheet before they go on. The
 * sentence and the strip work out their share separately, because the sentence may pass 100% and
 * the strip may not.
 */
import { ModifyPlanButton } from "@/chat/component/plan/modify_plan_button";
import { showSetPlanDialog } from "@/chat/component/plan/plan_dialog";
import type { ChatPlanManager } from "@/chat/manager/chat_plan_manager";
import { openVideoChatPage } from "@/chat/util/chat_tools";
import { measureTextWidth } from "@/common/component/auto_size_text";
import { CustomizedButton } from "@/common/component/customized_button";
import { dark, light, pale, white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Image } from "@/toolkit/image";
import { Box, Column, Stack } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";

const labelSize = 12;

/** The sheet with today's plan for calls. */
export function ChatPlanPanel({ plan }: { plan: ChatPlanManager }) {
  const { route, screen } = useViewContext();
  const { todayCount, chatCount } = plan;
  // Cut off, not rounded, so 100% does not appear early: 2 of 3 calls give 66. More calls than
  // planned count on, so 7 of 5 give 140. A plan of 0 gives 0 instead of a division by zero.
  const percentage = chatCount > 0 ? Math.trunc((todayCount * 100) / chatCount) : 0;
  const close = () => route?.close();
  const modify = () => {
    // The plan dialog is shown from the home context, so it does not depend on the route that
    // closes here.
    close();
    void showSetPlanDialog("my_video_chat_plan");
  };
  const chat = () => {
    close();
    void openVideoChatPage({ enterFrom: "chat_study_plan", autoMatch: true });
  };
  return (
    <Stack width={screen.width} color={white} radius={[16, 16, 0, 0]}>
      <Column padding={{ top: 32, bottom: 24 + screen.padding.bottom }}>
        <Text size={18} weight={QZFonts.medium} color={dark}>
          学习计划
        </Text>
        <Box height={8} />
        <Text size={16} color={dark}>
          {todayCount === 0
            ? "今天尚未开始学习，麻溜开始吧～"
            : `恭喜，今日计划已完成 ${percentage}%`}
        </Text>
        <ProgressStrip plan={plan} width={screen.width - 67} />
        <ModifyPlanButton onTap={modify} />
        <Box width="100%" padding={{ horizontal: 24, top: 20 }}>
          <CustomizedButton.mainYellowStyle title="去闪聊" onTap={chat} />
        </Box>
      </Column>
      <Tap right={12} top={20} label="关闭" onTap={close}>
        <Box width={30} height={30} align="center">
          <Image name="images/ic_title_bar_close.png" width={12} tint={light} />
        </Box>
      </Tap>
    </Stack>
  );
}

function ProgressStrip({ plan, width }: { plan: ChatPlanManager; width: number }) {
  const { todayCount, chatCount } = plan;
  // Capped at 1, so that extra calls do not draw the fill wider than its track.
  const rate = chatCount > 0 ? Math.min(todayCount / chatCount, 1) : 0;
  // The track stops 36 short of the full width, while the badge on the right is 68 wide and so
  // covers the last 32 of the track.
  const track = width - 36;
  const label = `完成 ${todayCount}/${chatCount} 次`;
  // Lets the label end 6 pixels past the fill, but never begin left of the strip. With a track of
  // 270, half done, and a label 80 wide, it starts at 135 - 80 + 6 = 61 and ends at 141. With
  // nothing done the sum is -74 and becomes 0. The width is measured at the size the text is drawn
  // in; the two have to change together.
  const left = Math.max(track * rate - measureTextWidth(label, labelSize) + 6, 0);
  return (
    <Box width={width} margin={{ left: 23, top: 4, bottom: 36 }}>
      <Stack height={76}>
        <Box left={0} top={33} width={track} height={20} radius={20} color={pale} clip>
          <Box
            width={track * rate}
            height={20}
            radius={20}
            background="linear-gradient(#fff364 50%, #fde234)"
          />
        </Box>
        <Box right={0} top={0}>
          <Image name="images/learning_value/finish_plan_small.png" width={68} />
        </Box>
        <Box left={left} top={61}>
          <Text size={labelSize} color={dark}>
            {label}
          </Text>
        </Box>
      </Stack>
    </Box>
  );
}
