/*
 * Offers two ways to practise speaking, with a machine or with a person, as tabs over topic cards
 * that are both kept mounted. The managers load and hold the topics; the page asks them at the
 * start, when the learner changes and when the network returns. The chosen mode comes from a tap
 * or, failing that, from the device's answer at launch, and it decides which cards are shown and
 * what is reported. A counter of learners is part of the cards' keys, so a new learner gets fresh
 * ones.
 */
import type { ReactNode } from "react";
import { TopicLevelSelector } from "@/chat/component/topic/topic_level_selector";
import { AllMissionManager } from "@/chat/manager/all_mission_manager";
import { ChatPlanManager } from "@/chat/manager/chat_plan_manager";
import { GameProgressManager, getUserEnglishLevel } from "@/chat/manager/game_progress_manager";
import { SafeState } from "@/common/component/safe_state";
import { light, white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { onQZEvent } from "@/common/util/applog";
import { NotificationCenter } from "@/common/util/notification_center";
import { doAfterLogin, openPage } from "@/common/util/push_page_route";
import { fixOffsetIfNeeded } from "@/common/util/ui_utils";
import { showFriendPicker } from "@/im/util/friend_picker";
import { pages } from "@/pages";
import { Image } from "@/toolkit/image";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { platform } from "@/toolkit/platform";
import { ScrollView } from "@/toolkit/scroll_view";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { WordBackground } from "@/word/component/word_background";
import "@/chat/container/challenge_cards_page.css";

/**
 * The values 0 and 1 also serve as indexes into the tab names below, so both must keep the same
 * order.
 */
enum Mode {
  machine,
  person,
}

const enterFrom = "spoken_English";
const names = ["机器对练", "真人闪聊"];
const modes = [Mode.machine, Mode.person];
/** Without the insets; on a lower screen the page scrolls. */
const leastHeight = 495;

/** The tab for speaking: with whom, and which star of which topic. */
export class ChallengeCardsPage extends SafeState {
  /**
   * Undefined until the device has answered or a tab was tapped. Until then the cards for a person
   * are shown, but neither tab is marked.
   */
  private mode: Mode | undefined;
  /** Counts the learners: each has topics of her own. */
  private learner = 0;

  protected override initState(): void {
    super.initState();
    // The answer may come after a tap, and ??= then keeps the tapped mode. It replaces just null
    // and undefined, so Mode.machine, which is 0, survives as well. A failed call leaves the mode
    // undefined.
    DevicePlugin.instance.launchTabAtMachine().then(
      (answer) =>
        this.setState(() => (this.mode ??= answer === "yes" ? Mode.machine : Mode.person)),
      () => {},
    );
    this.load();
    this.observeLearner(() => {
      // Raising the counter changes the keys of both selectors, so React drops their state
      // together with the former learner.
      this.setState(() => this.learner++);
      this.load();
    });
    this.whenNetworkConnected(() => this.load());
    const events = NotificationCenter.instance;
    events.addObserverWithName(
      this,
      "appReturned",
      () => void ChatPlanManager.instance.getStudyPlan(),
    );
    // Reports the first topic to arrive and then stops observing; later changes of topic are not
    // reported from here.
    const known = events.addObserverForName("current_topic_changed", () => {
      this.reportSpokenEnglishChannel();
      known.cancel();
    });
    // For a page that goes before any topic has come, when the observer is still registered.
    this.own(() => known.cancel());
    const changes = platform.lifecycleChanges.listen((state) => {
      // Saves as soon as the app stops being active, since it may not run again after that.
      if (state === "inactive") void GameProgressManager.instance.saveCurrentTopic();
    });
    this.own(() => changes.cancel());
  }

  private load(): void {
    void getUserEnglishLevel();
    void ChatPlanManager.instance.getStudyPlan();
    const games = GameProgressManager.instance;
    // A topic already held is not fetched again, so a returning network does not start this
    // request anew, while the other lists here are asked for on every load.
    if (!games.topic) void games.getGameProgressWhenAppLaunch();
    // The page of all topics asks again.
    void AllMissionManager.instance.getCategoryList();
    void AllMissionManager.instance.getRecentTopics();
  }

  /** The tab has come to the front, or another way to speak was chosen. */
  reportSpokenEnglishChannel(): void {
    const { topic } = GameProgressManager.instance;
    // Nothing to report before a topic is known; the observer set up in initState makes up for it
    // when the first one arrives.
    if (!topic) return;
    const extMap = {
      enter_from: this.mode === Mode.person ? "video" : "robot",
      theme: topic.name,
      degree: topic.levelDesc,
      star: topic.star,
    };
    onQZEvent("spoken_English_channel", { extMap });
  }

  private select(mode: Mode): void {
    // Has to precede the report, which reads the mode.
    this.setState(() => (this.mode = mode));
    this.reportSpokenEnglishChannel();
  }

  private readonly invite = (): void => {
    void doAfterLogin(enterFrom, () => void showFriendPicker());
  };

  private readonly showMissions = (): void => {
    onQZEvent("all_theme", { extMap: { enter_from: enterFrom } });
    void openPage(pages.AllMissionPage({ fromMachine: this.mode === Mode.machine }));
  };

  protected build(): ReactNode {
    const { height, padding } = this.context.screen;
    const bottom = fixOffsetIfNeeded(0);
    // The column is as high as its container but not lower than this. With insets of 44 and 34 the
    // least is 44 + 495 + 34 = 573: a container of 700 gives a column of 700, one of 560 gives
    // 573, and the page scrolls by 13.
    const least = padding.top + leastHeight + bottom;
    // The gap over the cards starts at 28 and can shrink to 9. The cards ask for 488 on a screen
    // higher than 667 and for 456 otherwise; the link to all topics takes the height that remains,
    // at least 26.
    return (
      <div className="stack speaking-tab">
        <WordBackground />
        <ScrollView height="100%">
          <Column height={`max(100cqh, ${least}px)`} padding={{ top: padding.top + 18, bottom }}>
            {this.buildTitleBar()}
            <div style={{ flex: "0 10 28px", minHeight: 9 }} />
            <div className="speaking-ways" style={{ flexBasis: height > 667 ? 488 : 456 }}>
              {modes.map((mode) => this.buildSelector(mode))}
            </div>
            <Tap flex={1} minHeight={26} onTap={this.showMissions}>
              <Row height="100%" gap={8}>
                <Text size={14} color={light}>
                  点击查看全部关卡
                </Text>
                <Image name="images/ic_arrow_next.png" height={10} tint={light} />
              </Row>
            </Tap>
          </Column>
        </ScrollView>
      </div>
    );
  }

  private buildSelector(mode: Mode): ReactNode {
    // Both selectors stay mounted and the other one is just hidden and inert, so changing tabs
    // keeps what each of them holds.
    const isShown = mode === (this.mode ?? Mode.person);
    return (
      <div
        key={`${mode} ${this.learner}`}
        className={isShown ? "speaking-way" : "speaking-way hidden"}
        inert={!isShown}
      >
        <TopicLevelSelector machine={mode === Mode.machine} />
      </div>
    );
  }

  private buildTitleBar(): ReactNode {
    // Moves the mark from the centre by 44 to the left or right tab; with no mode yet it rests
    // between the two.
    const shift = this.mode === undefined ? 0 : this.mode === Mode.machine ? -44 : 44;
    return (
      <Stack width="100%" height={36}>
        <Row role="tablist" height={36} main="center" gap={24}>
          {modes.map((mode) => this.buildTab(mode))}
        </Row>
        <Box left="50%" bottom={0}>
          <div className="speaking-mark" style={{ transform: `translateX(${shift}px)` }} />
        </Box>
        <Tap right={16} top={0} onTap={this.invite}>
          <Box height={27} align="center">
            <Text size={12} color={white}>
              邀请好友
            </Text>
          </Box>
        </Tap>
      </Stack>
    );
  }

  private buildTab(mode: Mode): ReactNode {
    // Compares with the mode itself, without the fallback that the cards use, so no tab claims to
    // be selected before there is a choice.
    const isSelected = mode === this.mode;
    return (
      <Tap key={mode} role="tab" selected={isSelected} onTap={() => this.select(mode)}>
        <Box height={36} align="center">
          <Text
            size={isSelected ? 18 : 16}
            weight={QZFonts.medium}
            color={isSelected ? white : 0xb3ffffff}
          >
            {names[mode]}
          </Text>
        </Box>
      </Tap>
    );
  }
}
