/*
 * Shows how the plan for the current book stands and offers what fits: sharing once it is
 * finished, otherwise the figures and the buttons to study, review or make a plan. The record
 * lives outside the component in `lastRecord`, together with its day; `load` refreshes it, and the
 * build methods read it through `knownRecord`, which drops the figures of a past day. The ring has
 * a path of its own: `fillRing` copies the progress into the state when the board is in front and
 * then runs the animation that the bar handed over.
 */
import type { ReactNode } from "react";
import { CustomizedButton } from "@/common/component/customized_button";
import { CustomizedListTile } from "@/common/component/customized_list_tile";
import { PageRouteAware } from "@/common/component/route_aware";
import { SafeState } from "@/common/component/safe_state";
import { ShareButtons } from "@/common/component/share_buttons";
import { dark, grey, pale, yellow } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { onQZEvent } from "@/common/util/applog";
import { badData } from "@/common/util/http_util";
import { LastKnown } from "@/common/util/last_known";
import { NotificationCenter } from "@/common/util/notification_center";
import { openPage } from "@/common/util/push_page_route";
import { formatPushTime } from "@/common/util/tools";
import { pages } from "@/pages";
import type { AnimationController } from "@/toolkit/animation";
import { Image } from "@/toolkit/image";
import { asText, isMap } from "@/toolkit/json";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Span, Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";
import { LearningRecordPanel } from "@/word/component/learning_record_panel";
import { PlanProgressBar, ringShare } from "@/word/component/plan_progress_bar";
import { wordTab } from "@/word/manager/word_tab";
import { WordLearningRecord } from "@/word/model/word_learning_record";
import { gotoWordTab } from "@/word/util/goto_word_tab";
import { getTagId, tagToEnglishMap } from "@/word/util/word_books";
import { wordDay } from "@/word/util/word_cache";
import { getLearningRecord, LearningRecordType } from "@/word/util/word_record_http_utils";

const enterFrom = "mine";

const shareImages = ["wechat", "timeline", "qq", "qzone"].map(
  (target) => `images/ic_${target}_light.png`,
);

/**
 * Reads the tab at each call, so a request made after a change of book asks for the new book.
 */
const currentBook = () => getTagId(wordTab.current?.currentTag ?? "");

/**
 * The day goes with the record because some of its figures hold for that day alone.
 */
interface RecordOfDay {
  record: WordLearningRecord;
  day: string | undefined;
}

const lastRecord = new LastKnown<RecordOfDay>({
  key: "plan_board",
  // A text in place of a reply is passed on unchanged, and a reply without a record becomes
  // `badData`. The day is taken after the reply has come, not when the request left.
  ask: async (mayGoOn) => {
    const book = { bookId: currentBook(), needPlan: true };
    const reply = await getLearningRecord(LearningRecordType.wordBook, book, mayGoOn);
    if (typeof reply === "string") return reply;
    const [record] = reply.records;
    return record ? { record, day: wordDay() } : badData;
  },
  read: (json) =>
    isMap(json) ? { record: WordLearningRecord.fromJson(json), day: asText(json.day) } : undefined,
  // The day is stored among the record's own fields, so it would overwrite a field of the same
  // name. `read` has to look for it in the same place.
  write: ({ record, day }) => ({ ...record.toJson(), day }),
});

/**
 * Stands in while nothing is known, so the build methods needn't check for a missing record. It is
 * shared and must not be changed. Where unknown has to look different from zero, they ask
 * `knownRecord()` instead.
 */
const unknown = new WordLearningRecord();
/**
 * What a new day takes back. Totals, days and a finished book are left out on purpose, since they
 * outlast the day.
 */
const nothingDone = { todayLearntCnt: 0, hasFinishPlan: false, finishRounds: 0 };

/**
 * Decides at each call whether the record is still of today. With 5 words today and 9 of 60 in
 * all, the next day gives 0 and still 9 of 60, even without a network.
 */
function knownRecord(): WordLearningRecord | undefined {
  const { record, day } = lastRecord.value ?? {};
  if (!record || day === wordDay()) return record;
  // Fills a new object, because changing the stored one would lose its figures. `nothingDone` has
  // to come last to win over the record's own values.
  return Object.assign(new WordLearningRecord(), record, nothingDone);
}

/** The learner's plan for the book that she studied last. */
export class PlanProgressBoard extends PageRouteAware(SafeState<{ onTap: () => void }>) {
  private progress = 0;
  /**
   * Stays undefined until the bar has something to fill, so each use has to allow for that.
   */
  private ring: AnimationController | undefined;

