import { OutlinedButton } from "@/chat/component/topic/outlined_button";
import { StarWidget, yellowStarGradient } from "@/chat/component/topic/star_widget";
import { white } from "@/common/constant/colors";
import { Box, Column } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";

const highlight = 0xfffdbd34;
/** Closer together on a low screen. */
const step = { flex: "0 1 70px", minHeight: 46, padding: "0 53px" };

export const levelMeanings = [
  "还没完成过真人闪聊",
  "开字幕完成对话",
  "「过关」：开提示完成对话",
  "关字幕完成对话",
  "另一角色开字幕完成对话",
  "「掌握」：另一角色开提示完成对话",
  "「精通」：另一角色关字幕完成对话",
];

function Step({ star, isCurrent }: { star: number; isCurrent: boolean }) {
  return (
    <div style={step}>
      <StarWidget
        filledCount={star}
        starColor={white}
        starGradient={isCurrent ? yellowStarGradient : undefined}
        emptyStarColor={isCurrent ? 0x4dfdbd34 : 0x4dffffff}
      />
      <Box height={8} />
      <Text size={12} color={isCurrent ? highlight : white}>
        {levelMeanings[star]}
      </Text>
    </div>
  );
}

/** Explains the steps of mastery; `level` is the star count of the step to highlight. */
export function LevelDialog({ level }: { level?: number | null | undefined }) {
  const { route, screen } = useViewContext();
  return (
    <div style={{ backdropFilter: "blur(15px)", WebkitBackdropFilter: "blur(15px)" }}>
      <Column
        width={screen.width}
        height={screen.height}
        padding={{ vertical: 24 }}
        main="center"
        cross="stretch"
      >
        <Text size={16} color={white} align="center">
          对话掌握度
        </Text>
        <div style={{ flex: "0 1 36px" }} />
        {levelMeanings
          .map((_, star) => <Step key={star} star={star} isCurrent={star === level} />)
          .reverse()}
        <Box height={6} />
        <Box align="center">
          <OutlinedButton title="知道了" onTap={() => route?.close()} />
        </Box>
      </Column>
    </div>
  );
}
