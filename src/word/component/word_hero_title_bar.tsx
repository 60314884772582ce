/*
 * Draws the top bar of the live quiz in two forms, chosen by isStartScene. The lobby form has a
 * closing cross and ends in buttons for the rank list and the scholarship balance; the form over a
 * game has a back arrow, the number of people online and a share button. Both show how many
 * resurrection cards there are and open the card dialog from there. The lobby asks for the rank
 * list's link when the bar is set up, and the button asks again if no link has come by then.
 */
import type { ReactNode } from "react";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { white } from "@/common/constant/colors";
import { ShareManager } from "@/common/manager/share_manager";
import { BalanceViewType } from "@/common/model/balance_view_type";
import { openPage } from "@/common/util/push_page_route";
import { pages } from "@/pages";
import { Image } from "@/toolkit/image";
import { Box, Row, Stack } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { CircleBubbleButton } from "@/word/component/circle_bubble_button";
import { showResurrectionCardDialog } from "@/word/component/hero_resurrection_card_dialog";
import { heroPicture } from "@/word/util/hero_picture";

interface WordHeroTitleBarProps {
  /** The bar stands in the lobby, not over a game. */
  isStartScene?: boolean;
  resurrectionCardCount: number;
  onlineNum?: number;
}

export class WordHeroTitleBar extends SafeState<WordHeroTitleBarProps> {
  /**
   * The link last received, undefined until a fetch brings one. The early fetch and the one made
   * by the button both write to it.
   */
  private rankListUrl: string | undefined;

  protected override initState(): void {
    super.initState();
    // The rank list button belongs to the lobby form, so a bar over a game spares the request.
    if (this.props.isStartScene) void this.fetchRankListUrl();
  }

  private async fetchRankListUrl(): Promise<void> {
    const model = await ShareManager.instance.getWordHeroRankList();
    // A reply without a link leaves an earlier one in place.
    this.rankListUrl = model?.targetUrl ?? this.rankListUrl;
  }

  private async openRankListPage(): Promise<void> {
    // With a link at hand there is no wait. Otherwise this tap sends a request of its own, even if
    // the first one is still on its way.
    if (!this.rankListUrl) await this.fetchRankListUrl();
    // Read after the wait, since the fetch hands over its result through the field and returns
    // nothing.
    const { rankListUrl: url } = this;
    // An earlier tap may have opened it, or the learner has gone elsewhere.
    if (!this.context.route?.isCurrent) return;
    // When the second try brings no link either, the learner gets a toast instead of the page.
    if (url) void openPage(pages.HeroRankList({ url }));
    else QZToast.showToast("获奖榜单获取失败");
  }

  private openScholarship(): void {
    const viewType = BalanceViewType.scholarship;
    void openPage(pages.BalancePage({ viewType, enterFrom: "dizirerir" }));
  }

  /**
   * The dialog is told which button opened it: the bubble in the lobby, the bubble over a game and
   * the share button each pass a value of their own.
   */
  private showCards(enterFrom: string): void {
    showResurrectionCardDialog(this.context, enterFrom);
  }

  protected build(): ReactNode {
    const { isStartScene = false, resurrectionCardCount } = this.props;
    const cardsFrom = isStartScene ? "warm_up_relivecard" : "answer_question_relive_card";
    return (
      <Row padding={{ horizontal: 20 }}>
        <CircleBubbleButton
          icon={isStartScene ? "images/ic_toast_close.png" : "images/ic_titlebar_back.png"}
          iconWidth={isStartScene ? 12 : 9}
          label={isStartScene ? "关闭" : "返回"}
          onTap={() => void this.context.navigator.maybePop()}
        />
        <Box width={12} />
        <Bubble name="ic_long_bubble" width={105} onTap={() => this.showCards(cardsFrom)}>
          <Image name={heroPicture("ic_resurrection_card")} width={13} height={17} />
          <Text size={12} color={white}>
            复活卡 {resurrectionCardCount}
          </Text>
        </Bubble>
        <Box flex={1} height={32} />
        {isStartScene ? this.buildLobbyButtons() : this.buildOnline()}
      </Row>
    );
  }

  private buildLobbyButtons(): ReactNode {
    return (
      <Row gap={8}>
        <Bubble name="bubble_60_bg" width={60} onTap={() => void this.openRankListPage()}>
          <Text size={12} color={white}>
            英雄榜
          </Text>
        </Bubble>
        <Bubble name="bubble_84_bg" width={84} onTap={() => this.openScholarship()}>
          <Text size={12} color={white}>
            我的奖学金
          </Text>
        </Bubble>
      </Row>
    );
  }

  private buildOnline(): ReactNode {
    return (
      <>
        <Box
          width={6}
          height={6}
          radius={3}
          margin={{ right: 4 }}
          background="linear-gradient(90deg, #ff9d3b, #ff4a4f)"
        />
        <Row cross="baseline" margin={{ right: 11 }}>
          <Text size={16} color={white}>
            {this.props.onlineNum}
          </Text>
          <Text size={14} color={white}>
            人
          </Text>
        </Row>
        <CircleBubbleButton
          icon={heroPicture("ic_share")}
          iconWidth={17}
          label="分享"
          onTap={() => this.showCards("answer_question_share")}
        />
      </>
    );
  }
}

interface BubbleProps {
  name: string;
  width: number;
  onTap: () => void;
  children: ReactNode;
}

/**
 * Lays the children over a picture stretched to the given width and a height of 32, so they are
 * centred on it whatever the picture's own size is.
 */
function Bubble({ name, width, onTap, children }: BubbleProps) {
  return (
    <Tap onTap={onTap}>
      <Stack width={width} height={32}>
        <Image name={heroPicture(name)} width={width} height={32} fit="fill" />
        <Row left={0} top={0} width={width} height={32} main="center" gap={9}>
          {children}
        </Row>
      </Stack>
    </Tap>
  );
}
