/*
 * Builds a scrolling page from four independent loads: the latest dialogue of two states of
 * mastery, the words and the sentences to improve, with the practice counts refreshed beside them.
 * Each section keeps its own status, and the status of the page is derived from all four.
 * Everything loads at the start, again when the network connects while the page is on top, and
 * again when a route above it closes. The review and the bottom panel work on the same ReviewItems
 * as the sections, so what a review changes shows here after a rebuild.
 */
import type { ReactNode } from "react";
import { BottomReviewPanel } from "@/chat/component/bottom_review_panel";
import {
  RecordHeader,
  SentenceRow,
  TopicRow,
  WordGrid,
} from "@/chat/component/learning_record_parts";
import { ChatPlanProgressBar } from "@/chat/component/plan/chat_plan_progress_bar";
import { showReview } from "@/chat/component/review_card";
import { LearningValueDataCenter } from "@/chat/manager/learning_value_data_center";
import { ReviewItems, type ReviewPage } from "@/chat/manager/review_items";
import { studyCounts } from "@/chat/manager/study_counts";
import type { ChatTopic } from "@/chat/model/chat_topic";
import { openVideoChatPage } from "@/chat/util/chat_tools";
import { onEnterImprovePage, onReview } from "@/chat/util/learning_value_event_util";
import {
  getStudyTopicRecord,
  getToBeImprovedSentenceRecord,
  getToBeImprovedWordRecord,
  type Part,
} from "@/chat/util/study_api";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { CustomizedButton } from "@/common/component/customized_button";
import { LoadMoreWidget } from "@/common/component/load_more_widget";
import { StatusView } from "@/common/component/loaded_view";
import { ObserveVisibilityState } from "@/common/component/observe_visibility_state";
import { dark, grey, light, white } from "@/common/constant/colors";
import type { PageStatus } from "@/common/util/page_status";
import { openPage } from "@/common/util/push_page_route";
import { ReplyOrder } from "@/common/util/reply_order";
import { Alog } from "@/packages/zr_alog/alog";
import { pages } from "@/pages";
import { Image } from "@/toolkit/image";
import { Box, Column, Stack } from "@/toolkit/layout";
import { ListRows } from "@/toolkit/list_view";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import { Text } from "@/toolkit/text";

const pageSize = 15;
/**
 * Counts towards the height of the head and is taken off the visible height in followScroll.
 */
const barHeight = 44;
/** Scrolled further, the list runs under an opaque title. */
const topOffset = 28;
/**
 * Where a call started from the invitation says it came from. The prop of the same name says how
 * this page was reached.
 */
const enterFrom = "learning_record";
const log = (text: string) => void Alog.info("LearningRecordPage", text);

/** A state of mastery whose latest dialogue is shown. */
interface TopicSection {
  /**
   * Sent with the request, and as text also the key into studyCounts: "-1" for the practised, "2"
   * for the mastered.
   */
  readonly status: number;
  readonly title: string;
  readonly emptyText: string;
  /**
   * One for each section, as their requests overtake one another independently.
   */
  readonly order: ReplyOrder;
  state: PageStatus;
  /** None until it is known. */
  total?: number;
  topic?: ChatTopic | undefined;
}

/** What the learner has practised, and what she has still to improve. */
export class LearningRecordPage extends ObserveVisibilityState<{ enterFrom: string }> {
  /**
   * Gives followScroll access to the scroll view's maxOffset.
   */
  private readonly list = new ViewKey<ScrollView>();
  private readonly words = new ReviewItems({
    size: pageSize,
    fetch: getToBeImprovedWordRecord,
  });
  private readonly sentences = new ReviewItems({
    size: pageSize,
    fetch: (...request) => this.fetchSentences(...request),
  });
  /**
   * Drives the spinner under the sentences and keeps loadMore from starting twice.
   */
  private isLoadingMore = false;
  private isAtTop = true;
  /**
   * The order matters: isNew takes the first entry as the practised dialogues. loadTopic writes
   * into these objects, inside setState.
   */
  private readonly topics: readonly TopicSection[] = [
    {
      status: -1,
      title: "练过的对话",
      emptyText: "暂无练习过的对话",
      order: new ReplyOrder(),
      state: "loading",
    },
    {
      status: 2,
      title: "已掌握对话",
      emptyText: "你还没有关掉字幕完成过对话",
      order: new ReplyOrder(),
      state: "loading",
    },
  ];

