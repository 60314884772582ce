import { BadgeAnimation } from "@/chat/component/topic/badge_animation";
import { showEnglishLevelCards } from "@/chat/component/topic/english_level_cards";
import { englishLevelState } from "@/chat/component/topic/english_level_services";
import { ShadowCloseButton } from "@/chat/component/topic/shadow_close_button";
import { localEnglishLevelList } from "@/chat/model/english_level";
import { white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { onQZEvent } from "@/common/util/applog";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { twoDigits } from "@/common/util/number_text";
import type { ShowOwner } from "@/common/util/show_owner";
import { Box, Column, Stack } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { useViewContext, type ViewContext } from "@/toolkit/view_context";

const titleOf = (level: number) => localEnglishLevelList[level - 1]?.levelTitle;

function today(): string {
  const now = new Date();
  return [now.getFullYear(), now.getMonth() + 1, now.getDate()].map(twoDigits).join(".");
}

/** Celebrates a new title. */
export function EnglishLevelBadge({ level }: { level: number }) {
  const { screen } = useViewContext();
  const { top, bottom } = screen.padding;
  return (
    <Stack width={screen.width} height={screen.height} padding={{ top, bottom }}>
      <Column height="100%" padding={{ top: 30 }}>
        <BadgeAnimation level={level} />
        <Box margin={{ top: -43 }}>
          <Text size={26} weight={600} color={white}>
            {titleOf(level)}
          </Text>
        </Box>
        <Box height={16} />
        <Text size={16} weight={QZFonts.medium} color={white}>
          {`- ${today()} 获得新头衔 -`}
        </Text>
        <div style={{ flex: "0 1 102px" }} />
        <Tap padding={10} onTap={() => void showEnglishLevelCards({ showButton: false })}>
          <Text size={14} color={white}>
            查看规则
          </Text>
        </Tap>
      </Column>
      <ShadowCloseButton />
    </Stack>
  );
}

/** Takes note of the learner's new level and celebrates every title above the first. */
export async function showEnglishLevelBadge(options: {
  context: ViewContext | undefined;
  level: number | null | undefined;
  owner?: ShowOwner;
}): Promise<void> {
  const { context, level, owner } = options;
  if (level == null || !Number.isInteger(level) || level < 1 || level > 6) return;
  englishLevelState.userEnglishLevel = level;
  onQZEvent("get_title", { extMap: { title_name: titleOf(level) } });
  if (level === 1) return;
  await showCommonDialog({
    context,
    builder: () => <EnglishLevelBadge level={level} />,
    barrierColor: 0xff000000,
    forceShow: true,
    owner,
  });
}
