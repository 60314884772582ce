/*
 * Congratulates the learner on a finished book, with counters above and the ways onward below. The
 * figures come from the learning record of the manager passed in, and the scholarship has a
 * counter of its own. From here the learner can go to the list of words, to a round of repetition
 * or to the choice of a new book, or can share the result. Choosing a platform for sharing also
 * sends an event with the figures of the record.
 */
import type { ReactNode } from "react";
import { ShareButtons } from "@/common/component/share_buttons";
import { white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { SettingManager } from "@/common/manager/setting_manager";
import { ShareContentType } from "@/common/manager/share_manager";
import { onQZEvent } from "@/common/util/applog";
import { openPage } from "@/common/util/push_page_route";
import { formatPushTime } from "@/common/util/tools";
import { fixOffsetIfNeeded, screenHeight } from "@/common/util/ui_utils";
import { pages } from "@/pages";
import { Column, Row, Stack } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Text } from "@/toolkit/text";
import { Counter, Divider, EndButton, shareImages } from "@/word/component/finish_parts";
import { ScholarshipCounter } from "@/word/component/scholarship_counter";
import { WordBackground } from "@/word/component/word_background";
import type { WordListManager } from "@/word/manager/word_list_manager";
import { wordTab } from "@/word/manager/word_tab";

/**
 * Names this page to the scholarship counter, the share buttons and the share event. The button
 * for repetition passes "feed" instead.
 */
const enterFrom = "finish_learning_plan";

interface LearnFinishedPageProps {
  manager: WordListManager;
}

/** The end of a book: the learner has learnt all of its words. */
export class LearnFinishedPage extends State<LearnFinishedPageProps> {
  /**
   * Called when a platform is picked. It only reports the choice, as the sharing itself is left to
   * the share buttons.
   */
  private reportShare(platform: string): void {
    const { tagEnglish, learningRecord } = this.props.manager;
    // Read from the record at the moment of the choice, not at the last build. The keys are the
    // names the event is sent with, so renaming one changes what is reported. The page's name goes
    // in twice, as enter_from and as type.
    const extMap = {
      platform,
      enter_from: enterFrom,
      book: tagEnglish,
      word_quantity_per_day: learningRecord.dailyCount,
      learning_progress: learningRecord.learnProgress,
      type: enterFrom,
      remind_time: formatPushTime(learningRecord.pushTime),
      learning_time: learningRecord.totalDays,
    };
    onQZEvent("share_vocabulary", { extMap });
  }

  protected build(): ReactNode {
    const { manager } = this.props;
    // Both figures are taken at build time, and this class doesn't subscribe to the manager, so a
    // later change shows only after a rebuild.
    const { totalDays, hasLearntCnt } = manager.learningRecord;
    // Stretches the vertical distances with the screen, while text sizes and side margins stay
    // fixed. The upper padding of 136 is kept at a height of 667 and becomes about 163 at 800.
    const scale = screenHeight() / 667;
    // Shared by the counters for days and for words, so both open the same list.
    const showWords = () => void openPage(pages.WordRecordListPage({}));
    // The two lower rows are placed from the bottom edge, apart from the column, so a taller
    // column doesn't push them down. The scholarship is left out together with its divider while
    // reviewModeEnabled is on, so the row then begins cleanly with the days.
    return (
      <Stack height="100%">
        <WordBackground />
        <Column padding={{ top: 136 * scale }}>
          <Text size={40} color={white} family={QZFonts.Avenir_Heavy}>
            Great!
          </Text>
          <Text size={17} color={0xccffffff}>
            恭喜学完本词书
          </Text>
          <Row width="100%" padding={{ horizontal: 15, top: 58 * scale }}>
            {!SettingManager.instance.reviewModeEnabled && (
              <>
                <ScholarshipCounter size={40} enterFrom={enterFrom} />
                <Divider />
              </>
            )}
            <Counter value={totalDays} label="坚持天数" size={40} onTap={showWords} />
            <Divider />
            <Counter value={hasLearntCnt} label="累计完成" size={40} onTap={showWords} />
          </Row>
        </Column>
        <Row left={32} right={32} bottom={fixOffsetIfNeeded(119 * scale)} gap={22}>
          <EndButton
            text="复习一下"
            onTap={() => wordTab.current?.gotoReviewPage({ enterFrom: "feed" })}
          />
          <EndButton text="学新词书" isMain onTap={() => void openPage(pages.WordBookPage({}))} />
        </Row>
        <Row left={42} right={42} bottom={fixOffsetIfNeeded(27 * scale)}>
          <ShareButtons
            shareImages={shareImages}
            bookId={String(manager.bookId)}
            complete
            type={ShareContentType.learningPlanFinish}
            enterFrom={enterFrom}
            textColor={white}
            opacity={0.6}
            onSelect={(platform) => this.reportShare(platform)}
          />
        </Row>
      </Stack>
    );
  }
}
