import type { ReactNode } from "react";
import { FollowButtonPanel } from "@/chat/component/follow_button_panel";
import { WordDetailCell } from "@/chat/component/word_detail_cell";
import { FollowButtonPanelScheduler } from "@/chat/manager/follow_button_panel_scheduler";
import { FollowMode, FollowPanelEventUtil } from "@/chat/util/follow_panel_event_util";
import { white } from "@/common/constant/colors";
import { Image } from "@/toolkit/image";
import { Box, Column } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import type { WordSentence } from "@/word/model/review_item";

/** One word to hear and to read after. */
export class WordPracticePanel extends State<{ word: WordSentence }> {
  private readonly scheduler = new FollowButtonPanelScheduler(FollowMode.word, this.props.word);

  protected override initState(): void {
    FollowPanelEventUtil.show(this.props.word.eng, FollowMode.word);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.scheduler.playStandardSound();
  }

  protected build(): ReactNode {
    const { bottom } = this.context.screen.padding;
    return (
      <Column height={325 + bottom} color={white}>
        <Tap width={40} height={23} label="关闭" onTap={() => this.context.route?.close()}>
          <Box height="100%" align="bottom">
            <Image name="images/ic_dialog_arrow_down.png" width={40} height={11} />
          </Box>
        </Tap>
        <WordDetailCell word={this.props.word} />
        <Box height={32} />
        <FollowButtonPanel scheduler={this.scheduler} />
      </Column>
    );
  }
}
