/*
 * Loads the topic groups of one top category and shows them as rows of a scrolling list. Topics
 * are changed in place when a star arrives, so a counter is raised each time and serves as the key
 * of the rows, which mounts them anew. A finished load is followed by steps that look topics up:
 * the lock of the next one, the scroll to the current group and the bubble of the first. Tiles are
 * reached through the keys that the scene holds.
 */
import type { ReactNode } from "react";
import { TopicGridLayout } from "@/chat/component/topic/topic_grid_layout";
import type { TopicScene } from "@/chat/component/topic/topic_scene";
import { AllMissionManager } from "@/chat/manager/all_mission_manager";
import { GameProgressManager, topicStarChanges } from "@/chat/manager/game_progress_manager";
import type { ChatTopic, ChatTopicCategory } from "@/chat/model/chat_topic";
import { StatusView } from "@/common/component/loaded_view";
import { SafeState } from "@/common/component/safe_state";
import { watchLearner } from "@/common/util/learner";
import type { PageStatus } from "@/common/util/page_status";
import { afterFrame } from "@/toolkit/frame";
import { Box } from "@/toolkit/layout";
import { ListRows } from "@/toolkit/list_view";
import { Live } from "@/toolkit/live";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import { Timer } from "@/toolkit/timer";

interface CategoryMissionsProps {
  /** The top category. */
  category: string;
  /** Shows what can be done with its first topic. */
  showBubble: boolean;
  scene: TopicScene;
}

const starsToUnlock = 2;
const bubblePause = 400;

/** The topics of a top category, group by group. */
export class CategoryMissions extends SafeState<CategoryMissionsProps> {
  private readonly list = new ViewKey<ListRows>();
  /** Counts what has changed within the topics; each row follows it. */
  private readonly changes = new Live(0);
  private categories: ChatTopicCategory[] = [];
  private status: PageStatus = "loading";

  protected override initState(): void {
    super.initState();
    void this.load();
    // Who signs in has other stars, and has unlocked other topics.
    this.observeLearner(() => {
      // Emptied first, so that load shows its loading state and not the topics of the learner
      // before.
      this.categories = [];
      void this.load();
    });
    this.own(topicStarChanges.listen(({ topicId, star }) => this.takeStar(topicId, star)));
  }

  /**
   * Gives the stored topic itself and no copy, which lets callers change its star and lock in
   * place. A group without a list counts as empty.
   */
  private find(topicId: string | undefined): ChatTopic | undefined {
    return this.categories
      .flatMap(({ topicList }) => topicList ?? [])
      .find(({ id }) => id === topicId);
  }

  private async load(): Promise<void> {
    // A reload keeps the topics that are already there in view while it runs.
    if (this.categories.length === 0) this.setState(() => (this.status = "loading"));
    // Taken before the request, so that an answer is dropped if the learner has changed while it
    // was under way.
    const isHere = watchLearner();
    const categories = await AllMissionManager.instance.getTopicList(this.props.category);
    if (!isHere()) return;
    // A string in place of a list means that the request failed.
    if (typeof categories === "string") return this.setState(() => (this.status = "error"));
    this.setState(() => {
      this.categories = categories;
      this.status = categories.length > 0 ? "success" : "emptyData";
    });
    // These steps search the categories and therefore follow their assignment. The scroll waits
    // for a frame as well, because the rows have to be there before one can be shown.
    this.takeLockOfNext();
    afterFrame(() => this.showCurrentTopic());
    if (this.props.showBubble) this.showFirstBubble();
  }

  /**
   * The argument holds the previous props, so the bubble is due only when the flag goes from false
   * to true. Before the topics are there nothing starts here, as load reads the flag itself when
   * it ends.
   */
  protected override didUpdateWidget({ showBubble }: CategoryMissionsProps): void {
    // The page beside the one in front is there before it is gone on to.
    const isNext = this.props.showBubble && !showBubble;
    if (isNext && this.status === "success") this.showFirstBubble();
  }

  private showFirstBubble(): void {
    // The tile is looked up when the 400 milliseconds are over, not when they begin. If there is
    // none by then, nothing happens.
    this.own(Timer.once(bubblePause, () => this.tileOf(this.firstTopic)?.showBubble()));
  }

  private get firstTopic(): ChatTopic | undefined {
    return this.categories[0]?.topicList?.[0];
  }

  private tileOf(topic: ChatTopic | undefined) {
    return topic && this.props.scene.getKeyForTopic(topic.id).state;
  }

  /** The effect is to unlock the next topic, which the service already has unlocked. */
  private takeLockOfNext(): void {
    const { nextTopic } = GameProgressManager.instance;
    const topic = nextTopic && this.find(nextTopic.id);
    // Without the effect the lock stays as it was loaded, and the first topic keeps its own in
    // either case.
    if (!this.props.scene.showUnlockEffect || !topic || topic === this.firstTopic) return;
    topic.lock = nextTopic.lock;
    this.changes.value++;
  }

  private showCurrentTopic(): void {
    const name = GameProgressManager.instance.topic?.categoryName;
    if (this.categories.some((category) => category.name === name)) {
      // The list takes its row keys from the category names, so the name is enough to find the
      // row.
      this.list.state?.showRow(name ?? "");
    }
  }

  private takeStar(topicId: string, star: number): void {
    const topic = this.find(topicId);
    // Looked up apart from the topic that got the star, since either of them may belong to another
    // top category.
    const next = this.find(GameProgressManager.instance.nextTopic?.id);
    if (topic) topic.star = star;
    // One star leaves the next topic as it is; two or more unlock it here at once, without another
    // load.
    if (next && star >= starsToUnlock) next.lock = false;
    this.changes.value++;
  }

  private readonly buildCategory = (category: ChatTopicCategory): ReactNode => (
    <Box key={this.changes.value} padding={{ horizontal: 16, bottom: 12 }}>
      <TopicGridLayout category={category} scene={this.props.scene} />
    </Box>
  );

  protected build(): ReactNode {
    return (
      <StatusView
        status={this.status}
        load={() => void this.load()}
        build={() => (
          <ScrollView height="100%">
            <Box height={12} />
            <ListRows
              viewKey={this.list}
              items={this.categories}
              keyOf={({ name }, index) => name ?? index}
              itemBuilder={this.buildCategory}
            />
          </ScrollView>
        )}
      />
    );
  }
}
