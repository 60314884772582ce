/*
 * Draws a small notice over the dialog background, with one picture button that leads on to
 * watching. The button does no more than close the route the notice is shown on.
 */
import { dark } from "@/common/constant/colors";
import { screenWidth } from "@/common/util/ui_utils";
import { Image } from "@/toolkit/image";
import { Column, Stack } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";
import { HeroDialogBackground } from "@/word/component/hero_dialog_background";
import { heroPicture } from "@/word/util/hero_picture";

/** Tells who comes too late that she can only watch. */
export function HeroLateDialog() {
  // The route may be absent, and then a tap does nothing. The notice passes no result and starts
  // nothing itself.
  const { route } = useViewContext();
  return (
    <Stack width={screenWidth()}>
      <HeroDialogBackground height={218} />
      <Column left={43} right={43} top={12} gap={16}>
        <Text size={18} weight={700} color={dark}>
          你迟到了
        </Text>
        <Text size={14} color={dark} align="center">
          {"本场答题已经开始，无法加入本场游戏\n但可以继续围观噢～"}
        </Text>
        <Tap label="进入观战" margin={{ top: 12 }} onTap={() => route?.close()}>
          <Image name={heroPicture("button_watch_fight")} />
        </Tap>
      </Column>
    </Stack>
  );
}