  private get record(): WordLearningRecord {
    return knownRecord() ?? unknown;
  }

  /**
   * A finished plan counts for its own day, as `nothingDone` clears it on the next one, while a
   * finished book stays finished.
   */
  private get isFinished(): boolean {
    return this.record.hasFinishPlan || this.record.hasFinishAll;
  }

  protected override initState(): void {
    super.initState();
    void this.load();
    const center = NotificationCenter.instance;
    for (const event of ["updateLearningRecord", "appReturned"] as const) {
      center.addObserverWithName(this, event, () => void this.load());
    }
    // Makes up for a load that found no network.
    this.whenNetworkConnected(() => void this.load());
  }

  protected override didChangeDependencies(): void {
    super.didChangeDependencies();
    // Together with `frontChanged` this covers both orders: a change while the board is in front
    // fills the ring at once, and one behind another page waits until the board is seen.
    if (this.isFront) this.fillRing();
  }

  /**
   * The page that lay on top may have changed the plan or the words learnt, so the record is asked
   * for again.
   */
  override didPopNext(): void {
    void this.load();
  }

  protected override frontChanged(isFront: boolean): void {
    if (isFront) this.fillRing();
  }

  private async load(): Promise<void> {
    // The word tab tells when it has its books.
    if (!wordTab.current?.currentTag) return;
    await lastRecord.refresh();
    // Judged after the refresh, so that the notice follows the newest record at hand. It is sent
    // after each load that ends with a finished plan or book, not just the first.
    if (this.isFinished) {
      NotificationCenter.instance.postNotificationWithName("updatePlanShareContent");
    }
  }

  /** The ring fills before the learner's eyes. */
  private fillRing(): void {
    // The bar gets its progress from this copy and not from the record, which is why a record that
    // arrives out of sight doesn't move the ring early.
    this.setState(() => (this.progress = Number(this.record.learnProgress)));
    // The short wait lets the rebuilt bar take the new progress first, and with it create or
    // rewind its animation. Run earlier, the old animation would be started, or none.
    this.own(
      Timer.once(50, () => {
        // An animation that is still completed after the wait was not rewound, so the share is the
        // same and the ring stays as it is.
        if (this.ring?.status !== "completed") void this.ring?.forward();
      }),
    );
  }

  private reportShare(platform: string): void {
    const { pkgTitle = "", dailyCount, pushTime, totalDays, learnProgress } = this.record;
    const extMap = {
      platform,
      enter_from: enterFrom,
      book: tagToEnglishMap.get(pkgTitle),
      word_quantity_per_day: dailyCount,
      remind_time: formatPushTime(pushTime),
      learning_time: totalDays,
      learning_progress: learnProgress,
    };
    onQZEvent("share_vocabulary", { extMap });
  }

  /**
   * The panel is given `knownRecord()` and not `record`, so it can tell a missing record from one
   * full of zeros.
   */
  protected build(): ReactNode {
    return (
      <Column cross="stretch">
        {this.buildTitle()}
        {this.isFinished && this.buildCongratulation()}
        <Row main="center">{this.buildProgress()}</Row>
        {this.isFinished ? (
          <Box padding={{ horizontal: 48, top: 14, bottom: 16 }}>
            <ShareButtons
              shareImages={shareImages}
              bookId={String(currentBook())}
              complete={this.record.hasFinishAll}
              enterFrom={enterFrom}
              onSelect={(platform) => this.reportShare(platform)}
            />
          </Box>
        ) : (
          <>
            <LearningRecordPanel record={knownRecord()} />
            {this.buildButtons()}
          </>
        )}
      </Column>
    );
  }

  private buildTitle(): ReactNode {
    const { pkgTitle, dailyCount } = this.record;
    const plan = dailyCount > 0 ? `每日计划背${dailyCount}个` : "还没定计划";
    // Without a book name the title stays empty; otherwise the line would begin with a bare colon.
    return (
      <CustomizedListTile
        height={50}
        title={pkgTitle && `${pkgTitle}：${plan}`}
        titleStyle={{ size: 16, weight: 600, color: dark }}
        imageView={<Image name="images/ic_mine_plan.png" width={20} height={20} />}
        accessoryView={
          <Text size={12} color={grey}>
            切换词书
          </Text>
        }
        accessoryViewPadding={6}
        showAccessoryArrow
        contentPadding={{ left: 14, right: 15 }}
        onTap={this.props.onTap}
      />
    );
  }

