/*
 * Builds the lobby from what the shared manager says at that moment: the seconds left, the next
 * event and whether one is going on. The lower area holds either the ongoing event, which a tap
 * enters, or a replay as a film or as a past event. A replay that ends has the manager move on,
 * after which the scene rebuilds. The counter of replays serves as a key, so raising it throws the
 * old replay away and starts a fresh one.
 */
import type { ReactNode } from "react";
import { white } from "@/common/constant/colors";
import { serviceClock } from "@/common/util/service_clock";
import { screenWidth } from "@/common/util/ui_utils";
import { Alog } from "@/packages/zr_alog/alog";
import { Image } from "@/toolkit/image";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { CountingDownText } from "@/word/component/counting_down_text";
import { HeroHistoryReplay } from "@/word/component/hero_history_replay";
import { HeroOngoing } from "@/word/component/hero_ongoing_bg";
import { HeroReplay } from "@/word/component/hero_replay";
import { showResurrectionCardDialog } from "@/word/component/hero_resurrection_card_dialog";
import { HeroShareButton } from "@/word/component/hero_share_button";
import { WordHeroTitleBar } from "@/word/component/word_hero_title_bar";
import { WordHeroManager } from "@/word/manager/word_hero_manager";
import { heroPicture } from "@/word/util/hero_picture";

const manager = WordHeroManager.instance;

/** So many seconds before an event they are counted. */
export const countDownSeconds = 180;

/** The lobby as the schedule has it; built again when that has changed. */
export class HeroStartScene extends State<{ onEnterGame: () => void }> {
  /** Each replay is a view of its own. */
  private replays = 0;

  /**
   * Both kinds of replay end here, and the argument only tells them apart in the log.
   */
  private async showNextReplay(what: string): Promise<void> {
    void Alog.info("WordHeroManager", `start scene ${what} complete.`);
    // Kept from before the switch, since the manager replaces its own field. The comparison below
    // is by identity and works only after the switch has been awaited.
    const { replayInfo } = manager;
    await manager.switch2NextInfo();
    // Where there is no other, a film runs again, and a past event stays on its result.
    if (manager.replayInfo !== replayInfo || replayInfo?.canReplayVideo) this.replays++;
    this.setState();
  }

  protected build(): ReactNode {
    const { padding } = this.context.screen;
    const seconds = manager.getCurrentCountDownSeconds({ printLog: true });
    // Zero is left out and the limit is included: 180 seconds show the count-down and its logo,
    // 181 and 0 don't.
    const isCounting = seconds > 0 && seconds <= countDownSeconds;
    // Undefined when the list is empty, which is why the count-down text checks for it besides the
    // seconds.
    const [next] = manager.getEventsAfter();
    return (
      <Stack height="100%" color={0xff000000} clip>
        <Image
          name={heroPicture("hero_start_bg")}
          fit="fill"
          left={0}
          top={0}
          width="100%"
          height="100%"
        />
        <Stack left={0} right={0} top={padding.top} bottom={padding.bottom}>
          <Image
            name={heroPicture("hero_border_bg")}
            fit="fill"
            left={20}
            top={140}
            width={screenWidth() - 40}
            height={140}
          />
          <Box left={0} right={0} top={69} align="top">
            <Image
              name={heroPicture(isCounting ? "hero_logo_count_down" : "hero_logo")}
              width={156}
              height={102}
            />
          </Box>
          {isCounting && next && (
            <Box left={0} right={0} top={112} align="top">
              <CountingDownText endsAt={serviceClock.toTicks(next.startTime)} />
            </Box>
          )}
          <Column left={40} right={40} top={178} gap={14}>
            {buildNextEvent()}
            <HeroShareButton
              onTap={() => showResurrectionCardDialog(this.context, "warm_up_sharebutton")}
            />
          </Column>
          <Box left={20} right={20} top={296} bottom={0}>
            {manager.isNowOnGoing() ? this.buildOngoing() : this.buildReplay()}
          </Box>
          <Box left={0} right={0} top={21}>
            <WordHeroTitleBar isStartScene resurrectionCardCount={manager.info?.cardCount ?? 0} />
          </Box>
        </Stack>
      </Stack>
    );
  }

  /** Of the cards in the lower area. */
  private get cardSize() {
    // 296 is where the lower area begins, and 18 stays free below the card. A screen of 375 by 667
    // with insets of 20 and 0 gives a card of 335 by 333.
    const { height, padding } = this.context.screen;
    return {
      width: screenWidth() - 40,
      height: height - padding.top - padding.bottom - 296 - 18,
    };
  }

  /**
   * The whole card is the button that enters the game.
   */
  private buildOngoing(): ReactNode {
    return (
      <Tap onTap={this.props.onEnterGame}>
        <HeroOngoing {...this.cardSize} />
      </Tap>
    );
  }

  private buildReplay(): ReactNode {
    // Called at each build, before the replay info is read. Its result isn't used here.
    manager.getNextInfoIfNeed();
    // The empty object lets the fields be taken apart when there is no info yet, and all three are
    // then undefined.
    const { vid, broadcasts, historyEvent } = manager.replayInfo ?? {};
    // A film needs both its vid and its list of remarks, though the list may be empty. It goes
    // before a past event if the info holds both.
    if (vid !== undefined && broadcasts) {
      const onComplete = () => void this.showNextReplay("video");
      // With a new key React unmounts the old view. This is needed even for the same vid, since a
      // replay creates its film only once.
      return <HeroReplay key={this.replays} {...{ vid, broadcasts, onComplete }} />;
    }
    // With neither a film nor a past event this gives undefined, and the area stays empty.
    return (
      historyEvent && (
        <HeroHistoryReplay
          key={this.replays}
          {...this.cardSize}
          historyEvent={historyEvent}
          onReplayComplete={() => void this.showNextReplay("evnet replay")}
        />
      )
    );
  }
}

/** When it starts, and what there is to win. */
function buildNextEvent(): ReactNode {
  const [day, time] = manager.getNextTitle();
  const { prizePoolText, prizePoolUnit } = manager;
  // A missing day stands for having no event to announce. The prize is then left out too.
  if (day === undefined) {
    return (
      <Text size={16} color={white}>
        暂无活动
      </Text>
    );
  }
  return (
    <Row width="100%" gap={8}>
      <Text size={16} color={white}>
        {day}
      </Text>
      <Text size={26} color={white} family="DINAlternate" lineHeight={1}>
        {time}
      </Text>
      <Box flex={1} />
      <Text size={16} color={white}>
        奖池
      </Text>
      <Row cross="baseline">
        <Text size={26} color={white} family="DINAlternate" lineHeight={1}>
          {prizePoolText}
        </Text>
        <Text size={20} weight={700} color={white} lineHeight={1}>
          {prizePoolUnit}
        </Text>
      </Row>
    </Row>
  );
}
