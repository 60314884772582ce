import { ArrowBorder } from "@/common/component/arrow_bubble";
import { dark, white, yellow } from "@/common/constant/colors";
import { ConfigManager } from "@/common/manager/config_manager";
import { Bobbing } from "@/course/component/duet_challenge/bobbing";
import type { InfoType } from "@/course/model/challenge_types";
import { Box, Stack } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";

const height = 101;
const bottom = 118;

interface CourseInfoMaskProps {
  type: InfoType;
  /** What the lesson's challenge is about. */
  target: string;
}

/** Says what the challenge is, and points at the button that starts it. */
export function CourseInfoMask({ type, target }: CourseInfoMaskProps) {
  const { width } = useViewContext().screen;
  if (type === "none") return null;
  const subtitle = ConfigManager.instance.config?.challengeSubTitle;
  const isStart = type === "start";
  const bubble = (
    <Stack width={width} height={height + 15}>
      <Box left={0} bottom={0}>
        <ArrowBorder
          width={width}
          height={height}
          arrowOffset={width / 2}
          color={dark}
          noArrow={!isStart}
        />
      </Box>
      <Box left={45} right={45} bottom={13} height={73} align="center">
        <Text size={15} weight={600} color={white} align="center">
          {subtitle || "场景对话，练到脱口而出"}
        </Text>
      </Box>
      <Box left={45} right={45} bottom={86} align="center">
        <Box color={yellow} radius={8} padding={{ horizontal: 30, vertical: 5 }}>
          <Text size={15} weight={500} color={dark} maxLines={1}>
            {`本课挑战：${target}`}
          </Text>
        </Box>
      </Box>
    </Stack>
  );
  return (
    <Box left={0} bottom={bottom}>
      <div style={{ pointerEvents: "none" }}>
        {isStart ? (
          <Bobbing way={[-4, 4]} unit="%">
            {bubble}
          </Bobbing>
        ) : (
          bubble
        )}
      </div>
    </Box>
  );
}
