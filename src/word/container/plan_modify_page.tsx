/*
 * Lets a learner change the daily word count, the reminder or the book of her plan. The wheels
 * call loadOffers, which needs the learning record first and fetches it if the page has none yet;
 * what is chosen on them comes back as the offer. Count and reminder time are not stored as such
 * but worked out from the learner's own choice, the offer and the record, in an order that the
 * getters set. Saving hands both to the plan of the word tab's current book and closes the page
 * when that succeeds.
 */
import type { ReactNode } from "react";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { CustomizedButton } from "@/common/component/customized_button";
import { askReminder, RemindTime } from "@/common/component/reminder";
import { SafeState } from "@/common/component/safe_state";
import { dark, white } from "@/common/constant/colors";
import { openPage } from "@/common/util/push_page_route";
import { pages } from "@/pages";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { finishDay, PlanWheels } from "@/word/component/plan_form";
import { WordBookCard } from "@/word/component/word_book_card";
import type { WordListManager } from "@/word/manager/word_list_manager";
import { wordTab } from "@/word/manager/word_tab";
import type { WordLearningRecord } from "@/word/model/word_learning_record";
import {
  getLearningWordCountPlan,
  type PlanOffer,
  type PlanOffers,
  usualTime,
} from "@/word/util/word_plan_http_utils";
import { getLearningRecord, LearningRecordType } from "@/word/util/word_record_http_utils";

/** The plan for the book that was studied last. */
export class PlanModifyPage extends SafeState<{ enterFrom: string }> {
  private record: WordLearningRecord | undefined;
  /** What the wheels say, once they are there. */
  private offer: PlanOffer | undefined;
  /** Kept while the reminder is off. */
  private chosenTime: string | undefined;
  private isReminderOff = false;
  private isSaving = false;
  private modifyPlan = false;
  private savedPlan = false;

  /**
   * Looked up at each use, because the word tab moves to another book while this page stays open.
   * Without a tab it is undefined: the loads then ask for book 0, and a save counts as not done.
   */
  private get feed(): WordListManager | undefined {
    return wordTab.current?.currentWordManager;
  }

  protected override initState(): void {
    super.initState();
    const { enterFrom } = this.props;
    this.feed?.plan.reportShow({ enterFrom });
    // Settled once on opening and kept for the report on leaving, so a plan saved here for the
    // first time still counts as newly made. A daily count of 0, or none at all, means that there
    // was no plan to modify.
    this.modifyPlan = (this.feed?.learningRecord.dailyCount ?? 0) > 0;
  }

  protected override dispose(): void {
    const { modifyPlan, savedPlan } = this;
    const { enterFrom } = this.props;
    this.feed?.plan.reportLeave({ enterFrom, modifyPlan, savedPlan });
    super.dispose();
  }

  /** What there is to choose from depends on the plan that the learner has. */
  private async loadOffers(): Promise<PlanOffers> {
    const bookId = this.feed?.bookId ?? 0;
    // A record that is already here, from an earlier load or from the chosen book, spares the
    // request.
    const record = this.record ?? (await this.loadRecord(bookId));
    return getLearningWordCountPlan(bookId, record.dailyCount);
  }

  private async loadRecord(bookId: number): Promise<WordLearningRecord> {
    const reply = await getLearningRecord(LearningRecordType.wordBook, { bookId, needPlan: true });
    // A string in place of a reply and a reply without records both leave `record` undefined, and
    // so both end in the error below.
    const [record] = typeof reply === "string" ? [] : reply.records;
    if (!record) throw new Error("The plan of now is not known");
    // Another book may have been chosen meanwhile.
    this.setState(() => (this.record ??= record));
    // The fetched record is returned even if the page holds another by now, so that the count sent
    // for the offers belongs to the `bookId` they are asked for.
    return record;
  }