  protected override initState(): void {
    super.initState();
    onEnterImprovePage(this.props.enterFrom, LearningValueDataCenter.instance);
    this.load();
    this.whenNetworkConnected(() => {
      // Under an open review the list stays as it is. It comes anew when that closes.
      if (this.context.route?.isCurrent !== false) this.reload();
    });
  }

  /**
   * A review or a list opened from here may have changed the records, so everything is fetched
   * again.
   */
  override didPopNext(): void {
    this.reload();
    super.didPopNext();
  }

  private readonly reload = (): void => this.load({ reload: true });

  /**
   * Nothing is awaited, so a slow or failed request does not hold up the others. The topics need
   * no reload flag, since loadTopic replaces the single dialogue each time.
   */
  private load({ reload = false } = {}): void {
    void this.loadWords(reload);
    void this.loadSentences({ reload });
    void studyCounts.refresh();
    for (const section of this.topics) void this.loadTopic(section);
  }

  private async loadTopic(section: TopicSection): Promise<void> {
    // Only a failed section goes back to its loading view. One with content keeps it during a
    // reload instead of flickering.
    if (section.state === "error") this.setState(() => (section.state = "loading"));
    // Taken before the wait, so that requests are ordered by when they were sent and not by when
    // they are answered.
    const isLatest = section.order.next();
    const page = await getStudyTopicRecord({ status: section.status, offset: 0, count: 1 });
    this.setState(() => {
      if (typeof page === "string") {
        // A string is a failure. It shows only in a section that is still loading; one that
        // already has an answer keeps it.
        if (section.state === "loading") section.state = "error";
        return;
      }
      // Dropped, so that a late answer cannot undo what a later request has brought.
      if (!isLatest()) return;
      // The total covers the whole list although only one dialogue was asked for: a total of 8
      // gives a count of 8 above a single row.
      section.total = page.total;
      [section.topic] = page.items;
      section.state = section.topic ? "success" : "emptyData";
    });
  }

  private async loadWords(reload: boolean): Promise<void> {
    // Started before the first updateUI, so that this rebuild already reads the state in which
    // load has left the words. The second one shows the outcome. A result that is not a list is
    // merely not logged, as the section takes its status from this.words.
    const load = this.words.load({ reload });
    this.updateUI();
    const words = await load;
    if (Array.isArray(words)) log(`_loadWordData _words: ${words.join(", ")}`);
    this.updateUI();
  }

  private async loadSentences({ reload = false, more = false }): Promise<void> {
    const load = this.sentences.load({ reload });
    // A reload that starts while more is being loaded must not clear the flag: true ||= false
    // stays true.
    this.setState(() => (this.isLoadingMore ||= more));
    const sentences = await load;
    if (Array.isArray(sentences)) log(`_loadSentenceData count: ${sentences.length}`);
    this.setState(() => (this.isLoadingMore = false));
  }

  /** A sentence that has just been read keeps its score and its recording. */
  private async fetchSentences(part: Part, mayGoOn?: () => boolean): Promise<ReviewPage | string> {
    // Taken before the wait, because the list may be another one by the time the answer comes.
    const held = this.sentences.head;
    const page = await getToBeImprovedSentenceRecord(part, mayGoOn);
    if (typeof page === "string") return page;
    for (const item of page.items) {
      // Both fields are needed to recognise a sentence, as an index counts only within its topic.
      // Should it be held twice, the later one wins.
      const known = held.findLast(
        ({ topicId, sentenceIndex }) =>
          topicId === item.topicId && sentenceIndex === item.sentenceIndex,
      );
      if (known) Object.assign(item, { score: known.score, localAudio: known.localAudio });
    }
    return page;
  }

  private readonly loadMore = (): void => {
    // Both the scroll position and the LoadMoreWidget end up here, often close together; the flag
    // lets one request through at a time.
    if (this.sentences.hasMore && !this.isLoadingMore) void this.loadSentences({ more: true });
  };

