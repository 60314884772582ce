/*
 * Plays the closing sequence of a learning plan or a review round. When the page first reaches the
 * front, `begin` sends the reports and either leaves the stage to the red packets or starts the
 * day counter after half a second. With packets on show, the counter starts when the bonus has
 * ended. The filled counter then sets off sound and flowers. Texts, figures and button rules come
 * from `PlanFinishData`, which the page also writes to: opened packets are counted there, so the
 * count outlives the page.
 */
import type { ReactNode } from "react";
import { BonusWidget } from "@/common/component/bonus_widget";
import { SafeState } from "@/common/component/safe_state";
import { ShareButtons } from "@/common/component/share_buttons";
import { SlideText } from "@/common/component/slide_text";
import { SprinkleFlowerLottie } from "@/common/component/sprinkle_flower_lottie";
import { white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { SettingManager } from "@/common/manager/setting_manager";
import { ShareContentType } from "@/common/manager/share_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { onQZEvent } from "@/common/util/applog";
import { playSpecificSoundEffect } from "@/common/util/audio_player";
import { openPage } from "@/common/util/push_page_route";
import { formatPushTime } from "@/common/util/tools";
import { fixOffsetIfNeeded } from "@/common/util/ui_utils";
import { Alog } from "@/packages/zr_alog/alog";
import { pages } from "@/pages";
import { Animated } from "@/toolkit/animated";
import { AnimationController } from "@/toolkit/animation";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { ViewKey } from "@/toolkit/state";
import { Span, Text, type TextStyle } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";
import { Counter, Divider, EndButton, shareImages } from "@/word/component/finish_parts";
import { PlanFinishDays, sizeFor } from "@/word/component/plan_finish_days";
import { ScholarshipCounter } from "@/word/component/scholarship_counter";
import { WordBackground } from "@/word/component/word_background";
import type { WordListManager } from "@/word/manager/word_list_manager";
import { wordTab } from "@/word/manager/word_tab";
import type { PlanFinishData } from "@/word/model/plan_finish_data";
import type { PlanRedPacket } from "@/word/model/plan_red_packet";
import { LearnType } from "@/word/util/word_answer_types";
import { tagToEnglishMap } from "@/word/util/word_books";

const enterFrom = "finish_learning_plan";
const extraEvery = 5;
const line: TextStyle = { size: 17, letterSpacing: 1, color: 0xccffffff };

const info = (text: string) => void Alog.info("plan finish page", text);

interface PlanFinishPageProps {
  planFinishData: PlanFinishData;
  wordListManager: WordListManager;
}

/** Congratulates on a day's plan or a round of review, as a page of the book's feed. */
export class PlanFinishPage extends SafeState<PlanFinishPageProps> {
  /**
   * Gives the page a handle on the counter's state, since the counter is started from outside by
   * `begin` or by the end of the bonus.
   */
  private readonly days = new ViewKey<PlanFinishDays>();
  private fade!: AnimationController;
  /**
   * Tells the first arrival from later returns, so that the reports and the counter are set off
   * once per page.
   */
  private hasBegun = false;
  /** Those left to open when the page was built. */
  private readonly packets = this.data.redPackets?.slice(this.data.openedPackets) ?? [];
  /**
   * Must stay below `packets`, because field initializers run in the order they are written. In
   * review mode the bonus stays hidden even if packets are left, and `begin` then starts the
   * counter itself.
   */
  private showBonus = this.packets.length > 0 && !SettingManager.instance.reviewModeEnabled;
  private isCelebrating = false;
  /** Nobody looks at the flowers while another page lies over them. */
  private isCovered = false;

  private get data(): PlanFinishData {
    return this.props.planFinishData;
  }

  private get isReview(): boolean {
    return this.data.learnType === LearnType.review;
  }

  private get type(): string {
    return this.isReview ? "finish_word_review" : enterFrom;
  }

  /**
   * Fills the ring: reviewed words after a review, learnt words otherwise, each over the size of
   * the book. 6 of 60 gives 0.1. A missing or zero book size gives 0 instead of a division by
   * zero.
   */
  private get share(): number {
    const { bookWordCount, totalReviewCount = 0, totalLearntCount = 0 } = this.data;
    return bookWordCount
      ? (this.isReview ? totalReviewCount : totalLearntCount) / bookWordCount
      : 0;
  }

  /** The share of the book that is learnt, as analytics know it. */
  private get learnProgress(): string {
    // Counts learnt words even after a review, unlike `share`. 6 of 60 is sent as the text
    // "0.1000".
    const { bookWordCount, totalLearntCount = 0 } = this.data;
    return bookWordCount ? (totalLearntCount / bookWordCount).toFixed(4) : "0";
  }

  private get planParams() {
    const { pushTime, days } = this.data;
    return { remind_time: formatPushTime(pushTime), learning_time: days };
  }

  /**
   * A tag that is missing or not in the map is sent as an empty book name, so the event still goes
   * out.
   */
  private get bookParams() {
    return {
      book: tagToEnglishMap.get(this.data.bookTag ?? "") ?? "",
      word_quantity_per_day: this.data.dailyCount,
      learning_progress: this.learnProgress,
    };
  }

  protected override initState(): void {
    super.initState();
    this.fade = this.own(new AnimationController({ duration: 1000 }));
    // A page may be built behind another one. Then nothing is reported or started yet, and
    // `frontChanged` calls `begin` on the first arrival.
    if (this.isFront) this.begin();
  }

  /**
   * Three cases: the first arrival begins the sequence, a later return brings the flowers back
   * after 300 ms, and leaving hides them. Hiding doesn't stop the celebration's timers, so its
   * time runs on under the other page.
   */
  protected override frontChanged(isFront: boolean): void {
    if (isFront && !this.hasBegun) {
      this.begin();
    } else if (isFront) {
      info("pop next");
      this.own(Timer.once(300, () => this.setState(() => (this.isCovered = false))));
    } else {
      this.setState(() => (this.isCovered = true));
    }
  }

  /** The learner has come to the page, which was built before. */
  private begin(): void {
    this.hasBegun = true;
    // May have been set by `frontChanged` before the page was first seen. No `setState` is needed,
    // as the flag matters only while `isCelebrating` is true, and turning that on rebuilds the
    // page.
    this.isCovered = false;
    if (!this.isReview) {
      onQZEvent("finish_learning_plan", { extMap: { ...this.bookParams, ...this.planParams } });
    }
    const [first] = this.packets;
    // Depends on a packet being left, not on the bonus being visible, so the balance is also asked
    // for in review mode.
    if (first) UserAccountManager.instance.updateUserBalance();
    // Reports the first packet alone; the second has its turn in `onPacketTap`. The counter isn't
    // started on this branch, because the bonus would lie over it.
    if (first && this.showBonus) this.reportPacket("red_packet_show", first);
    else this.own(Timer.once(500, () => void this.days.state?.start()));
  }

  /**
   * `number` is the review count after a review and the daily count after learning, with 0 for a
   * missing one.
   */
  private reportPacket(event: string, packet: PlanRedPacket): void {
    const { dailyCount, reviewCnt } = this.data;
    const extMap = {
      type: this.type,
      red_packet_amount: packet.amount ?? 0,
      book: this.bookParams.book,
      number: (this.isReview ? reviewCnt : dailyCount) ?? 0,
      packet_type: packet.isExtra ? "extra" : "finish",
    };
    onQZEvent(event, { extMap });
  }

  private onPacketTap(index: number): void {
    // Kept in the data and not in the state, so that a page built later from the same data starts
    // behind the opened packets. `packets` is left as it is, which keeps the widget's indexes
    // valid while the bonus is open.
    this.data.openedPackets++;
    const [first, second] = this.packets;
    const packet = this.packets[index];
    if (packet) this.reportPacket("click_red_packet", packet);
    // Compares the objects themselves. Only a tap on the first of two packets goes further, and
    // the second is reported as shown 3 seconds later.
    if (packet !== first || !second) return;
    this.own(Timer.once(3000, () => this.reportPacket("red_packet_show", second)));
  }

  /**
   * The three timers start together: sound at 150 ms, flowers at 250 ms, the end at 6150 ms. The
   * flowers thus have 5.9 seconds at full strength before they fade for another second.
   */
  private celebrate(): void {
    this.own(Timer.once(150, () => playSpecificSoundEffect("plan_complete.mp3")));
    this.own(
      Timer.once(250, () => {
        info("play lottie");
        this.setState(() => (this.isCelebrating = true));
      }),
    );
    this.own(Timer.once(6150, () => void this.endCelebration()));
  }

  private async endCelebration(): Promise<void> {
    // The layer's opacity is 1 minus this value, so running forward fades it out. The flowers may
    // be switched off only afterwards, or they would vanish at once. The controller stays at its
    // end, which leaves the layer transparent.
    await this.fade.forward();
    this.setState(() => (this.isCelebrating = false));
  }

  /** A page that was stored has lost what its buttons did. */
  private onButtonTap(index: number): void {
    const { onButtonClick, buttonText = [] } = this.data;
    const isLast = index === buttonText.length - 1;
    // With two buttons, index 0 goes on and index 1 is the last, which leads to the review after
    // learning or to the word books after a review. With one button, index 0 is the last as well,
    // so the kind of page decides: go on after a review, open the review after learning.
    const goesOn = buttonText.length === 2 ? !isLast : this.isReview;
    // A callback that is still there takes over completely; the rules above serve data without
    // one.
    if (onButtonClick) onButtonClick(index);
    else if (goesOn) this.props.wordListManager.plan.removeFinishPage();
    else if (this.isReview) void openPage(pages.WordBookPage({ enterFrom }));
    else wordTab.current?.gotoReviewPage({ enterFrom });
  }

  private reportShare(platform: string): void {
    // After a review the last spread gets `false`, which adds no keys, so remind time and days are
    // sent for a learning plan alone.
    const extMap = {
      platform,
      enter_from: enterFrom,
      ...this.bookParams,
      type: this.type,
      ...(!this.isReview && this.planParams),
    };
    onQZEvent("share_vocabulary", { extMap });
  }

  private get isLow(): boolean {
    return sizeFor(this.context.screen) === "low";
  }

  /**
   * Low screens move everything 14 down. A review adds the bottom padding itself, while a learning
   * page leaves that to `fixOffsetIfNeeded`. For a review on a low screen with a padding of 20, an
   * offset of 31 becomes 31 - 14 + 20 = 37.
   */
  private fromBottom(offset: number): number {
    const room = offset - (this.isLow ? 14 : 0);
    return this.isReview ? room + this.padding.bottom : fixOffsetIfNeeded(room);
  }

  /**
   * Later children lie over earlier ones, so the bonus has to stay last to cover the buttons. The
   * top space grows with the screen, 88 at a height of 667 and about 107 at 812, except on low
   * screens, where it is a fixed 50 below the padding.
   */
  protected build(): ReactNode {
    const { bookId, hasFinishAll = false } = this.data;
    const { screen } = this.context;
    return (
      <Stack height="100%">
        <WordBackground />
        <Animated by={this.fade} className="fill" style={(value) => ({ opacity: 1 - value })}>
          <SprinkleFlowerLottie visible={this.isCelebrating && !this.isCovered} />
        </Animated>
        <Column
          height="100%"
          padding={{ top: this.isLow ? screen.padding.top + 50 : (88 * screen.height) / 667 }}
        >
          {this.buildCongratulation()}
          <Column
            flex={1}
            width="100%"
            main="center"
            gap={sizeFor(screen) === "normal" ? 19 : 0}
            padding={{ horizontal: 15, bottom: this.fromBottom(166) }}
          >
            {this.buildDays()}
            {this.buildFigures()}
          </Column>
        </Column>
        <Box left={50} right={50} bottom={this.fromBottom(31)}>
          <ShareButtons
            shareImages={shareImages}
            bookId={String(bookId)}
            complete={hasFinishAll}
            type={
              this.isReview ? ShareContentType.reviewFinish : ShareContentType.learningPlanFinish
            }
            enterFrom={this.type}
            textColor={white}
            opacity={0.6}
            onSelect={(platform) => this.reportShare(platform)}
          />
        </Box>
        {this.buildButtons()}
        {this.showBonus && (
          <BonusWidget
            redPackets={this.packets}
            onClickRedPacket={(index) => this.onPacketTap(index)}
            onAnimationCompleted={() => {
              // Takes the bonus away and starts the counter that `begin` held back. Without this
              // call the days would stand still and no flowers would follow.
              this.setState(() => (this.showBonus = false));
              void this.days.state?.start();
            }}
          />
        )}
      </Stack>
    );
  }

  private buildCongratulation(): ReactNode {
    // The second slide counts to the next multiple of `extraEvery`: 12 days leave 3, and 10 days
    // leave 5, not 0. Missing days count as 0. Both slides are left out when neither `times` nor a
    // finished book is known.
    const { times, hasFinishAll, days = 0 } = this.data;
    return (
      <>
        <Text size={this.isLow ? 34 : 40} color={white} family={QZFonts.Avenir_Heavy}>
          Great!
        </Text>
        {(times !== undefined || hasFinishAll) && (
          <SlideText
            data={[
              this.buildFinishText(),
              <Text key="bonus" {...line} align="center">
                再坚持{extraEvery - (days % extraEvery)}天会有额外红包
              </Text>,
            ]}
          />
        )}
      </>
    );
  }

  private buildFinishText(): ReactNode {
    // The conditions below exclude one another, so exactly one sentence appears. A finished book
    // comes before the number of rounds, and a plan done once, or with `times` missing, gets the
    // plain sentence without a number.
    const { times = 0, hasFinishAll, bookTag } = this.data;
    const number = (
      <Span size={22} family="DINCondensed">
        {` ${times} `}
      </Span>
    );
    return (
      <Text {...line} align="center">
        {hasFinishAll && this.isReview && `恭喜整本「${bookTag}」词书复习完毕`}
        {hasFinishAll && !this.isReview && `恭喜背完了整本「${bookTag}」词书`}
        {!hasFinishAll && this.isReview && <>恭喜完成第{number}轮复习</>}
        {!hasFinishAll && !this.isReview && times > 1 && <>恭喜完成{number}倍学习计划</>}
        {!hasFinishAll && !this.isReview && times <= 1 && "恭喜完成今日学习计划"}
      </Text>
    );
  }

  /**
   * Data from the cache is passed as not new, so its days stand as they are instead of being
   * counted up. After a review the pill names the book and takes no tap; otherwise it opens the
   * plan.
   */
  private buildDays(): ReactNode {
    const { days = 0, bookTag, fromCache } = this.data;
    const changePlan = () => void openPage(pages.PlanModifyPage({ enterFrom }));
    return (
      <PlanFinishDays
        viewKey={this.days}
        share={this.share}
        days={days}
        isNew={!fromCache}
        pillText={this.isReview ? bookTag : "修改计划"}
        onPillTap={this.isReview ? undefined : changePlan}
        onFilled={() => this.celebrate()}
      />
    );
  }

  private buildFigures(): ReactNode {
    const { totalLearntCount = 0, totalReviewCount = 0, bookWordCount = 0 } = this.data;
    const { totalScholarship, fromCache } = this.data;
    // Learning measures learnt words against the book, 6/60 for instance. A review measures
    // reviewed words against the learnt ones, since there is nothing else to review.
    const [done, all] = this.isReview
      ? [totalReviewCount, totalLearntCount]
      : [totalLearntCount, bookWordCount];
    // The scholarship of a cached page is withheld from the counter, because the sum may have
    // changed since it was kept.
    return (
      <Row width="100%">
        {!SettingManager.instance.reviewModeEnabled && (
          <>
            <ScholarshipCounter
              known={fromCache ? undefined : totalScholarship}
              size={36}
              enterFrom={this.type}
            />
            <Divider />
          </>
        )}
        <Counter
          value={
            <>
              {done}
              <Span size={16} color={0x80ffffff}>
                /{all}
              </Span>
            </>
          }
          label={this.isReview ? "累计复习" : "累计学习"}
          size={36}
          onTap={() => void openPage(pages.WordRecordListPage({}))}
        />
      </Row>
    );
  }

  private buildButtons(): ReactNode {
    const { buttonText = [] } = this.data;
    // More than two labels show no buttons at all, which matches `onButtonTap`: its rules know one
    // button or two. The text serves as the key, so two labels must differ.
    if (buttonText.length > 2) return null;
    return (
      <Row left={32} right={32} bottom={this.fromBottom(116)} gap={22}>
        {buttonText.map((text, index) => (
          <EndButton
            key={text}
            text={text}
            isMain={index === buttonText.length - 1}
            onTap={() => this.onButtonTap(index)}
          />
        ))}
      </Row>
    );
  }
}
