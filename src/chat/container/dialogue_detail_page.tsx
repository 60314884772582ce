/*
 * Lists the lines of one topic's dialogue, plays the chosen line and lets the learner share the
 * result or speak the dialogue again with a machine or a person. Loading fetches the star and the
 * lines separately; it runs at the start, on a retry and whenever a page above has gone. One index
 * marks the current line, and choosing another rebuilds the list, plays the sound after a pause
 * and scrolls the line below the title. Two maps by line index give access to the elements for
 * measuring and to the items for playing. Fresh data never lowers the star and never replaces
 * lines while the current one is being read.
 */
import type { ReactNode } from "react";
import { DialogueSentenceItem } from "@/chat/component/dialogue_sentence_item";
import { LevelDialog, levelMeanings } from "@/chat/component/topic/level_dialog";
import { StarWidget, yellowStarGradient } from "@/chat/component/topic/star_widget";
import { TopicStarLabel } from "@/chat/component/topic/topic_star_label";
import type { ChatTopic } from "@/chat/model/chat_topic";
import { getTopicInfo } from "@/chat/util/call_api";
import { openVideoChatPage, startMatchWithTopic } from "@/chat/util/chat_tools";
import { FollowMode, FollowPanelEventUtil } from "@/chat/util/follow_panel_event_util";
import { getTopicDetail } from "@/chat/util/study_api";
import { VideoChatEventUtil } from "@/chat/util/video_chat_event_util";
import { CommonShareListWidget } from "@/common/component/common_share_list_widget";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { CustomizedButton } from "@/common/component/customized_button";
import { StatusView } from "@/common/component/loaded_view";
import { ObserveVisibilityState } from "@/common/component/observe_visibility_state";
import { dark, grey, pale, white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { ShareManager } from "@/common/manager/share_manager";
import {
  qqItem,
  qqZoneItem,
  type ShareModel,
  wechatItem,
  wechatTimelineItem,
} from "@/common/model/share_model";
import { onQZEvent } from "@/common/util/applog";
import { stopPlayAudio } from "@/common/util/audio_player";
import { showPopup } from "@/common/util/dialog_queue";
import type { PageStatus } from "@/common/util/page_status";
import { RecorderPlugin } from "@/course/plugin/recorder_plugin";
import { afterFrame } from "@/toolkit/frame";
import { Image } from "@/toolkit/image";
import { Box, Column, Hairline, Row, Stack } from "@/toolkit/layout";
import { rectOf } from "@/toolkit/measure";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";
import type { WordSentence } from "@/word/model/review_item";

interface DialogueDetailPageProps {
  chatTopic: ChatTopic;
  enterFrom: string;
}

const source = "dialog_detail";
const shareItems = [wechatTimelineItem, wechatItem, qqZoneItem, qqItem];
/**
 * Milliseconds between choosing a line and its sound.
 */
const soundPause = 300;
const scrollTime = 300;
/** The title bar, and what is free below it. */
const headHeight = 65;
/**
 * The upper bound for the star, which is also used as an index into levelMeanings.
 */
const mostStars = 6;

/** The lines of a dialogue to hear and to read after, and the ways to speak it again. */
export class DialogueDetailPage extends ObserveVisibilityState<DialogueDetailPageProps> {
  private readonly list = new ViewKey<ScrollView>();
  /**
   * The elements of the lines, measured for scrolling.
   */
  private readonly rows = new Map<number, HTMLDivElement>();
  /**
   * Filled during the build. The keys are kept from one build to the next, so that a line's state
   * can be found by its index.
   */
  private readonly lines = new Map<number, ViewKey<DialogueSentenceItem>>();
  private status: PageStatus = "loading";
  private sentences: WordSentence[] = [];
  private current = 0;
  /**
   * Held within 0 and 6 whatever the topic says: 8 becomes 6 and -1 becomes 0.
   */
  private star = Math.min(Math.max(this.props.chatTopic.star, 0), mostStars);
  /**
   * Keeps a reload from playing the current line again.
   */
  private hasPlayed = false;

  protected override initState(): void {
    super.initState();
    const { chatTopic, enterFrom } = this.props;
    // These fields are shared and not tied to this page, so they are set before the loading, which
    // ends in the first FollowPanelEventUtil.show.
    FollowPanelEventUtil.source = "dialog_detail_page";
    FollowPanelEventUtil.topic = {
      theme: chatTopic.name ?? "",
      sort: chatTopic.categoryName ?? "",
      degree: chatTopic.levelDesc,
    };
    void this.load();
    // At zero stars no showing is reported here.
    if (this.star > 0) this.reportShare({ action: "show" });
    const extMap = { enter_from: enterFrom, ...this.facts, star: chatTopic.star };
    onQZEvent("enter_dialog_detail", { extMap });
  }

  /**
   * The platform is known for a click alone; spreading the argument last leaves it out when the
   * share list is merely shown.
   */
  private reportShare(share: { action: "show" | "click"; platform?: string }): void {
    VideoChatEventUtil.onShareVideoChat({ enterFrom: source, star: this.star, ...share });
  }

  private get facts() {
    const { categoryName, name, levelDesc } = this.props.chatTopic;
    return { sort: categoryName, theme: name, degree: levelDesc };
  }

  private async load(): Promise<void> {
    const { id = "" } = this.props.chatTopic;
    // Once there are lines, a reload runs behind them without going back to the loading view.
    if (this.status !== "success") this.setState(() => (this.status = "loading"));
    // The answer can raise the star but not lower it: with 3 on show, an answer of 2 changes
    // nothing and one of 7 gives 6. A missing star counts as 0.
    getTopicInfo(id, ({ star = 0 }) => {
      const known = Math.min(star, mostStars);
      if (known > this.star) this.setState(() => (this.star = known));
    });
    const lines = await getTopicDetail(id);
    // A string stands for a failure. It turns into the error view only while there are no lines;
    // otherwise the lines on show stay.
    if (typeof lines !== "string") this.takeLines(lines);
    else if (this.sentences.length === 0) this.setState(() => (this.status = "error"));
  }

  private takeLines(sentences: WordSentence[]): void {
    // New lines would take from her what she is reading.
    if (this.lines.get(this.current)?.state?.isReading) return;
    // The lines do not rely on the answer for their topic and position; both are written into them
    // before they are built.
    for (const [index, sentence] of sentences.entries()) {
      sentence.topicId = this.props.chatTopic.id;
      sentence.sentenceIndex = index;
    }
    this.setState(() => {
      this.sentences = sentences;
      // A shorter list must not leave the index beyond its end: with 5 current and 4 new lines it
      // becomes 3, and with none it becomes 0.
      this.current = Math.min(this.current, Math.max(sentences.length - 1, 0));
      this.status = "success";
    });
    // An empty list does not use up the first playing, so lines that come with a later load are
    // still played.
    if (this.hasPlayed || sentences.length === 0) return;
    this.hasPlayed = true;
    this.playCurrent();
  }

  private playCurrent(): void {
    // Remembered for the timer, because another line may be chosen during the pause.
    const { current } = this;
    FollowPanelEventUtil.show(this.sentences[current]?.eng, FollowMode.singleSentence);
    this.own(
      Timer.once(soundPause, () => {
        if (current === this.current) this.lines.get(current)?.state?.playStandardSound();
      }),
    );
  }

  private select(index: number): void {
    // A tap on the line that is already current neither restarts its sound nor scrolls.
    if (index === this.current) return;
    this.setState(() => (this.current = index));
    this.playCurrent();
    // Choosing a line changes how the old and the new one are built, so the position is measured
    // after the frame that lays them out.
    afterFrame(() => this.scrollToCurrent());
  }

  /** Brings the line below the title. */
  private scrollToCurrent(): void {
    const [row, list] = [this.rows.get(this.current), this.list.state];
    // Either is missing while the list is not built.
    if (!row || !list) return;
    // Where the top of the line should come to rest on the screen; the first line gets 4 more
    // above it.
    const place = this.padding.top + headHeight + (this.current === 0 ? 28 : 24);
    list.glideTo(list.offset + rectOf(row).top - place, { duration: scrollTime });
  }

  override didPushNext(): void {
    // A page now lies over this one, so neither the sound nor a recording may go on beneath it.
    stopPlayAudio();
    RecorderPlugin.instance.endRecording();
    super.didPushNext();
  }

  override didPopNext(): void {
    // The learner may come back from practising with a higher star.
    void this.load();
    super.didPopNext();
  }

  private readonly getShareModel = async (): Promise<ShareModel | null> => {
    const topic = { topicId: this.props.chatTopic.id, star: this.star };
    const model = await ShareManager.instance.getFinishVideoChatShareModel(topic);
    // Appended with an ampersand, so the address must already carry a query. A null model is
    // passed on as it is.
    if (model) model.targetUrl += `&source=${source}`;
    return model;
  };

  private readonly practice = (): void => {
    const { id: tid } = this.props.chatTopic;
    onQZEvent("practice_button", { extMap: { ...this.facts, star: this.star } });
    // Practice aims one star higher than the one held: 2 opens with 3, while 6 stays 6. The event
    // above reports the star held.
    const star = Math.min(this.star + 1, mostStars);
    void openVideoChatPage({ tid, practiceWithMachine: true, enterFrom: source, star });
  };

  protected build(): ReactNode {
    const { chatTopic } = this.props;
    return (
      <Stack height="100%" background="linear-gradient(#ffee3d, #f7f7f7 320px)">
        <Box right={0} top={0}>
          <Image name="images/learning_value/detail_bg.png" width={153} />
        </Box>
        <Column height="100%" cross="stretch">
          <CustomizedAppBar
            context={this.context}
            title={chatTopic.categoryName ?? chatTopic.name}
            titleStyle={{ weight: 700 }}
            backgroundColor={0}
          />
          <StatusView
            status={this.status}
            load={() => void this.load()}
            build={() => this.buildContent()}
          />
          {this.status === "success" && this.buildButtons()}
        </Column>
      </Stack>
    );
  }

  private buildContent(): ReactNode {
    return (
      <ScrollView viewKey={this.list} height="100%">
        <Box padding={{ horizontal: 16, top: 22, bottom: 24 }}>
          {this.buildCard()}
          <Box height={12} />
          {this.sentences.map((sentence, index) => this.buildLine(sentence, index))}
        </Box>
      </ScrollView>
    );
  }

  private buildLine(sentence: WordSentence, index: number): ReactNode {
    const isCurrent = index === this.current;
    const [isFirst, isLast] = [index === 0, index === this.sentences.length - 1];
    // Rounds just the outer corners of the block of lines; a dialogue of a single line gets all
    // four.
    const [top, bottom] = [isFirst ? 16 : 0, isLast ? 16 : 0];
    const hasLine = !isLast && !isCurrent && index !== this.current - 1;
    // A new key on every build would cut playCurrent and takeLines off from the item's state, so
    // an existing one is used again.
    const line = this.lines.get(index) ?? new ViewKey<DialogueSentenceItem>();
    this.lines.set(index, line);
    return (
      <Tap
        key={index}
        ref={(element) => {
          // React also calls such a ref with null when it is detached or replaced; that call must
          // not overwrite the element.
          if (element) this.rows.set(index, element);
        }}
        feedback={false}
        color={isCurrent ? white : 0xfffafafa}
        radius={[top, top, bottom, bottom]}
        shadow={isCurrent ? { color: 0x1a202020, blur: 12, y: 2 } : undefined}
        onTap={() => this.select(index)}
      >
        <DialogueSentenceItem
          viewKey={line}
          sentence={sentence}
          count={this.sentences.length}
          follow={isCurrent}
        />
        {hasLine && <Box height={1} color={pale} margin={{ horizontal: 16 }} />}
      </Tap>
    );
  }

  private buildCard(): ReactNode {
    const { chatTopic } = this.props;
    const showLevels = () =>
      void showPopup({
        context: this.context,
        // Reads the star when the dialog is built, so one that has risen since the card was drawn
        // is shown correctly.
        builder: () => <LevelDialog level={this.star} />,
      });
    return (
      <Stack radius={16} color={white}>
        <Column padding={{ top: 24, bottom: 16 }} gap={8}>
          <Text size={20} weight={QZFonts.medium} color={dark}>
            {chatTopic.name ?? ""}
          </Text>
          <Text size={14} color={grey}>
            难度：{chatTopic.levelDesc}
            {"  "}句子：{this.sentences.length}
          </Text>
          <Tap onTap={showLevels}>
            <Column gap={6} padding={{ vertical: 8 }}>
              <Row gap={7}>
                <Text size={14} color={dark}>
                  对话掌握度
                </Text>
                <StarWidget
                  filledCount={this.star}
                  starSize={16}
                  starGradient={yellowStarGradient}
                  emptyStarColor={0x80bdbdbd}
                />
              </Row>
              <Text size={12} color={grey}>
                {levelMeanings[this.star]}
              </Text>
            </Column>
          </Tap>
          <Hairline width="100%" color={pale} />
          <Box width="100%" padding={{ top: 8 }}>
            <CommonShareListWidget
              shareItems={shareItems}
              shareModelFetcher={this.getShareModel}
              shareImageSize={44}
              paddingBetweenImageAndText={8}
              shareTextColor={grey}
              autoPop={false}
              needLogin
              onShareItemClick={({ platform }) => this.reportShare({ action: "click", platform })}
            />
          </Box>
        </Column>
        <Box right={20} top={20}>
          <TopicStarLabel star={this.star} />
        </Box>
      </Stack>
    );
  }

  /**
   * Added to the page after a successful load, not beside the loading or error view. The height of
   * 92 is made up of 20 above the buttons, their 52 and 20 below, with the bottom inset on top of
   * that.
   */
  private buildButtons(): ReactNode {
    const { id } = this.props.chatTopic;
    return (
      <Row
        height={92 + this.padding.bottom}
        cross="start"
        gap={15}
        color={white}
        padding={{ horizontal: 24, top: 20 }}
      >
        <Box flex={1}>
          <CustomizedButton.whiteStyle
            height={52}
            title="机器对练"
            titleStyle={{ size: 16, weight: 700, color: dark }}
            onTap={this.practice}
          />
        </Box>
        <Box flex={1}>
          <CustomizedButton.mainYellowStyle
            height={52}
            title="真人闪聊"
            onTap={() => startMatchWithTopic(id, source)}
          />
        </Box>
      </Row>
    );
  }
}