  private readonly followScroll = (offset: number): void => {
    const isAtTop = offset <= topOffset;
    // Rebuilds only when the threshold is crossed, not on each scroll step.
    if (isAtTop !== this.isAtTop) this.setState(() => (this.isAtTop = isAtTop));
    const { maxOffset = 0 } = this.list.state ?? {};
    const { height } = this.context.screen;
    // Asks for more once less than one visible height is left below. With a height of 800, a top
    // padding of 44 and the bar of 44 that height is 712, so a maxOffset of 2000 loads beyond
    // 1288.
    if (offset > maxOffset - (height - this.padding.top - barHeight)) this.loadMore();
  };

  private review(items: ReviewItems, initialIndex?: number): void {
    const isWords = items === this.words;
    // Only undefined means the panel's button. Index 0 is a tap on the first item, so a test for
    // truth would mistake it.
    const fromButton = initialIndex === undefined;
    onReview({ enterFrom: "improve_page", fromButton, isWords });
    // What she knows by now has left the list.
    void showReview(this.context, { items, isWords, initialIndex }).then(this.updateUI);
  }

  /** As the panel takes it. */
  private reviewOf(items: ReviewItems): (() => void) | null | undefined {
    if (items.head.length > 0) return () => this.review(items);
    // undefined says that there is nothing to review, null that an empty list may still fill, as
    // while it loads or after it failed.
    return items.status === "emptyData" ? undefined : null;
  }

  /** One request that fails costs its own section, a lost network the page. */
  private get status(): PageStatus {
    const { words, sentences, topics } = this;
    const states = [words.status, sentences.status, ...topics.map(({ state }) => state)];
    const missing = states.filter((state) => state === "loading" || state === "error");
    // An empty section counts as answered. Three failures and one answer give "success", so each
    // failed section shows its own retry; four failures give "error", and four missing with one
    // still loading give "loading".
    if (missing.length < states.length) return "success";
    return missing.includes("loading") ? "loading" : "error";
  }

  /** What is counted may be older than the list of dialogues, or the other way round. */
  private get isNew(): boolean {
    const [practised] = this.topics;
    const { value: counts } = studyCounts;
    // Counts that have not come stay undefined, while counts without an entry for "-1" are 0. One
    // known 0 is enough unless the other figure is above it: undefined and 0 mean new, 0 and 8 do
    // not, and two unknowns do not either.
    const known = [counts && (counts.get("-1") ?? 0), practised?.total];
    return practised?.state !== "loading" && known.includes(0) && !known.some(Boolean);
  }

  protected build(): ReactNode {
    const { words, sentences, status } = this;
    // Also the top edge of the cover laid over the list, so the head stays in view while the page
    // loads, fails or invites. The cover gets "success" only when isNew holds, which is why its
    // build is the invitation. Empty words and sentences are left out altogether, whereas an empty
    // topic section stays with its text.
    const headerHeight = this.padding.top + barHeight + 84;
    return (
      <Column height="100%" cross="stretch" color={white}>
        <Stack flex={1} clip>
          <ScrollView viewKey={this.list} height="100%" onScroll={this.followScroll}>
            {this.buildHead(headerHeight)}
            {status === "success" && (
              <>
                {this.topics.map((section) => this.buildTopic(section))}
                {words.status !== "emptyData" && this.buildWords()}
                {sentences.status !== "emptyData" && this.buildSentences()}
              </>
            )}
          </ScrollView>
          <Box left={0} right={0} top={0}>
            <CustomizedAppBar
              context={this.context}
              title="学习记录"
              backgroundColor={this.isAtTop ? 0 : 0xffffee3d}
            />
          </Box>
          {(status !== "success" || this.isNew) && (
            <Box left={0} right={0} bottom={0} top={headerHeight} color={white}>
              <StatusView status={status} load={this.reload} build={() => this.buildInvitation()} />
            </Box>
          )}
        </Stack>
        <BottomReviewPanel
          onReviewWords={this.reviewOf(words)}
          onReviewSentences={this.reviewOf(sentences)}
        />
      </Column>
    );
  }

