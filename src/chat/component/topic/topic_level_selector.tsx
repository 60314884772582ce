/*
 * Shows the current topic with its stars, a pager of challenge cards and buttons to other topics,
 * either on a page of its own or, smaller, in a call. It draws a copy of the manager's topic, so a
 * new star can wait until it is visible: followTopic, takeStar and didPopNext all lead to
 * showStar, which compares the two and then updates the copy. The centred card's index is kept
 * here and mirrored to the manager through choose. Programmed page turns only move the pager,
 * whose onPageChanged then updates the index.
 */
import type { ReactNode } from "react";
import { ChallengeCard } from "@/chat/component/topic/challenge_card";
import { StarWidget } from "@/chat/component/topic/star_widget";
import { TopicStarLabel } from "@/chat/component/topic/topic_star_label";
import { currentCall } from "@/chat/manager/current_call";
import { GameProgressManager, topicStarChanges } from "@/chat/manager/game_progress_manager";
import { ChatTopic } from "@/chat/model/chat_topic";
import { openVideoChatPage } from "@/chat/util/chat_tools";
import { AnimatedText } from "@/common/component/animated_text";
import { CustomizedButton } from "@/common/component/customized_button";
import { CentredProgress } from "@/common/component/customized_progress_indicator";
import { EmptyDataSetWidget } from "@/common/component/empty_data_set_widget";
import { AllRouteAware } from "@/common/component/route_aware";
import { SafeState } from "@/common/component/safe_state";
import { ScalePageView } from "@/common/component/scale_page_view";
import { QZToast } from "@/common/component/toast";
import { light, white, yellow } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { onQZEvent } from "@/common/util/applog";
import { NotificationCenter } from "@/common/util/notification_center";
import { openPage } from "@/common/util/push_page_route";
import { pages } from "@/pages";
import { cubic, Curves } from "@/toolkit/animation";
import { afterFrame } from "@/toolkit/frame";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { Pager } from "@/toolkit/pager";
import { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import type { TextStyle } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";

interface TopicLevelSelectorProps {
  /** Whether the topic is to be read with the machine. */
  machine: boolean;
  /**
   * Picks the smaller layout and hands card taps to onCardTap; it also stops the selector from
   * following the manager's card index.
   */
  inVideoChatPage?: boolean;
  /**
   * Used only in a call, where its button takes the place of the one for the previous topic.
   */
  onMoreTap?: () => void;
  /** A star card has been tapped in a call; the first is that of the first star. */
  onCardTap?: (index: number, topic: ChatTopic | undefined) => void;
}

/**
 * Leaves the new star in view for a while before the pager moves to the next challenge.
 */
const nextLevelPause = 2000;
/**
 * Counted from 0, so there are six cards, for stars 1 to 6.
 */
const lastCard = 5;
const slide = cubic(0.32, 0.94, 0.6, 1);

/** The first star that is still to earn. */
const cardOf = ({ star }: ChatTopic) => Math.min(star, lastCard);

/** The current topic, with a card for the challenge of each star. */
export class TopicLevelSelector extends AllRouteAware(SafeState<TopicLevelSelectorProps>) {
  /**
   * Its state is missing while no pager is drawn, for example without a topic, so calls through it
   * are optional.
   */
  private readonly pager = new ViewKey<Pager>();
  /**
   * Made for all six cards at once, though a topic with two stars or fewer shows only three.
   */
  private readonly cards = Array.from({ length: lastCard + 1 }, () => new ViewKey<ChallengeCard>());
  private readonly manager = GameProgressManager.instance;
  /** As it is shown: it gets a new star only when that can be seen. */
  private topic: ChatTopic | undefined;
  /**
   * The centred card, for star index + 1. Written only in choose, so that the manager's value
   * keeps up.
   */
  private index = 0;
  /**
   * Set by showStar and cleared on a change of topic, so that stars earned earlier don't play as
   * new.
   */
  private animateStar = false;
  /**
   * The pending turn to the next card, cancelled when another topic comes so that it can't move
   * that topic's cards.
   */
  private nextLevelTimer: Timer | undefined;
  /** Where the names go when another topic comes. */
  private direction: "up" | "down" = "down";

  protected override initState(): void {
    super.initState();
    const { topic } = this.manager;
    if (topic) this.take(topic);
    const events = NotificationCenter.instance;
    events.addObserverWithName(this, "current_topic_changed", () => this.followTopic());
    this.own(topicStarChanges.listen(({ topicId, star }) => this.takeStar(topicId, star)));
    // In a call the selector writes the manager's card index but doesn't follow it.
    if (this.props.inVideoChatPage) return;
    this.own(
      this.manager.cardIndexChanges.listen((index) => {
        // An index chosen here is already set and is ignored, which keeps the two sides from
        // answering each other.
        if (index !== this.index) this.pager.state?.jumpToPage(index);
      }),
    );
  }

  /**
   * Cloned because takeStar changes the manager's topics in place, and the new star would
   * otherwise show too early. Two stars select card 2, the third; six stars select card 5, as
   * there is no later one.
   */
  private take(topic: ChatTopic): void {
    this.topic = ChatTopic.clone(topic);
    this.choose(cardOf(topic));
  }

  private choose(index: number): void {
    // Set before the manager hears of it, so that the listener in initState finds no difference
    // and doesn't jump.
    this.index = index;
    if (this.props.inVideoChatPage) this.manager.cardIndex = index;
    else this.manager.changeCardIndex(index);
  }

  private followTopic(): void {
    const { topic: next } = this.manager;
    const { topic } = this;
    // With nothing to move from or to, the topic is taken or cleared without any page turn.
    if (!next || !topic) {
      this.setState(() => {
        this.topic = undefined;
        if (next) this.take(next);
      });
      return;
    }
    // The same topic with as many stars or more is a matter for showStar. With fewer stars it is
    // replaced below as if it were another topic.
    if (topic.id === next.id && topic.star <= next.star) return void this.showStar();
    this.nextLevelTimer?.cancel();
    // If the topic still on show is now the manager's next one, the learner has gone back, and the
    // names move down; otherwise they move up.
    this.direction = topic.id === this.manager.nextTopic?.id ? "down" : "up";
    this.setState(() => {
      this.topic = ChatTopic.clone(next);
      this.animateStar = false;
    });
    // Waits for the redraw because the number of cards depends on the stars: going from a topic
    // with 1 star to one with 4, card 4 doesn't exist until then. The index follows through
    // changeCard.
    if (cardOf(next) !== this.index) afterFrame(() => this.turnTo(cardOf(next)));
  }

  private takeStar(topicId: string, star: number): void {
    // Changes the listed topics themselves; the copy on show stays behind until showStar accepts
    // the star.
    for (const topic of this.manager.topicList) if (topic.id === topicId) topic.star = star;
    void this.showStar();
  }

  /** Shows a star that the topic has got, unless something lies over it; `didPopNext` asks again. */
  private async showStar(): Promise<void> {
    // A function, not a value, because it is asked again after the wait below. It holds only if
    // the shown copy has fewer stars and this route is on top.
    const isBehind = () =>
      (this.topic?.star ?? 0) < (this.manager.topic?.star ?? 0) && this.context.route?.isCurrent;
    if (!isBehind()) return;
    if (this.props.inVideoChatPage) {
      // In a call the star waits for the end-of-game dialog, if there is one.
      await currentCall.value?.endGameDialogCompleter?.promise;
      // Another call of showStar may have shown the star during the wait, or a page may have come
      // over this one.
      if (!isBehind()) return;
    }
    const { topic } = this.manager;
    // The component may also have gone away during the wait.
    if (!topic || !this.mounted) return;
    this.setState(() => {
      this.topic = ChatTopic.clone(topic);
      this.animateStar = true;
    });
    const { star } = topic;
    // The star just earned belongs to card star - 1: for star 3 that is card 2. If it is centred
    // its animation starts at once, otherwise the pager turns there first, after the redraw.
    if (this.index === star - 1) this.cards[this.index]?.state?.startLottie();
    else afterFrame(() => this.turnTo(star - 1, 100));
    // After the sixth star there is no further card to turn to.
    if (star > lastCard) return;
    // With 3 stars this turns to card 3, the challenge for the fourth.
    this.nextLevelTimer = this.own(Timer.once(nextLevelPause, () => this.turnTo(star)));
  }

  /**
   * Leaves this.index alone; the pager reports the new page to changeCard.
   */
  private turnTo(index: number, duration = 300): void {
    void this.pager.state?.animateToPage(index, { duration, curve: Curves.ease });
  }

  private readonly changeCard = (index: number): void => {
    // Spares a redraw and a repeated notice to the manager when the page is already the chosen
    // one.
    if (index === this.index) return;
    this.setState(() => this.choose(index));
  };

  override didPopNext(): void {
    super.didPopNext();
    // The manager's index is shared, and a selector in a call writes to it too, so this page puts
    // its own back on return.
    this.manager.cardIndex = this.index;
    // Catches up on a star earned while the page was covered; a change of topic is left to
    // followTopic.
    if (this.topic?.id === this.manager.topic?.id) void this.showStar();
  }

  private tapCard(index: number): void {
    const { topic } = this;
    const { machine, inVideoChatPage, onCardTap } = this.props;
    // Only the centred card reacts; its neighbours at the sides are ignored.
    if (index !== this.index || !topic) return;
    if (inVideoChatPage) {
      onCardTap?.(index, topic);
    } else if (topic.lock) {
      // Returns before the report, so a tap on a locked topic isn't logged as a challenge.
      QZToast.showToast("当前关卡未解锁");
      return;
    } else {
      void openVideoChatPage({
        autoMatch: !machine,
        practiceWithMachine: machine,
        tid: topic.id,
        enterFrom: "spoken_English",
        star: index + 1,
      });
    }
    // With 2 stars, card 1 is already earned and counts as "repeat", while card 2 is a
    // "challenge".
    this.report(index < topic.star ? "repeat" : "challenge", index + 1);
  }

  private report(type: string, challengeStar?: number): void {
    const { topic } = this;
    // Spreading false adds nothing, so challenge_star is absent from the events of the buttons.
    const extMap = {
      enter_from: this.props.inVideoChatPage ? "free_talk" : "spoken_English",
      theme: topic?.name,
      degree: topic?.levelDesc,
      star: topic?.star,
      type,
      ...(challengeStar !== undefined && { challenge_star: challengeStar }),
      action: this.props.machine ? "robot" : "video",
    };
    onQZEvent("spoken_English_challenge", { extMap });
  }

  private readonly showMissions = (): void => {
    const { inVideoChatPage, machine } = this.props;
    const enter_from = inVideoChatPage ? "video_chat" : "spoken_English";
    onQZEvent("all_theme", { extMap: { enter_from } });
    void openPage(pages.AllMissionPage({ fromMachine: machine }));
  };

  private readonly showSentences = (): void => {
    const { topic } = this;
    if (!topic) return;
    if (this.props.inVideoChatPage) {
      currentCall.value?.gotoDialogueDetailPage({ topic });
    } else {
      void openPage(pages.DialogueDetailPage({ chatTopic: topic, enterFrom: "spoken_English" }));
    }
  };

  protected build(): ReactNode {
    const { inVideoChatPage = false } = this.props;
    const isTall = this.context.screen.height > 667;
    // Wished heights of the gaps around the cards: a screen 812 high gets 44 and 54 outside a
    // call. Gap may shrink them down to 10.
    const [above, below] = inVideoChatPage ? [13, isTall ? 44 : 40] : isTall ? [44, 54] : [28, 35];
    // Without a topic this shows progress while the manager is asking, and otherwise an empty
    // state whose press asks for the progress again.
    return (
      <Box width="100%" height={inVideoChatPage ? 317 : "100%"}>
        {this.topic ? (
          <Column height="100%" main="center">
            {this.buildTopic(this.topic)}
            <Gap height={above} />
            {this.buildCards(this.topic)}
            <Gap height={below} />
            {this.buildButtons()}
          </Column>
        ) : this.manager.isAsking.value ? (
          <CentredProgress color={yellow} />
        ) : (
          <EmptyDataSetWidget.emptyData onPressed={() => void this.manager.getGameProgress()} />
        )}
      </Box>
    );
  }

  private buildTopic(topic: ChatTopic): ReactNode {
    const { inVideoChatPage: isSmall } = this.props;
    const line = (text: string, style: TextStyle, onTap: () => void) => (
      <Tap width="100%" onTap={onTap}>
        <AnimatedText text={text} direction={this.direction} style={style} curve={slide} />
      </Tap>
    );
    // The index counts from 0, so index 4 reads as level 5; a missing index reads as level 1.
    const name = `第 ${(topic.index ?? 0) + 1} 关：${topic.name ?? ""}`;
    const nameStyle = { color: white, size: isSmall ? 16 : 20, weight: QZFonts.medium };
    const categoryStyle = { color: light, size: isSmall ? 14 : 16 };
    return (
      <Stack width="100%">
        <Column gap={isSmall ? 7 : 10}>
          {line(topic.categoryName ?? "", categoryStyle, this.showMissions)}
          {line(name, nameStyle, this.showSentences)}
          <Tap label={`${topic.star}星`} onTap={() => QZToast.showToast("2星过关，6星精通此对话")}>
            <StarWidget
              filledCount={topic.star}
              starSize={isSmall ? 19 : 24}
              starMargin={isSmall ? 3 : 4}
              starAssetPath="images/learning_value/ic_star_light.png"
              emptyStarAssetPath="images/learning_value/ic_star_dark.png"
              animate={this.animateStar}
            />
          </Tap>
        </Column>
        <Box left={`calc(50% + ${isSmall ? 58 : 69}px)`} bottom={isSmall ? -7 : -8}>
          <TopicStarLabel star={topic.star} dark />
        </Box>
      </Stack>
    );
  }

  private buildCards(topic: ChatTopic): ReactNode {
    const { inVideoChatPage = false, machine } = this.props;
    const width = inVideoChatPage ? 158 : 183;
    // Three cards up to 2 stars, six from the third on. This agrees with cardOf: 2 stars need card
    // 2, the last of three, and 3 stars need card 3. The viewport fraction is the card's share of
    // the screen, 183 / 390 or about 0.47, so the neighbours remain partly visible.
    return (
      <ScalePageView
        viewKey={this.pager}
        height={inVideoChatPage ? 136.8 : 252}
        itemCount={topic.star > 2 ? lastCard + 1 : 3}
        initialPage={this.index}
        viewportFraction={width / this.context.screen.width}
        maxScale={0.16}
        onPageChanged={this.changeCard}
        itemBuilder={(index) => (
          <ChallengeCard
            viewKey={this.cards[index]}
            level={index + 1}
            width={width}
            center={index === this.index}
            finish={index < topic.star}
            small={inVideoChatPage}
            machine={machine}
            onTap={() => this.tapCard(index)}
          />
        )}
      />
    );
  }

  private buildButtons(): ReactNode {
    const { inVideoChatPage, machine, onMoreTap } = this.props;
    const { preTopic, nextTopic } = this.manager;
    // Says "场景" only for a neighbour in another category; with no neighbour the button keeps the
    // wording for a level.
    const nameOf = (neighbour: ChatTopic | undefined) =>
      neighbour && neighbour.categoryName !== this.topic?.categoryName ? "场景" : "关";
    const more = () => {
      onMoreTap?.();
      this.report("more_action");
    };
    const next = () => {
      this.manager.gotoNextTopic();
      this.report("next");
    };
    return (
      <Row gap={31}>
        {inVideoChatPage ? (
          <SelectorButton title="更多操作" onTap={more} />
        ) : (
          <SelectorButton
            title={nameOf(preTopic) === "关" ? "上一关" : "上个场景"}
            onTap={() => this.manager.gotoPreTopic({ machine })}
          />
        )}
        <SelectorButton title={nameOf(nextTopic) === "关" ? "下一关" : "下个场景"} onTap={next} />
      </Row>
    );
  }
}

/** Gives way where the screen is low. */
const Gap = ({ height }: { height: number }) => (
  <div style={{ flex: `0 1 ${height}px`, minHeight: 10 }} />
);

/**
 * The fill has an alpha of 0, so only the thin border and the title are drawn over the page's
 * background.
 */
function SelectorButton({ title, onTap }: { title: string; onTap: () => void }) {
  return (
    <CustomizedButton
      width={128}
      height={40}
      buttonColor={0x00ffffff}
      borderWidth={0.5}
      borderColor={light}
      title={title}
      titleStyle={{ size: 16, weight: QZFonts.medium, color: white }}
      onTap={onTap}
    />
  );
}
