/*
 * Lists the tasks that earn scholarship, each as a card with a button or a note that today's
 * packet has been received. The packet state comes from the service and is kept in the widget,
 * while plans and quiz events are read from their managers at every build, so a notification needs
 * no more than a redraw. A progress indicator covers the first load for a limited time. Afterwards
 * the cards appear with what is known, and later answers correct them.
 */
import type { ReactNode } from "react";
import type { DataFrom } from "@/channels/service/route";
import { ChatPlanManager } from "@/chat/manager/chat_plan_manager";
import { openVideoChatPage } from "@/chat/util/chat_tools";
import { CustomizedButton } from "@/common/component/customized_button";
import { CentredProgress } from "@/common/component/customized_progress_indicator";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { dark, grey } from "@/common/constant/colors";
import { askFor, get } from "@/common/util/http_util";
import { watchLearner } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { openPage } from "@/common/util/push_page_route";
import { goLatestChallengePage } from "@/course/util/tools";
import { pages } from "@/pages";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";
import { Text } from "@/toolkit/text";
import { wait } from "@/toolkit/timer";
import { WordHeroManager } from "@/word/manager/word_hero_manager";
import { wordTab } from "@/word/manager/word_tab";
import { gotoWordTab } from "@/word/util/goto_word_tab";
import { isWordHeroPageOpen, openWordHeroPage } from "@/word/util/open_word_hero_page";

interface Task {
  icon: string;
  title: string;
  subtitle: string;
  /** What the button says; without it today's packet has been received. */
  action: string | undefined;
  /**
   * Reached through the button alone, so it is not called for a card whose action is undefined.
   */
  open: () => void;
}

const enterFrom = "red_packet_page";
/**
 * The lower limit keeps the indicator from flashing by, and the upper one shows the cards even if
 * no answer comes.
 */
const shortestProgress = 300;
const longestProgress = 3000;
const todoOf = (lacksPlan: boolean) => (lacksPlan ? "制定计划" : "去完成");

/**
 * A flag of 1 means that the packet is still to be earned, any other number that the learner has
 * it: 0 and 1 give learning true and review false. If either is null or absent the whole answer is
 * unusable, and undefined says so.
 */
function readReceived({
  has_learn_red_packet: learning,
  has_review_red_packet: review,
}: DataFrom<"GET /qz_pay/v1/study_plan_red_packet">) {
  if (learning == null || review == null) return undefined;
  return { learning: learning !== 1, review: review !== 1 };
}

/** What earns scholarship. */
export class BalanceScholarshipWidget extends SafeState {
  private isLoading = true;
  /** Which of today's packets the learner has. */
  private received = { learning: false, review: false };

  /**
   * A login change or a return to the app can alter the packets, so both ask the service again.
   * The other two notifications concern state that the task getters read afresh, and just redraw.
   */
  protected override initState(): void {
    super.initState();
    const center = NotificationCenter.instance;
    const loadAgain = () => void this.loadRedPacketData();
    this.observeLoginStatusChange(loadAgain);
    center.addObserverWithName(this, "appReturned", loadAgain);
    center.addObserverWithName(this, "heroEventsFetched", this.updateUI);
    center.addObserverWithName(this, "chatPlanChanged", this.updateUI);
    void this.load();
    void this.findQuiz();
  }

  /** The service may have failed when the app started. */
  private async findQuiz(): Promise<void> {
    const manager = WordHeroManager.instance;
    // Before this settles, hasEvents may be false merely because the first fetch is still under
    // way.
    await manager.eventsReadyCompleter.promise;
    if (!manager.hasEvents) void manager.refreshSchedule();
  }

  /**
   * Waits for the packets' first try, the quiz events and the shortest time together, but no
   * longer than the longest. Answers after 100 show the cards at 300, answers after 1200 at 1200,
   * and with none they come at 3000.
   */
  private async load(): Promise<void> {
    const known = Promise.all([
      this.loadRedPacketData(),
      WordHeroManager.instance.eventsReadyCompleter.promise,
      wait(shortestProgress),
    ]);
    await Promise.race([known, wait(longestProgress)]);
    this.setState(() => (this.isLoading = false));
  }

  private async loadRedPacketData(): Promise<void> {
    // Remembers who is logged in now, so that an answer arriving after a change of learner is
    // dropped and does not mark the new one's packets.
    const isHere = watchLearner();
    // Tells whether the answer was taken over. The first run passes no mayGoOn; the second passes
    // one that ends the asking when the widget is gone or the learner has changed. A failure
    // leaves the former state on the cards.
    const ask = async (mayGoOn?: () => boolean) => {
      const path = "/qz_pay/v1/study_plan_red_packet";
      const received = await askFor(get, path, readReceived, {}, { mayGoOn });
      if (typeof received === "string" || !isHere()) return false;
      this.setState(() => (this.received = received));
      return true;
    };
    // Nobody waits for more than the first try.
    if (!(await ask())) void ask(() => this.mounted && isHere());
  }

  /**
   * Built anew at each call, so the labels follow the managers' present state. The quiz comes
   * last, and only while there are events.
   */
  private get tasks(): Task[] {
    const tasks = [this.chat, this.words, this.review, challenge];
    return WordHeroManager.instance.hasEvents ? [...tasks, this.quiz] : tasks;
  }

