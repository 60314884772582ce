import type { ReactNode } from "react";
import { CustomizedButton } from "@/common/component/customized_button";
import { askReminder, type Reminder, RemindTime } from "@/common/component/reminder";
import { SafeState } from "@/common/component/safe_state";
import { dark, pale, white } from "@/common/constant/colors";
import { openPage } from "@/common/util/push_page_route";
import { shouldFeedTabBarTransparent } from "@/common/util/ui_utils";
import { pages } from "@/pages";
import { Box, Hairline, Row, Stack } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { finishDay, PlanWheels } from "@/word/component/plan_form";
import type { WordListManager } from "@/word/manager/word_list_manager";
import {
  getLearningWordCountPlan,
  type PlanOffer,
  usualTime,
} from "@/word/util/word_plan_http_utils";

const tabsHeight = 48;

/** Proposes a plan for a book, as the only page of the book's feed. */
export class PlanCard extends SafeState<{ manager: WordListManager }> {
  /** What the wheels say, once they are there. */
  private offer: PlanOffer | undefined;
  /** What the learner has chosen; the service proposes a time before that. */
  private reminder: Reminder | undefined;
  private isSaving = false;

  private get time(): string | undefined {
    return this.reminder ? this.reminder.time : (this.offer?.pushTime ?? usualTime);
  }

  private async changeReminder(): Promise<void> {
    const reminder = await askReminder(this.context, this.time ?? usualTime);
    if (reminder) this.setState(() => (this.reminder = reminder));
  }

  private async save({ count }: PlanOffer): Promise<void> {
    if (this.isSaving) return;
    this.isSaving = true;
    const { plan } = this.props.manager;
    if (await plan.change(count, this.time)) plan.reportLeave({ savedPlan: true });
    this.isSaving = false;
  }

  protected build(): ReactNode {
    const { top, bottom } = this.padding;
    const above = top + (shouldFeedTabBarTransparent(bottom) ? 0 : tabsHeight);
    const { offer } = this;
    return (
      <Box height="100%" padding={{ top: above }} align="center">
        <Stack width="100%" height={478} minHeight={446} maxHeight="100%">
          <Box left={27} right={27} top={0} height={420} radius={6} color={white} />
          {this.buildTitle()}
          <Line top={64.5} />
          <Box left={27} right={27} top={90} height={210}>
            <PlanWheels
              load={() => getLearningWordCountPlan(this.props.manager.bookId)}
              countTitle="每日背单词"
              columnWidth="50%"
              onChosen={(chosen) => this.setState(() => (this.offer = chosen))}
            />
          </Box>
          <Line top={319} />
          <Row left={44} right={41} top={320} height={48} main="between">
            <Text size={16} color={dark}>
              每日提醒
            </Text>
            <Tap padding={{ vertical: 10, left: 20 }} onTap={() => void this.changeReminder()}>
              <RemindTime time={this.time} />
            </Tap>
          </Row>
          {offer && (
            <Row left={0} right={0} top={371} main="center">
              <Text size={12} color={0x99000000}>
                {finishDay(offer.days)}完成
              </Text>
            </Row>
          )}
          <Row left={0} right={0} top={396} main="center">
            <Box width={222} radius={25} color={white}>
              <CustomizedButton.mainYellowStyle
                title="定计划，领奖金"
                enabled={offer !== undefined}
                onTap={() => offer && void this.save(offer)}
              />
            </Box>
          </Row>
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

function Line({ top }: { top: number }) {
  return <Hairline left={27} right={27} top={top} color={pale} />;
}