  private async changeBook(): Promise<void> {
    const page = pages.WordBookPage({ enterFrom: "modify_learning_plan" });
    const book = await openPage<WordLearningRecord>(page);
    // Going back without a choice gives undefined. That and the same book again leave the wheels
    // and the chosen time as they are.
    if (!book || book.id === this.record?.id) return;
    // The plan is saved for the book of the word tab, which may not have the chosen one.
    if (book.pkgTitle !== wordTab.current?.currentTag) return;
    // The offer and the time belonged to the former book. Once they are cleared, count and time
    // fall back on the new record until the wheels report a choice. Whether the reminder is off is
    // kept.
    this.setState(() => {
      this.record = book;
      this.offer = undefined;
      this.chosenTime = undefined;
    });
  }

  private get time(): string {
    // The learner's own choice wins. After it `||` is used, so that an empty `pushTime` is passed
    // over like an undefined one and the next source gets its turn.
    return this.chosenTime ?? (this.record?.pushTime || this.offer?.pushTime || usualTime);
  }

  /** New words a day. A plan can keep its count where there is nothing to choose from. */
  private get count(): number {
    // With 20 on the wheels and 10 in the record this is 20; before the wheels have reported it is
    // 10. With neither it is 0, which disables the save button.
    return this.offer?.count ?? this.record?.dailyCount ?? 0;
  }

  private async changeReminder(): Promise<void> {
    const reminder = await askReminder(this.context, this.time);
    if (!reminder) return;
    this.setState(() => {
      // An answer without a time switches the reminder off, while a dismissed question has already
      // returned above. The last chosen time stays, so the next question starts from it again.
      this.isReminderOff = reminder.time === undefined;
      this.chosenTime = reminder.time ?? this.chosenTime;
    });
  }

  private async save(): Promise<void> {
    if (this.isSaving) return;
    // Set before the first wait, so a second tap during the request sends nothing.
    this.isSaving = true;
    const time = this.isReminderOff ? undefined : this.time;
    this.savedPlan = (await this.feed?.plan.change(this.count, time)) ?? false;
    this.isSaving = false;
    // `savedPlan` has to be set before the route closes, since dispose reports it. If the save is
    // refused the page stays open for another try.
    if (this.savedPlan && this.mounted) this.context.route?.close();
  }

  protected build(): ReactNode {
    const { offer } = this;
    return (
      <Column height="100%" cross="stretch" color={white}>
        <CustomizedAppBar context={this.context} title="学习计划" />
        <ScrollView flex={1}>
          {this.buildBook()}
          <Box height={8} color={0xfff6f6f6} />
          <Box height={203} margin={{ vertical: 20 }}>
            <PlanWheels
              // Another book's wheels begin at its own proposal.
              key={this.feed?.bookId}
              load={() => this.loadOffers()}
              countTitle="每日单词"
              columnWidth={80}
              onChosen={(chosen) => this.setState(() => (this.offer = chosen))}
            />
          </Box>
          <Tap height={48} padding={{ horizontal: 20 }} onTap={() => void this.changeReminder()}>
            <Row height="100%" main="between">
              <Text size={16} color={dark}>
                每日提醒
              </Text>
              <RemindTime time={this.isReminderOff ? undefined : this.time} />
            </Row>
          </Tap>
        </ScrollView>
        <Column padding={{ top: 8, bottom: 36 }} gap={12}>
          <Text size={12} color={0x99000000}>
            {offer && `${finishDay(offer.days)}完成`}
          </Text>
          <CustomizedButton.mainYellowStyle
            width={222}
            height={42}
            title="好的，保存计划"
            enabled={this.count > 0}
            onTap={() => void this.save()}
          />
        </Column>
      </Column>
    );
  }

  /**
   * The box has its size before the record is there, so the button beside it does not move when
   * the card appears.
   */
  private buildBook(): ReactNode {
    return (
      <Row cross="start" padding={{ horizontal: 20, top: 16, bottom: 12 }} gap={20}>
        <Box width={92} height={168}>
          {this.record && <WordBookCard wordBook={this.record} />}
        </Box>
        <Tap
          width={92}
          height={124}
          radius={4}
          color={0xfff6f6f6}
          onTap={() => void this.changeBook()}
        >
          <Column height="100%" main="center" gap={8}>
            <Image name="images/word_feed/ic_change.png" width={24} height={24} />
            <Text size={12} color={dark}>
              更换词书
            </Text>
          </Column>
        </Tap>
      </Row>
    );
  }
}