  private buildCongratulation(): ReactNode {
    // A finished book takes precedence over rounds. With 0 or 1 rounds the plain sentence appears,
    // and from 2 on the number is named.
    const { hasFinishAll, pkgTitle, finishRounds } = this.record;
    return (
      <Column gap={2} padding={{ bottom: 6 }}>
        <Text size={24} color={dark} family={QZFonts.Avenir_Heavy}>
          Great!
        </Text>
        <Text size={14} color={dark}>
          {hasFinishAll && `恭喜背完【${pkgTitle}】`}
          {!hasFinishAll && finishRounds <= 1 && "恭喜完成今日学习计划"}
          {!hasFinishAll && finishRounds > 1 && (
            <>
              恭喜完成
              <Span size={18} family="DINCondensed">
                {` ${finishRounds} `}
              </Span>
              倍学习计划
            </>
          )}
        </Text>
      </Column>
    );
  }

  private buildProgress(): ReactNode {
    // With no day yet the ring stays empty, whatever has been learnt. Otherwise `ringShare` lifts
    // a small part, so 1 word of 60 shows as 0.08. The pill to change the plan needs a plan and an
    // unfinished book. The stack is higher than the bar to leave room for it at the foot.
    const { totalDays, hasFinishAll, dailyCount } = this.record;
    return (
      <Stack width={140} height={151}>
        <Box left={0} top={10}>
          <PlanProgressBar
            width={140}
            height={121}
            lineColor={pale}
            progressColor={yellow}
            shadowColor={0x33fde234}
            progress={totalDays === 0 ? 0 : ringShare(this.progress)}
            onAnimationReady={(ring) => (this.ring = ring)}
          />
        </Box>
        <Row left={0} right={0} top={35.7} main="center">
          <Text size={11} weight={QZFonts.medium} color={0x99000000}>
            坚持天数
          </Text>
        </Row>
        <Row left={0} right={0} top={58} main="center">
          <Text size={48} color={dark} family="DINCondensed" lineHeight={1}>
            {knownRecord() ? totalDays : "-"}
          </Text>
        </Row>
        {!hasFinishAll && dailyCount !== 0 && (
          <Row left={0} right={0} bottom={0} main="center">
            <Tap
              width={55}
              height={17}
              radius={8.5}
              color={yellow}
              onTap={() => void openPage(pages.PlanModifyPage({ enterFrom }))}
            >
              <Box height="100%" align="center">
                <Text size={10} color={dark}>
                  修改计划
                </Text>
              </Box>
            </Tap>
          </Row>
        )}
      </Stack>
    );
  }

  private buildButtons(): ReactNode {
    const { dailyCount, totalCnt, hasLearntCnt, hasKnownCnt, pkgTitle = "" } = this.record;
    const hasBook = pkgTitle !== "";
    const hasPlan = dailyCount > 0;
    // The check for a book matters: with nothing loaded, two equal counts would pass for a book
    // that is fully known.
    const isKnown = hasBook && hasKnownCnt === totalCnt;
    // Two buttons appear with a plan if some learnt words are not yet known, such as 9 learnt and
    // 2 known, and without a plan as long as the book isn't fully known. Otherwise one button is
    // left, leading to other books when all is known and to study when not.
    const isChoice = hasBook && (hasPlan ? hasLearntCnt !== hasKnownCnt : !isKnown);
    const study = () => gotoWordTab(enterFrom);
    const review = () => void openPage(pages.WordReviewPage({ tag: pkgTitle, enterFrom }));
    const makePlan = () => void openPage(pages.PlanModifyPage({ enterFrom }));
    const scale = this.context.screen.width / 375;
    // Widths are meant for a screen of 375 and grow with it: on 390 the narrow button becomes 145
    // * 390 / 375, about 151. The height stays the same.
    const button = { height: 42, width: (isChoice ? 145 : 200) * scale };
    return (
      <Row main="evenly" padding={{ top: 20, bottom: 20 }}>
        {isChoice && (
          <>
            <CustomizedButton
              {...button}
              title="马上学习"
              titleStyle={{ size: 16, color: dark }}
              buttonColor={0xffffffff}
              borderWidth={0.5}
              borderColor={0x99000000}
              onTap={study}
            />
            <CustomizedButton.mainYellowStyle
              {...button}
              title={hasPlan ? "复习一下" : "制定学习计划"}
              onTap={hasPlan ? review : makePlan}
            />
          </>
        )}
        {!isChoice && (
          <CustomizedButton.mainYellowStyle
            {...button}
            title={isKnown ? "继续学习其他词书" : "马上学习"}
            onTap={isKnown ? () => void openPage(pages.WordBookPage({})) : study}
          />
        )}
      </Row>
    );
  }
}
