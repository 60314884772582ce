/*
 * Offers a study plan inside a book's feed: a daily count, the day it would be finished and a
 * reminder time. The proposals are loaded in the background, and the wheels appear only once they
 * are there, but the reminder and the save button work without them. The learner's choices live in
 * this state until `save` passes them to the feed's manager, which also gets the callback for
 * leaving the card.
 */
import type { ReactNode } from "react";
import { CustomizedButton } from "@/common/component/customized_button";
import { SafeState } from "@/common/component/safe_state";
import { dark, pale, white } from "@/common/constant/colors";
import { openPage } from "@/common/util/push_page_route";
import { shouldFeedTabBarTransparent } from "@/common/util/ui_utils";
import { pages } from "@/pages";
import { Box, Row, Stack } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import {
  askReminder,
  finishDay,
  PlanWheels,
  type Reminder,
  RemindTime,
} from "@/word/component/plan_form";
import type { WordListManager } from "@/word/manager/word_list_manager";
import {
  type DailyCounts,
  getDefaultDailyCountForPlan,
  getLearningWordCountPlan,
} from "@/word/util/word_plan_http_utils";

const usualTime = "19:00";
const tabsHeight = 48;

/** Proposes a plan for a book, as a page of the book's feed. */
export class PlanCard extends SafeState<{ manager: WordListManager }> {
  private choices: DailyCounts | null = null;
  /**
   * Zero until the wheels report a count; `save` then asks for a default. It changes without a
   * rebuild, because nothing drawn depends on it, unlike `days`, which gives the finishing date.
   */
  private count = 0;
  private days = 0;
  /** What the learner has chosen; the service proposes a time before that. */
  private reminder: Reminder | undefined;
  /**
   * Not drawn, so it is set without `setState`, which also makes it hold at once for a second tap.
   */
  private isSaving = false;

  protected override initState(): void {
    super.initState();
    void this.loadChoices();
    // A first load that failed is tried again when the network is there; once there are choices,
    // this does nothing.
    this.whenNetworkConnected(() => {
      if (!this.choices) void this.loadChoices();
    });
  }

  private async loadChoices(): Promise<void> {
    const choices = await getLearningWordCountPlan(this.props.manager.tagId);
    // Two loads can overlap, as the network callback may start another. The first answer wins, so
    // the wheels don't change under the learner's hand.
    if (choices && !this.choices) this.setState(() => (this.choices = choices));
  }

  /**
   * Undefined means no reminder. That comes only from a choice of the learner, since the proposals
   * always end in a time.
   */
  private get time(): string | undefined {
    // Tests the object and not its time: a choice of no reminder is an object without a time, and
    // must not fall through to the proposal.
    if (this.reminder) return this.reminder.time;
    const { pushTime = usualTime } = this.choices ?? {};
    // A proposal without a colon is not taken as a time: "07:30" is kept, while an empty text
    // becomes "19:00".
    return pushTime.includes(":") ? pushTime : usualTime;
  }

  private async changeReminder(): Promise<void> {
    // With reminders off there is no current time, so the question is asked with the usual one.
    const reminder = await askReminder(this.context, this.time ?? usualTime);
    // No answer leaves the earlier choice or proposal in place.
    if (reminder) this.setState(() => (this.reminder = reminder));
  }

  private async save(): Promise<void> {
    // Checked and set before the first `await`, so that a double tap saves one plan.
    if (this.isSaving) return;
    this.isSaving = true;
    const { manager } = this.props;
    // Read before waiting, so the plan gets the time that was shown at the tap.
    const { time } = this;
    // Covers a save before the wheels have reported, for example when the proposals failed to
    // load.
    const count = this.count || (await getDefaultDailyCountForPlan());
    await manager.setStudyPlan(count, time, {
      callback: () => manager.onStudyPlanLeave({ savedPlan: true }),
    });
    this.isSaving = false;
  }

  protected build(): ReactNode {
    const { top, bottom } = this.padding;
    // Leaves room for the tabs unless the tab bar is transparent: with an inset of 44 the card
    // begins at 44 when it is, and at 44 + 48 = 92 when it is not.
    const above = top + (shouldFeedTabBarTransparent(bottom) ? 0 : tabsHeight);
    // In this mode the card has no link for skipping the plan and scrolling on.
    const isAlone = this.props.manager.planCardMode === 2;
    return (
      <Box height="100%" padding={{ top: above }} align="center">
        <Stack width="100%" height={478}>
          <Box left={27} right={27} top={0} height={420} radius={6} color={white} />
          {this.buildTitle()}
          <Line top={64.5} />
          {this.choices && (
            <Box left={27} right={27} top={90}>
              <PlanWheels
                choices={this.choices}
                countTitle="每日背单词"
                columnWidth="50%"
                onCount={(count) => (this.count = count)}
                onDays={(days) => this.setState(() => (this.days = days))}
              />
            </Box>
          )}
          <Line top={319} />
          <Row left={44} right={41} top={320} height={48} main="between">
            <Text size={16} color={dark}>
              每日提醒
            </Text>
            <Tap padding={{ vertical: 10, left: 20 }} onTap={() => void this.changeReminder()}>
              <RemindTime time={this.time} />
            </Tap>
          </Row>
          <Row left={0} right={0} top={371} main="center">
            <Text size={12} color={0x99000000}>
              {finishDay(this.days)}完成
            </Text>
          </Row>
          <Row left={0} right={0} top={396} main="center">
            <CustomizedButton.mainYellowStyle
              width={222}
              title="定计划，领奖金"
              onTap={() => void this.save()}
            />
          </Row>
          {!isAlone && (
            <Row left={0} right={0} top={458} main="center">
              <Tap onTap={() => this.props.manager.scrollToNext()}>
                <Text size={14} color={0x99ffffff}>
                  先不计划，瞎背
                </Text>
              </Tap>
            </Row>
          )}
        </Stack>
      </Box>
    );
  }

  private buildTitle(): ReactNode {
    return (
      <Row left={43} right={35} top={14} height={37} gap={8}>
        <Box flex={1}>
          <Text size={16} color={dark} maxLines={1}>
            学习计划：{this.props.manager.tag}
          </Text>
        </Box>
        <Tap
          width={64}
          height={21}
          radius={11.5}
          border={{ width: 0.5, color: 0x80000000 }}
          onTap={() => void openPage(pages.WordBookPage({ enterFrom: "make_plan" }))}
        >
          <Box height="100%" align="center">
            <Text size={12} color={dark}>
              更换词书
            </Text>
          </Box>
        </Tap>
      </Row>
    );
  }
}

/**
 * The sides match those of the white card, so a line runs across its full width.
 */
function Line({ top }: { top: number }) {
  return <Box left={27} right={27} top={top} height={0.5} color={pale} />;
}
