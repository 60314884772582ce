import type { ReactNode } from "react";
import type { Subtitle } from "@/course/model/subtitle";
import { afterFrame } from "@/toolkit/frame";
import { State, ViewKey } from "@/toolkit/state";
import { WordFilmFace } from "@/word/component/word_film_face";
import { WordQuestionFace } from "@/word/component/word_question_face";
import { FeedPlayers } from "@/word/manager/feed_players";
import { wordAnswerService } from "@/word/manager/word_answer_service";
import type { FeedCell, WordListManager } from "@/word/manager/word_list_manager";
import type { VideoFeed } from "@/word/model/video_feed";
import { WordAnswer } from "@/word/util/word_answer";

interface WordFeedCellProps {
  item: VideoFeed;
  manager: WordListManager;
}

/** A word card that fills the screen: its question, or its film. */
export class WordFeedCell extends State<WordFeedCellProps> implements FeedCell {
  private readonly question = new ViewKey<WordQuestionFace>();
  private readonly film = new ViewKey<WordFilmFace>();

  protected override initState(): void {
    const { item, manager } = this.props;
    const { wordItem: card } = item;
    if (!card) return;
    manager.cells.set(item, this);
    // Words that come while the learner waits for them are not paged to.
    if (!manager.listShown || !this.isCurrent) return;
    if (!card.showVideo) {
      afterFrame(() => this.playAudio());
      manager.films.reportWordEnter();
    }
    manager.savePlace();
  }

  protected override dispose(): void {
    const { item, manager } = this.props;
    // The card may have got another view by now.
    if (manager.cells.get(item) !== this) return;
    manager.cells.delete(item);
    // The bars around the feed ask for it before the card has a view again.
    if (item.wordItem) item.wordItem.showVideo = item.wordItem.alwaysShowVideo;
    void FeedPlayers.find(item)?.seekTo(0);
  }

  private get isCurrent(): boolean {
    return this.props.item === this.props.manager.currentVideo;
  }

  playAudio(): void {
    this.question.state?.playAudio();
  }

  updateSubtitle(line?: Subtitle): void {
    this.film.state?.updateSubtitle(line);
  }

  fadeHideVideo(): void {
    void this.film.state?.fadeOut();
  }

  updateUI(): void {
    this.setState();
  }

  private readonly lookUp = (): void => {
    const { item, manager } = this.props;
    const { wordItem: card } = item;
    if (!card || !manager.pageScrollable) return;
    manager.showVideo();
    manager.slideDirection = card.learned ? "play_video" : "unknown";
    if (card.iKnow || manager.wordRecordListManager) return;
    new WordAnswer(card, manager, wordAnswerService).watchVideo();
    manager.redraw();
  };

  private readonly showQuestion = (): void => {
    const { manager } = this.props;
    if (!this.isCurrent) return;
    manager.hideVideo();
    manager.films.reportWordEnter();
    afterFrame(() => this.playAudio());
  };

  private readonly returnToQuestion = (): void => {
    const { manager } = this.props;
    if (!manager.pageScrollable) return;
    this.showQuestion();
    manager.films.reportReturnWord("click");
    manager.films.reportVideoOver();
    manager.redraw();
  };

  protected build(): ReactNode {
    const { item, manager } = this.props;
    const { wordItem: card } = item;
    if (!card) return null;
    const shared = { item, card, manager, onReturn: this.returnToQuestion };
    if (card.showVideo && item.videoId) {
      return <WordFilmFace viewKey={this.film} {...shared} onEnd={this.showQuestion} />;
    }
    return <WordQuestionFace viewKey={this.question} {...shared} onLookUp={this.lookUp} />;
  }
}
