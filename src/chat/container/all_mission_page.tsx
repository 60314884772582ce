import { createRef, type ReactNode } from "react";
import { AllMissionDialog } from "@/chat/component/topic/all_mission_dialog";
import { CategoryMissions } from "@/chat/component/topic/category_missions";
import { RecentMissions } from "@/chat/component/topic/recent_missions";
import { TopicDetailBubble } from "@/chat/component/topic/topic_detail_bubble";
import type { TopicGridItem } from "@/chat/component/topic/topic_grid_item";
import type { TopicScene } from "@/chat/component/topic/topic_scene";
import { AllMissionManager } from "@/chat/manager/all_mission_manager";
import { GameProgressManager } from "@/chat/manager/game_progress_manager";
import type { ChatTopic } from "@/chat/model/chat_topic";
import { showCommonModalBottomSheet, tallSheetRatio } from "@/common/component/common_bottom_sheet";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { StatusView } from "@/common/component/loaded_view";
import { CommonModalSheetHeader } from "@/common/component/qz_bottom_sheet";
import { SafeState } from "@/common/component/safe_state";
import { white, yellow } from "@/common/constant/colors";
import type { PageStatus } from "@/common/util/page_status";
import { Curves } from "@/toolkit/animation";
import { Image } from "@/toolkit/image";
import { Box, Column, Stack } from "@/toolkit/layout";
import { Live } from "@/toolkit/live";
import { type Rect, rectOf } from "@/toolkit/measure";
import { Pager } from "@/toolkit/pager";
import { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";
import "@/chat/container/all_mission_page.css";

interface AllMissionPageProps {
  /** In the sheet over a call. */
  inTab?: boolean;
  /** The category to begin with; else that of the current topic. */
  categoryName?: string | undefined;
  /** The learner means to speak with the machine. */
  fromMachine?: boolean;
  showUnlockEffect?: boolean;
  needGotoNextScene?: boolean;
}

const recentTitle = "最近学习";
const openingTime = 300;
const bubblePause = 100;

/** All topics, a page for each top category. */
export class AllMissionPage extends SafeState<AllMissionPageProps> implements TopicScene {
  private readonly place = createRef<HTMLDivElement>();
  private readonly pager = new ViewKey<Pager>();
  private readonly tiles = new Map<string, ViewKey<TopicGridItem>>();
  private readonly recentTitles =
    AllMissionManager.instance.recentTopics.length > 0 ? [recentTitle] : [];
  private titles: readonly string[] = this.recentTitles;
  private current = 0;
  private status: PageStatus = this.titles.length > 0 ? "success" : "loading";
  private bubble: { topic: ChatTopic; rect: Rect } | undefined;
  /** The category that was gone on to after a dialogue. */
  private readonly nextScene = new Live<string | undefined>(undefined);

  readonly showUnlockEffect = this.props.showUnlockEffect ?? false;
  readonly needGotoNextScene = this.props.needGotoNextScene ?? false;

  protected override initState(): void {
    super.initState();
    void this.load();
  }

  private async load(): Promise<void> {
    const hasRecent = this.titles.length > 0;
    if (!hasRecent) this.setState(() => (this.status = "loading"));
    const mayGoOn = () => hasRecent && this.mounted;
    const names = await AllMissionManager.instance.getCategoryList(mayGoOn);
    if (typeof names === "string") {
      if (!hasRecent) this.setState(() => (this.status = "error"));
      return;
    }
    this.setState(() => {
      this.titles = [...this.recentTitles, ...names];
      this.status = this.titles.length > 0 ? "success" : "emptyData";
    });
    this.own(Timer.once(openingTime, () => this.showFirstCategory()));
  }

  private showFirstCategory(): void {
    const { topic } = GameProgressManager.instance;
    const index = this.titles.indexOf(this.props.categoryName ?? topic?.topCategoryName ?? "");
    // She may have chosen something meanwhile.
    const isWaiting = this.current === 0 && !this.bubble;
    if (index >= 0 && isWaiting) this.pager.state?.jumpToPage(index);
  }

  private readonly changeTitle = (index: number): void => {
    this.setState(() => (this.current = index));
    const title = this.place.current?.querySelectorAll(".mission-title")[index];
    title?.scrollIntoView({ behavior: "smooth", block: "nearest", inline: "center" });
  };

  private goTo(index: number): void {
    if (index === this.current || index < 0 || index >= this.titles.length) return;
    const options = { duration: 300, curve: Curves.ease };
    void this.pager.state?.animateToPage(index, options);
  }

  private readonly showCategories = async (): Promise<void> => {
    const title = await showCommonModalBottomSheet<string>({
      context: this.context,
      name: "AllMissionDialog",
      heightRatio: tallSheetRatio,
      borderRadius: 16,
      fill: true,
      builder: () => <AllMissionDialog />,
    });
    if (title !== null) this.goTo(this.titles.indexOf(title));
  };

  // What tiles ask of the page

  gotoNextScene(): void {
    const next = this.current + 1;
    this.nextScene.value = this.titles[next];
    this.goTo(next);
  }

  getKeyForTopic(topicId = ""): ViewKey<TopicGridItem> {
    const key = this.tiles.get(topicId) ?? new ViewKey<TopicGridItem>();
    this.tiles.set(topicId, key);
    return key;
  }

  showTopicBubble(topic: ChatTopic, rect: Rect): void {
    const page = this.place.current && rectOf(this.place.current);
    const inPage = { ...rect, top: rect.top - (page?.top ?? 0) };
    const show = () => this.setState(() => (this.bubble = { topic, rect: inPage }));
    if (!this.bubble) return show();
    // The next bubble opens anew.
    this.hideBubble();
    this.own(Timer.once(bubblePause, show));
  }

  private readonly hideBubble = (): void => {
    if (this.bubble) this.setState(() => (this.bubble = undefined));
  };

  protected build(): ReactNode {
    const { inTab = false, fromMachine = false } = this.props;
    const { bubble } = this;
    const close = () => this.context.route?.close();
    return (
      <div ref={this.place} style={{ height: "100%" }} onPointerDown={this.hideBubble}>
        <Stack height="100%" color={0xfff7f7f7} clip>
          <Column height="100%" cross="stretch">
            {inTab ? (
              <CommonModalSheetHeader title="全部场景" onClose={close} />
            ) : (
              <CustomizedAppBar context={this.context} title="全部关卡" />
            )}
            <StatusView
              status={this.status}
              load={() => void this.load()}
              build={() => this.buildContent()}
            />
          </Column>
          {bubble && (
            <div
              style={{ position: "absolute", top: 0, left: 0 }}
              onPointerDown={(event) => event.stopPropagation()}
            >
              <TopicDetailBubble
                key={bubble.topic.id}
                {...bubble}
                fromMachine={fromMachine}
                closeSheet={close}
                onClose={this.hideBubble}
              />
            </div>
          )}
        </Stack>
      </div>
    );
  }

  private buildContent(): ReactNode {
    return (
      <Column height="100%" cross="stretch">
        <Stack height={33} color={white}>
          <div role="tablist" className="mission-titles">
            {this.titles.map((title, index) => this.buildTitle(title, index))}
          </div>
          <Box right={0} top={0} color={white} padding={{ left: 4, right: 14 }}>
            <Tap label="全部场景" onTap={() => void this.showCategories()}>
              <Image name="images/ic_more.png" width={24} height={24} />
            </Tap>
          </Box>
        </Stack>
        <Box flex={1}>
          <Pager
            viewKey={this.pager}
            itemCount={this.titles.length}
            keep={1}
            keepsBuilt
            itemBuilder={this.buildPage}
            onPageChanged={this.changeTitle}
          />
        </Box>
      </Column>
    );
  }

  private buildTitle(title: string, index: number): ReactNode {
    const isSelected = index === this.current;
    return (
      <Tap key={title} role="tab" selected={isSelected} onTap={() => this.goTo(index)}>
        <div className="mission-title">
          <Column height={33} main="between" padding={{ top: 4 }}>
            <Text size={15} color={0xff171e31}>
              {title}
            </Text>
            <Box width={20} height={4} color={isSelected ? yellow : white} />
          </Column>
        </div>
      </Tap>
    );
  }

  private readonly buildPage = (index: number): ReactNode => {
    const title = this.titles[index] ?? "";
    if (index === 0 && title === recentTitle) return <RecentMissions scene={this} />;
    const showBubble = title === this.props.categoryName || title === this.nextScene.value;
    return <CategoryMissions category={title} showBubble={showBubble} scene={this} />;
  };
}
