/*
 * Draws one event of the live quiz and lends the game what it needs from outside: clock, timers,
 * service, sounds and reports. HeroGame holds the course of play, and the page reads phase,
 * questions and counts from it at each build. The game calls back through the HeroGameView
 * methods, where `changed` leads to a redraw. Dialogs and toasts first pass through whenSeen, so
 * they wait while something covers the page, although the game goes on. After the result dialog
 * the page closes and posts "hero_finish", which makes the lobby refresh.
 */
import type { ReactNode } from "react";
import { BonusWidget } from "@/common/component/bonus_widget";
import { BreathAnimation, CountdownCircleWidget } from "@/common/component/countdown_circle";
import { ObserveVisibilityState } from "@/common/component/observe_visibility_state";
import { QZToast } from "@/common/component/toast";
import { hasPushPermission } from "@/common/manager/push_config_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { isNetworkAvailable } from "@/common/plugin/reachability_plugin";
import { onQZEvent } from "@/common/util/applog";
import { NotificationCenter } from "@/common/util/notification_center";
import { serviceClock } from "@/common/util/service_clock";
import { ShowOwner } from "@/common/util/show_owner";
import { Alog } from "@/packages/zr_alog/alog";
import { Image } from "@/toolkit/image";
import { Box, Column, Stack } from "@/toolkit/layout";
import type { LifecycleState } from "@/toolkit/platform_channel";
import { ViewKey } from "@/toolkit/state";
import { Timer } from "@/toolkit/timer";
import {
  HeroAnswerIndicator,
  HeroWatchBattleIndicator,
} from "@/word/component/hero_answer_indicator";
import { HeroBackground, HeroLoading } from "@/word/component/hero_common_widgets";
import { HeroCountdownPanel } from "@/word/component/hero_countdown_panel";
import { showHeroDialog } from "@/word/component/hero_dialog_parts";
import { HeroFinishDialog } from "@/word/component/hero_finish_dialog";
import { HeroLateDialog } from "@/word/component/hero_late_dialog";
import { WordHeroMistakeReview } from "@/word/component/hero_mistake_review";
import { HeroOptionPanel } from "@/word/component/hero_option_panel";
import { HeroPassDialog } from "@/word/component/hero_pass_dialog";
import { HeroPercentBar } from "@/word/component/hero_percent_bar";
import { HeroRevivalEffect } from "@/word/component/hero_revival_effect";
import { HeroRotateEffect } from "@/word/component/hero_rotate_effect";
import { WordHeroTitleBar } from "@/word/component/word_hero_title_bar";
import { HeroGame } from "@/word/manager/hero_game";
import type { HeroGameView, HeroResult } from "@/word/manager/hero_game_ports";
import { HeroSounds } from "@/word/manager/hero_sounds";
import { WordHeroManager } from "@/word/manager/word_hero_manager";
import type { HeroEvent } from "@/word/model/hero_event";
import type { HeroQuestion } from "@/word/model/hero_question";
import { heroService } from "@/word/util/hero_http_utils";
import { heroPicture } from "@/word/util/hero_picture";

const manager = WordHeroManager.instance;

/** The ring around the time that is left. */
const ringColors = {
  watching: { passedTimeColor: 0x66dcdee4, remainTimeColor: 0xffdcdee4 },
  answered: { passedTimeColor: 0xffffefd1, remainTimeColor: 0xffff971a },
  open: { passedTimeColor: 0xfffff5c7, remainTimeColor: 0xffffd200 },
};

