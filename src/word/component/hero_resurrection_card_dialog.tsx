/*
 * Opens a popup that explains revival cards, shows the invitation code for copying and offers ways
 * to share. The caller's enterFrom runs through all of it: it picks the wording and is then passed
 * to the share widget. The code comes from the shared manager, which also does the copying.
 */
import type { ReactNode } from "react";
import { white } from "@/common/constant/colors";
import { showPopup } from "@/common/util/dialog_queue";
import { screenWidth } from "@/common/util/ui_utils";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import type { ViewContext } from "@/toolkit/view_context";
import { accentRed, heroBarrierColor } from "@/word/component/hero_dialog_parts";
import { WordHeroShareWidget } from "@/word/component/word_hero_share_widget";
import { WordHeroManager } from "@/word/manager/word_hero_manager";
import { heroPicture } from "@/word/util/hero_picture";

/** The places that open the rules. */
const rulesFrom = new Set(["warm_up_relivecard", "answer_question_relive_card"]);

/**
 * Both wordings use this sentence. The rules add to it that one card at most can be used in a
 * game.
 */
const gain = "邀请好友领取，你和对方都会获得一张复活卡";

/**
 * Returns at once and doesn't tell the caller when the popup is closed.
 */
export function showResurrectionCardDialog(context: ViewContext, enterFrom: string): void {
  const builder = () => <HeroResurrectionCardDialog enterFrom={enterFrom} />;
  void showPopup({ context, builder, barrierColor: heroBarrierColor });
}

/** Says what revival cards are for, and hands out the learner's invitation. */
class HeroResurrectionCardDialog extends State<{ enterFrom: string }> {
  protected build(): ReactNode {
    const { enterFrom } = this.props;
    // The inset is added below the content, so that the share widget stays clear of the lower edge
    // of the device.
    const { bottom } = this.context.screen.padding;
    // Read at each build. While there is no info, React renders nothing in place of the code, but
    // the area can still be tapped.
    const manager = WordHeroManager.instance;
    // The names have to match exactly. "warm_up_relivecard" gives the title and text of the rules,
    // while "warm_up_sharebutton", like any name not in the set, gives the wording for sharing.
    const showRules = rulesFrom.has(enterFrom);
    return (
      <Column
        cross="stretch"
        width={screenWidth()}
        color={white}
        radius={[20, 20, 0, 0]}
        padding={{ top: 84, bottom }}
      >
        <Box left={0} right={0} top={-54} align="top">
          <Image name={heroPicture("ic_life_card")} width={102} height={134} />
        </Box>
        <Text size={18} weight={600} align="center">
          {showRules ? "复活卡规则" : "分享给好友"}
        </Text>
        <Box padding={{ horizontal: 28, top: 12, bottom: 16 }}>
          <Text size={14} align="center">
            {showRules ? `${gain}，每场最多可用1张复活卡` : gain}
          </Text>
        </Box>
        <Tap
          height={74}
          radius={37}
          color={0xfff7f7f7}
          margin={{ horizontal: 28 }}
          onTap={() => void manager.copyInvitationCodeToClipboard()}
        >
          <Column height="100%" main="center">
            <Text size={28} weight={700} family="DINAlternate" color={accentRed} lineHeight={1.2}>
              {manager.info?.invitationCode}
            </Text>
            <Row gap={4}>
              <Image name={heroPicture("ic_copy")} width={13} />
              <Text size={14} color={accentRed}>
                点击复制
              </Text>
            </Row>
          </Column>
        </Tap>
        <Box padding={{ horizontal: 40, vertical: 26 }}>
          <WordHeroShareWidget enterFrom={enterFrom} />
        </Box>
      </Column>
    );
  }
}