  /**
   * A received packet goes before a missing plan: the card then shows no button, whatever
   * lacksPlan says. Otherwise the same lacksPlan chooses both the label and what a tap opens, so
   * the two cannot disagree.
   */
  private get chat(): Task {
    const { lacksPlan, hasAcquiredRedPacket } = ChatPlanManager.instance;
    return {
      icon: "images/learning_value/ic_video_chat_scholarship.png",
      title: "练口语红包",
      subtitle: "完成今日练口语学习计划",
      action: hasAcquiredRedPacket ? undefined : todoOf(lacksPlan),
      open: () => {
        if (lacksPlan) void showPlanDialog();
        else void openVideoChatPage({ autoMatch: true, enterFrom });
      },
    };
  }

  private get words(): Task {
    // Without a current word tab nothing is known of a plan, so the card says "去完成" and a tap
    // leads to the tab.
    const lacksPlan = wordTab.current?.lacksPlan ?? false;
    return {
      icon: "images/word_feed/ic_learning_scholarship.png",
      title: "背单词红包",
      subtitle: "完成今日学习计划",
      action: this.received.learning ? undefined : todoOf(lacksPlan),
      open: () => {
        // No notification observed here tells of a changed word plan, so the redraw follows once
        // openPage settles.
        if (lacksPlan) void openPage(pages.PlanModifyPage({ enterFrom })).then(this.updateUI);
        else gotoWordTab(enterFrom, wordTab.current?.recentUnfinishedTag);
      },
    };
  }

  private get review(): Task {
    return {
      icon: "images/word_feed/ic_review_scholarship.png",
      title: "复习红包",
      subtitle: "完成今日复习",
      action: this.received.review ? undefined : "去复习",
      open: () => void this.openReview(),
    };
  }

  /**
   * Null means that the tag could not be fetched, and any other empty value that there is nothing
   * to review. Null has to be tested first, since the second test would catch it too and report a
   * failed request as no words.
   */
  private async openReview(): Promise<void> {
    const tag = await wordTab.current?.getRecentToReviewTag();
    // The learner may have gone elsewhere.
    if (!this.context.route?.isCurrent) return;
    if (tag === null) return QZToast.showNetworkErrorToast();
    if (!tag) return QZToast.showToast("还没有待复习单词");
    await openPage(pages.WordReviewPage({ tag, enterFrom }));
    // The review may have earned the packet, so the card's state is asked for again.
    void this.loadRedPacketData();
  }

  /**
   * A field rather than a constant like challenge, because closing the page needs the widget's
   * context. Its action is fixed, so this card never shows as received.
   */
  private readonly quiz: Task = {
    icon: "images/word_hero/ic_word_hero_logo.png",
    title: "vuva闯关红包",
    subtitle: "vuva闯关成功瓜分奖金",
    action: "去参加",
    open: () => {
      // Who came from the quiz goes back to it, also if a notification has led her here.
      if (isWordHeroPageOpen()) this.context.route?.close();
      else openWordHeroPage({ enterFrom: "mine" });
    },
  };

  protected build(): ReactNode {
    // Concerns the first load alone, as isLoading is never set again. Later requests leave the
    // cards in place.
    if (this.isLoading) return <CentredProgress color={0xffd1d1d1} />;
    return (
      <ScrollView height="100%">
        <Box padding={{ horizontal: 15, vertical: 28 }}>
          <Text size={15} weight={600} color={dark}>
            奖学金如何获得？
          </Text>
          <Column cross="stretch" gap={12} padding={{ top: 12 }}>
            {this.tasks.map((task) => (
              <TaskCard key={task.title} {...task} />
            ))}
          </Column>
        </Box>
      </ScrollView>
    );
  }
}

/**
 * Needs nothing of the widget. It may stand below the class, since the tasks getter reads it when
 * called and not while the module loads.
 */
const challenge: Task = {
  icon: "images/word_feed/ic_challenge_scholarship.png",
  title: "对话挑战红包",
  subtitle: "完成AI互动课英文对话挑战",
  action: "去挑战",
  open: () => void goLatestChallengePage({ enterFrom }),
};

async function showPlanDialog(): Promise<void> {
  // Imported on demand, so the dialog's code is not loaded along with this widget by this import.
  const { showSetPlanDialog } = await import("@/chat/component/plan/plan_dialog");
  await showSetPlanDialog(enterFrom);
}

/**
 * The parent uses the title as the key, so no two tasks may share one.
 */
function TaskCard({ icon, title, subtitle, action, open }: Task) {
  return (
    <Row
      radius={16}
      color={0xffffffff}
      padding={{ left: 15, top: 18, right: 20, bottom: 18 }}
      gap={12}
    >
      <Image name={icon} width={46} height={46} />
      <Column flex={1} cross="start" gap={4}>
        <Text size={16} weight={500} color={dark}>
          {title}
        </Text>
        <Text size={12} color={grey}>
          {subtitle}
        </Text>
      </Column>
      {action === undefined ? (
        <Box width={82} height={32} align="center">
          <Text size={14} color={dark}>
            今日已领取
          </Text>
        </Box>
      ) : (
        <CustomizedButton.mainYellowStyle
          width={74}
          height={32}
          title={action}
          titleStyle={{ size: 14 }}
          onTap={open}
        />
      )}
    </Row>
  );
}
