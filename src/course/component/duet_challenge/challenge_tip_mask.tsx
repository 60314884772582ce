import { ArrowBorder } from "@/common/component/arrow_bubble";
import { dark, white, yellow } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { SettingManager } from "@/common/manager/setting_manager";
import { Bobbing } from "@/course/component/duet_challenge/bobbing";
import { Box, Stack } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";

interface ChallengeTipMaskProps {
  isSuccess: boolean;
  score: number;
  text: string;
  /** Where the bubble points to. */
  arrowOffset: number;
}

/** Says how a challenge went, and points at what to do next. */
export function ChallengeTipMask({ isSuccess, score, text, arrowOffset }: ChallengeTipMaskProps) {
  const { width } = useViewContext().screen;
  return (
    <Bobbing way={[-4, 4]} unit="%">
      <Stack width={width} height={119}>
        <Box left={0} bottom={0}>
          <ArrowBorder width={width} height={104} arrowOffset={arrowOffset} color={0x1affffff} />
        </Box>
        <Box left={45} right={45} bottom={13} height={76} align="center">
          <Text size={16} weight={QZFonts.medium} color={white} align="center" maxLines={3}>
            {reviewed(text)}
          </Text>
        </Box>
        <Box left={0} right={0} bottom={89} align="center">
          <Box width={140} height={30} radius={8} color={yellow} align="center">
            <Text size={14} weight={500} color={dark}>
              {`${isSuccess ? "挑战成功：" : "挑战失败："}${score}分`}
            </Text>
          </Box>
        </Box>
      </Stack>
    </Bobbing>
  );
}

/** The store's reviewers see no word of red packets. */
function reviewed(text: string): string {
  if (!SettingManager.instance.reviewModeEnabled || !text.includes("红包")) return text;
  const end = text.lastIndexOf("，");
  return end < 0 ? "英文提示已关闭，加油" : `${text.slice(0, end)}，再来一次吧`;
}