/** One event of the live quiz, as it is played. */
export class WordHeroPage
  extends ObserveVisibilityState<{ event: HeroEvent }>
  implements HeroGameView
{
  /**
   * Reaches the state of the card effect from outside its build, so that `changed` can start the
   * turn.
   */
  private readonly cards = new ViewKey<HeroRotateEffect>();
  private readonly sounds = new HeroSounds();
  /**
   * The late dialog and the result dialog both belong to this owner, so dispose can close
   * whichever is open.
   */
  private readonly dialogs = new ShowOwner();
  /** Told when the learner sees the game again. */
  private waiting: (() => void)[] = [];
  /**
   * Fields are set in the order they are written. The cards, sounds, dialogs and waiting list
   * above therefore exist before the game is given `this` as its view.
   */
  private readonly game = new HeroGame(
    this.props.event,
    {
      now: () => serviceClock.now(),
      // Not the page's own timers: the event goes on while something lies over the page.
      after: (time, run) => {
        const timer = Timer.once(time, run);
        // The game gets a function that cancels the timer, not the timer itself.
        return () => timer.cancel();
      },
      service: heroService,
      isConnected: isNetworkAvailable,
      enterFrom: manager.enterFrom,
      // Single sounds go through playSound, which drops them when the page is not in front. Music
      // goes straight to `sounds`, which onVisibilityChange tells about the page being covered.
      sound: (name, volume) => this.playSound(name, volume),
      music: (name) => this.sounds.music(name),
      report: (event, extMap) => onQZEvent(event, { extMap }),
    },
    this,
  );

  protected override initState(): void {
    super.initState();
    // Not started when it is constructed, because its callbacks end in setState and need the page
    // to be set up.
    this.game.start();
  }

  protected override dispose(): void {
    this.game.end();
    this.dialogs.closeAll();
    manager.reportLeaveEvent(this.game.leaveType);
    super.dispose();
  }

  protected override onVisibilityChange(isVisible: boolean): void {
    this.sounds.show(isVisible);
    if (!isVisible) return;
    // The game is brought up to date before the waiting messages go on, so that tellLate, for one,
    // judges by the present phase.
    this.game.advance();
    // `splice(0)` empties the list before the first call. A message that has to wait again joins a
    // fresh list and is not called twice in this round.
    for (const goOn of this.waiting.splice(0)) goOn();
  }

  override didChangeAppLifecycleState(state: LifecycleState): void {
    super.didChangeAppLifecycleState(state);
    if (state === "resumed") this.game.wake();
  }

  /** What the game has to say must not come up over what the learner has opened meanwhile. */
  private async whenSeen(): Promise<void> {
    // A loop and not a single check: the page may be covered again between the call that resolves
    // the promise and the moment the caller goes on. If the page is visible from the start,
    // nothing is queued.
    while (!this.isVisible) await new Promise<void>((resolve) => this.waiting.push(resolve));
  }

  /** In silence while the learner is elsewhere: the event goes on without her. */
  private playSound(name: string, volume?: number): void {
    if (this.isFront) this.sounds.sound(name, volume);
  }

  changed(): void {
    // There is no card to turn while the loading picture or the earlier mistakes are shown, hence
    // the optional call.
    if (this.game.phase === "flipping") this.cards.state?.startRotate();
    this.setState();
  }

  loaded(): void {
    const { event, isWatching, questions } = this.game;
    // Only a learner who has to watch an event that she had not entered before is told that she is
    // late. One who comes back to an event stays untold.
    const isEntered = manager.isEventEntered(event.id);
    if (!isEntered && isWatching) void this.tellLate();
    manager.reportEnterEvent(questions?.type ?? "");
  }

  private async tellLate(): Promise<void> {
    await this.whenSeen();
    // The event may have ended while the learner was elsewhere, and then the notice of being late
    // has lost its point.
    if (this.game.phase !== "over") {
      void showHeroDialog(this.context, this.dialogs, <HeroLateDialog />);
    }
  }

  paid(): void {
    UserAccountManager.instance.updateUserBalance();
  }

  toast(text: string): void {
    void this.whenSeen().then(() => QZToast.showToast(text));
  }

  async showResult({ isPass, heroes, reward }: HeroResult): Promise<void> {
    await this.whenSeen();
    const counts = { passNum: heroes, reward };
    // The next event and the push permission are looked up only for a learner who did not pass, as
    // the other dialog has no use for them. A permission check that fails counts as no permission.
    const dialog = isPass ? (
      <HeroPassDialog eventId={this.props.event.id} {...counts} />
    ) : (
      <HeroFinishDialog
        {...counts}
        nextEvent={await findNextEvent()}
        hasPushPermission={await hasPushPermission().catch(() => false)}
      />
    );
    // Waited for once more, because the lookups above take time in which the page may have been
    // covered.
    await this.whenSeen();
    // The lobby reads this in leaveIfOver and does not close itself while the result is showing,
    // even after the last event.
    manager.resultDialogShowing = true;
    this.playSound(isPass ? "plan_complete.mp3" : "hero_failure.mp3");
    // It must not start again while the page closes.
    this.sounds.music(null);
    await showHeroDialog(this.context, this.dialogs, dialog);
    // Cleared before leaving. The "hero_finish" notice makes the lobby refresh, and with the flag
    // still set it would stay open although no event is left.
    manager.resultDialogShowing = false;
    void this.leave();
  }

  async leave(): Promise<void> {
    await this.whenSeen();
    // Closed before the notice is posted, since the lobby takes itself away only when it is the
    // topmost page.
    this.context.route?.close();
    void Alog.debug("WordHeroPageManager", "gotoHeroStartScenePage");
    NotificationCenter.instance.postNotificationWithName("hero_finish");
  }

  /**
   * Later children lie over earlier ones: the title bar covers the content, and the closing panel,
   * the red packets and the revival effect come above both.
   */
  protected build(): ReactNode {
    const { game } = this;
    const { top } = this.padding;
    return (
      <Stack height="100%" clip>
        <HeroBackground />
        <div className="fill">{this.buildContent()}</div>
        <Box left={0} right={0} top={top + 6}>
          <WordHeroTitleBar onlineNum={game.online} resurrectionCardCount={game.cards} />
        </Box>
        {game.phase === "closing" && <HeroCountdownPanel title="本场英雄即将揭晓" />}
        {game.redPackets.length > 0 && (
          <BonusWidget
            redPackets={game.redPackets}
            onAnimationCompleted={() => game.packetDone()}
          />
        )}
        {game.showRevival && <HeroRevivalEffect onEnd={() => game.revivalDone()} />}
      </Stack>
    );
  }

  private buildContent(): ReactNode {
    const { questions, phase, endsAt, heroes, fails, index } = this.game;
    // Until the questions have come, nothing but the loading picture can be drawn.
    if (!questions) return <HeroLoading />;
    const { historyWrongQuestions: history } = questions;
    if (phase === "review" && history) {
      // True for the last 3 seconds. With `endsAt` at 10000 it holds from 7000 on, as judged at
      // each redraw.
      const isCountingDown = serviceClock.now() >= endsAt - 3000;
      return (
        <WordHeroMistakeReview historyWrongQuestions={history} isCountingDown={isCountingDown} />
      );
    }
    return (
      <Column height="100%" cross="stretch" padding={this.padding}>
        <Box margin={{ horizontal: 42, top: 46 }}>
          <HeroPercentBar heroCount={heroes} failCount={fails} />
        </Box>
        <HeroRotateEffect viewKey={this.cards} builder={this.buildCard} index={index} />
      </Column>
    );
  }

  /**
   * Builds the card for a given place, which need not be the current one, and gives null for a
   * place without a question. As a field it remains the same function through redraws and keeps
   * its `this`.
   */
  private readonly buildCard = (place: number): ReactNode => {
    const { game } = this;
    const { questions = [] } = game.questions ?? {};
    const question = questions[place];
    if (!question) return null;
    // The tapped option, the watch tip and the running clock belong to the current question, so a
    // card for another place is drawn without them.
    const isCurrent = place === game.index;
    return (
      <Stack padding={{ top: 35 }}>
        <HeroOptionPanel
          question={question}
          place={`第${place + 1}题 · 共${questions.length}题`}
          disable={game.isWatching}
          tappedOption={isCurrent ? game.tappedOption : undefined}
          showWatchTip={isCurrent && game.showWatchTip}
          onSelect={(option) => game.select(option)}
        />
        <Box left={0} right={0} top={0} align="top">
          <Image name={heroPicture("bg_half_circle")} width={120} height={36} />
        </Box>
        <Box left={0} right={0} top={6} align="top">
          {this.buildMark(question, isCurrent)}
        </Box>
      </Stack>
    );
  };

  /** The time that is left, or what has become of the answer. */
  private buildMark(question: HeroQuestion, isCurrent: boolean): ReactNode {
    const { endsAt, isWatching, showWatchTip } = this.game;
    const { showAnswer, userSelect, answerRight, duration } = question;
    if (showAnswer) {
      // Someone who answered this question and watches since then still sees whether she was
      // right. The neutral mark is for a watcher without an answer; a player who let the time run
      // out gets the mark for `answerRight`.
      const hasOnlyWatched = isWatching && userSelect === undefined;
      return (
        <BreathAnimation>
          {hasOnlyWatched ? (
            <HeroWatchBattleIndicator />
          ) : (
            <HeroAnswerIndicator isRight={answerRight} />
          )}
        </BreathAnimation>
      );
    }
    const isTipShown = isCurrent && showWatchTip;
    // Watching goes before this: a watcher's ring stays grey, whether or not there is an answer.
    const answered = userSelect === undefined ? ringColors.open : ringColors.answered;
    // Under the tip the ring is only made invisible, so it stays in place and its count-down is
    // not built anew when the tip goes. Its length is at least 10 milliseconds: a duration of 0
    // becomes 10, while 10000 stays as it is.
    return (
      <Stack width={60} height={60}>
        <Box opacity={isTipShown ? 0 : 1}>
          <CountdownCircleWidget
            milliseconds={Math.max(duration, 10)}
            endsAt={isCurrent ? serviceClock.toTicks(endsAt) : undefined}
            autoCountdown={isCurrent}
            enableScaleAnimation
            {...(isWatching ? ringColors.watching : answered)}
          />
        </Box>
        {isTipShown && (
          <Box left={0} top={0}>
            <HeroWatchBattleIndicator isRed />
          </Box>
        )}
      </Stack>
    );
  }
}

/** The schedule may have run out meanwhile. */
async function findNextEvent(): Promise<HeroEvent | undefined> {
  // The schedule is fetched again only when no later event is known. If there is still none after
  // that, the first element is undefined and the dialog is shown without a next event.
  if (manager.getEventsAfter().length === 0) await manager.refreshSchedule();
  return manager.getEventsAfter()[0];
}
