import type { ReactNode } from "react";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { CustomizedButton } from "@/common/component/customized_button";
import { SafeState } from "@/common/component/safe_state";
import { dark, white } from "@/common/constant/colors";
import { openPage } from "@/common/util/push_page_route";
import { pages } from "@/pages";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { askReminder, finishDay, PlanWheels, RemindTime } from "@/word/component/plan_form";
import { WordBookCard } from "@/word/component/word_book_card";
import type { WordListManager } from "@/word/manager/word_list_manager";
import { wordTab } from "@/word/manager/word_tab";
import type { WordLearningRecord } from "@/word/model/word_learning_record";
import { type DailyCounts, getLearningWordCountPlan } from "@/word/util/word_plan_http_utils";
import { getLearningRecord, LearningRecordType } from "@/word/util/word_record_http_utils";

const usualCount = 10;
const usualDays = 200;
const usualTime = "19:00";

/** The plan for the book that was studied last. */
export class PlanModifyPage extends SafeState<{ enterFrom: string }> {
  private record: WordLearningRecord | undefined;
  private choices: DailyCounts | null = null;
  /** Of the book and its choices; what was asked for another book comes too late. */
  private loads = 0;
  private count = 0;
  private days = usualDays;
  /** Kept while the reminder is off. */
  private chosenTime: string | undefined;
  private isReminderOff = false;
  private isSaving = false;
  private modifyPlan = false;
  private savedPlan = false;

  private get feed(): WordListManager | undefined {
    return wordTab.current?.currentWordManager;
  }

  protected override initState(): void {
    super.initState();
    const { enterFrom } = this.props;
    void this.loadChoices();
    void this.loadRecord();
    this.feed?.onStudyPlanShow({ enterFrom });
    this.modifyPlan = (this.feed?.learningRecord.dailyCount ?? 0) > 0;
  }

  protected override dispose(): void {
    const { modifyPlan, savedPlan } = this;
    const { enterFrom } = this.props;
    this.feed?.onStudyPlanLeave({ enterFrom, modifyPlan, savedPlan });
    super.dispose();
  }

  private async loadRecord(): Promise<void> {
    const { loads } = this;
    const bookId = this.feed?.tagId ?? 0;
    const reply = await getLearningRecord(LearningRecordType.wordBook, { bookId, needPlan: true });
    if (typeof reply === "string" || loads !== this.loads) return;
    this.setState(() => (this.record = reply.records[0]));
  }

  private async loadChoices(): Promise<void> {
    const load = ++this.loads;
    const choices = await getLearningWordCountPlan(this.feed?.tagId ?? 0);
    if (load === this.loads) this.setState(() => (this.choices = choices));
  }

  private async changeBook(): Promise<void> {
    const page = pages.WordBookPage({ enterFrom: "modify_learning_plan" });
    const book = await openPage<WordLearningRecord>(page);
    // The plan is saved for the book of the word tab, which may not have the chosen one.
    if (!book || book.pkgTitle !== wordTab.current?.currentTag) return;
    this.setState(() => {
      this.record = book;
      this.choices = null;
      this.count = 0;
      this.days = usualDays;
      this.chosenTime = undefined;
      this.isReminderOff = false;
    });
    void this.loadChoices();
  }

  /** "19:00" */
  private get time(): string {
    const proposed = this.record?.pushTime || this.choices?.pushTime || usualTime;
    const [hour, minute] = (this.chosenTime ?? proposed).split(":");
    if (minute === undefined) return usualTime;
    return [hour, minute].map((part) => (part === "0" ? "00" : part)).join(":");
  }

  private async changeReminder(): Promise<void> {
    const reminder = await askReminder(this.context, this.time);
    if (!reminder) return;
    this.setState(() => {
      this.isReminderOff = reminder.time === undefined;
      this.chosenTime = reminder.time ?? this.chosenTime;
    });
  }

  private async save(): Promise<void> {
    if (this.isSaving) return;
    this.isSaving = true;
    const { dailyCount } = this.record ?? this.feed?.learningRecord ?? {};
    const count = this.count || dailyCount || usualCount;
    await this.feed?.setStudyPlan(count, this.isReminderOff ? undefined : this.time, {
      callback: () => {
        this.savedPlan = true;
        if (this.mounted) this.context.route?.close();
      },
    });
    this.isSaving = false;
  }

  protected build(): ReactNode {
    const { choices } = this;
    return (
      <Column height="100%" cross="stretch" color={white}>
        <CustomizedAppBar context={this.context} title="学习计划" />
        <ScrollView flex={1}>
          {this.buildBook()}
          <Box height={8} color={0xfff6f6f6} />
          <Box height={203} margin={{ vertical: 20 }}>
            {choices && (
              <PlanWheels
                // Another book's wheels begin at its own proposal.
                key={this.loads}
                choices={choices}
                countTitle="每日单词"
                columnWidth={80}
                onCount={(count) => (this.count = count)}
                onDays={(days) => this.setState(() => (this.days = days))}
              />
            )}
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
            {finishDay(this.days)}完成
          </Text>
          <CustomizedButton.mainYellowStyle
            width={222}
            height={42}
            title="好的，保存计划"
            onTap={() => void this.save()}
          />
        </Column>
      </Column>
    );
  }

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