  /**
   * The gradient stops 30 above the bottom, so the lowest part of the plan bar lies on the white
   * of the page.
   */
  private buildHead(height: number): ReactNode {
    return (
      <Stack height={height}>
        <Box
          left={0}
          right={0}
          top={0}
          bottom={30}
          background="linear-gradient(135deg, #fff36b, #fde234)"
        />
        <Box right={0} bottom={40}>
          <Image name="images/learning_value/record_bg.png" width={125} />
        </Box>
        <Box left={0} right={0} bottom={0}>
          <ChatPlanProgressBar />
        </Box>
      </Stack>
    );
  }

  private buildTopic(section: TopicSection): ReactNode {
    const { status, title, emptyText, state, total = 0, topic } = section;
    // The two figures come from separate requests and may differ in age, so the larger one is
    // shown. A total of 8 without counts gives 8, and counts of 5 before the total is known give
    // 5.
    const count = Math.max(total, studyCounts.value?.get(String(status)) ?? 0);
    const open = () => void openPage(pages.PracticedTopicsPage({ initStatus: status }));
    return (
      <section key={status}>
        <RecordHeader title={title} count={count} onTap={open} />
        <Box padding={{ horizontal: 16 }}>
          <SectionView
            status={state}
            load={() => void this.loadTopic(section)}
            empty={() => (
              <Box height="100%" align="center">
                <Text size={14} color={grey}>
                  {emptyText}
                </Text>
              </Box>
            )}
            build={() => topic && <TopicRow topic={topic} onTap={open} />}
          />
        </Box>
      </section>
    );
  }

  private buildWords(): ReactNode {
    // The grid shows only the words loaded so far, while the heading and the opened page get the
    // total.
    const { head, total: wordsCount, status } = this.words;
    const open = () => void openPage(pages.ToBeImprovedWordsPage({ wordsCount }));
    return (
      <section>
        <RecordHeader title="待改进单词" count={wordsCount} onTap={open} />
        <SectionView
          status={status}
          load={() => void this.loadWords(true)}
          build={() => <WordGrid words={head} onTap={(index) => this.review(this.words, index)} />}
        />
      </section>
    );
  }

  private buildSentences(): ReactNode {
    // The heading has no onTap, as further sentences are loaded in place. Rows are keyed by
    // position, so a reloaded list reuses them.
    const { head, total, hasMore, status } = this.sentences;
    return (
      <section>
        <RecordHeader title="待改进句子" count={total} />
        <SectionView
          status={status}
          load={() => void this.loadSentences({ reload: true })}
          build={() => (
            <ListRows items={head} keyOf={(_, index) => index} itemBuilder={this.buildSentence} />
          )}
        />
        {hasMore && <LoadMoreWidget isLoading={this.isLoadingMore} loadMore={this.loadMore} />}
      </section>
    );
  }

  /**
   * The index is looked up when tapped, not when the row is built, so it stays right if earlier
   * sentences have left the list since.
   */
  private readonly buildSentence = (sentence: ReviewPage["items"][number]): ReactNode => (
    <SentenceRow
      sentence={sentence}
      onTap={() => this.review(this.sentences, this.sentences.head.indexOf(sentence))}
    />
  );

  private buildInvitation(): ReactNode {
    return (
      <Column height="100%" main="center" gap={24}>
        <Image name="images/ic_no_bought_course.png" width={120} height={108} />
        <Text size={15} color={grey}>
          还没开始学习
        </Text>
        <CustomizedButton
          width={163}
          height={40}
          buttonColor={white}
          borderWidth={1}
          borderColor={light}
          title="去练习对话"
          titleStyle={{ size: 15, color: dark }}
          onTap={() => openVideoChatPage({ enterFrom, autoMatch: true })}
        />
      </Column>
    );
  }
}

/**
 * Leaves out the failed view, which SectionView supplies itself, so that sections fail alike.
 */
type SectionViewProps = Pick<StatusView["props"], "status" | "load" | "build" | "empty">;

/** What a section shows takes the height that it needs; what stands in its place has one. */
function SectionView(props: SectionViewProps) {
  // Loading, failed and empty all take 76, so changing between them does not shift what lies
  // below. The empty text fills that height to centre itself.
  return (
    <Box height={props.status === "success" ? undefined : 76}>
      <StatusView
        {...props}
        failed={({ isBusy, onPressed }) => (
          <LoadMoreWidget isLoading={isBusy} loadMore={onPressed} text="加载失败，点击重试" />
        )}
      />
    </Box>
  );
}
