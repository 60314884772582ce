/*
 * Listens to the players of a feed and turns their values into pauses, subtitles, play counts and
 * reports. playerOf attaches the listeners through follow; from then on a player drives onValue
 * and onCompleted, which act according to the card on screen at that moment. enter has to run when
 * that card changes, since it resets the play count and takes over the failure and buffering
 * state. reportWordEnter and reportWordLeave form a pair around one stored impression: without an
 * open one, leaving reports no word.
 */
import { onQZEvent } from "@/common/util/applog";
import { Alog } from "@/packages/zr_alog/alog";
import { elapsedSince } from "@/toolkit/timer";
import { type FeedPlayer, FeedPlayers } from "@/word/manager/feed_players";
import { wordAnswerService } from "@/word/manager/word_answer_service";
import type { WordListManager } from "@/word/manager/word_list_manager";
import type { VideoFeed } from "@/word/model/video_feed";
import type { WordItem } from "@/word/model/word_card";
import { OsprelReporter } from "@/word/util/osprel_reporter";
import { WordAnswer } from "@/word/util/word_answer";
import { videoTag } from "@/word/util/word_books";

/** The service has this film no more. */
const videoGone = 1002;
/** How often a film is played before the card turns back to its question. */
const mostPlays = 2;

type OpenPlayer = (item: VideoFeed, onNew: (player: FeedPlayer) => void) => FeedPlayer;

/** Follows the films of a feed, and reports how long each word is looked at. */
export class WordFeedFilms {
  /** The film on screen waits for its data, or is gone. */
  isBuffering = false;
  isFailed = false;
  private playCount = 0;
  /** Those whose film is gone. */
  private readonly failed = new WeakSet<VideoFeed>();
  /**
   * Set from entering a word until leaving it. wasLearned is taken at the start because the word
   * can become learned in between.
   */
  private impression: { start: number; wasLearned: boolean } | undefined;

  constructor(
    private readonly feed: WordListManager,
    private readonly openPlayer: OpenPlayer,
  ) {}

  /** Makes a player where there is none, so only the face with the film asks. */
  playerOf(item: VideoFeed): FeedPlayer | undefined {
    if (!item.videoId) return undefined;
    // follow adds listeners that nothing here removes, so it must run just once for a player.
    return this.openPlayer(item, (player) => this.follow(item, player));
  }

  /** Another card is on screen, or it has turned to its film; its player may be there already. */
  enter(): void {
    const item = this.feed.currentVideo;
    this.playCount = 0;
    this.isFailed = item !== undefined && this.failed.has(item);
    this.isBuffering = FeedPlayers.find(item)?.value.isBuffering ?? false;
  }

  rewind(): void {
    const player = FeedPlayers.find(this.feed.currentVideo);
    void player?.pause();
    void player?.seekTo(0);
  }

  private follow(item: VideoFeed, player: FeedPlayer): void {
    const { feed } = this;
    // A new player gives the film another chance; a further onFailed with the same code puts it
    // back.
    this.failed.delete(item);
    // Asked anew at each event, since a player can live on when another card comes on screen.
    const isCurrent = () => item === feed.currentVideo;
    const setBuffering = (isBuffering: boolean) => {
      if (!isCurrent()) return;
      this.isBuffering = isBuffering;
      feed.updateCurrentPage();
    };
    player.addListener(() => this.onValue(item, player));
    player.addStatusListener({
      onBufferingStart: () => setBuffering(true),
      onBufferingEnd: () => setBuffering(false),
      onFailed: (code, message) => {
        void Alog.error("WordListManager.onFailed", `code:${code} message:${message}`);
        if (code !== videoGone) return;
        // Remembered before the check for the current card, so that enter can show the failure of
        // a film that broke off screen.
        this.failed.add(item);
        if (!isCurrent()) return;
        this.isFailed = true;
        feed.updateCurrentPage();
      },
      onCompleted: () => isCurrent() && this.onCompleted(player),
    });
    player.addStatusListener(item);
  }

  private onValue(item: VideoFeed, player: FeedPlayer): void {
    const { feed } = this;
    const { playbackState, position } = player.value;
    if (playbackState !== "playing") {
      // A pause by the learner on a visible feed does not end the play; any other stop is reported
      // as its end.
      const isPausedByLearner = feed.paused && feed.listShown;
      if (!isPausedByLearner) item.reportVideoOver({ controller: player, ...this.place });
      return;
    }
    const { wordItem: card } = item;
    if (!card?.showVideo || !feed.listShown || item !== feed.currentVideo) {
      // The pause comes back to this method as a value that is not playing, and that one reports
      // the end.
      void player.pause();
      return;
    }
    if (card.showWordVideoFirst) this.noteWatched(card);
    item.reportVideoPlay({ type: feed.slideDirection, match: true, ...this.place });
    OsprelReporter.instance.onVideoProgress(item.gid, player);
    if (card.subtitles.length === 0) return;
    // Both bounds are exclusive: for a line from 0 to 2000, position 1000 finds it, 0 and 2000 do
    // not. Between lines the cell gets undefined.
    const line = card.subtitles.find(
      ({ start = 0, end = 0 }) => start < position && position < end,
    );
    feed.currentCell?.updateSubtitle(line);
  }

  private noteWatched(card: WordItem): void {
    new WordAnswer(card, this.feed, wordAnswerService).watchVideo({ isAuto: true });
  }

  private onCompleted(player: FeedPlayer): void {
    const { feed } = this;
    // Of 9000 ms, an end at 8700 counts, as 9 - 8 = 1; one at 5000 does not, as 9 - 5 = 4. An
    // absent duration is taken as 0, so then any position past 0 counts.
    const { duration = 0, position } = player.value;
    // Some phones report an end that has not come.
    if (position === 0 || Math.trunc(duration / 1000) - Math.trunc(position / 1000) >= 3) return;
    this.playCount++;
    if (this.playCount !== mostPlays) {
      feed.updateCurrentPage();
      return;
    }
    void player.pause();
    feed.currentCell?.fadeHideVideo();
  }

  /** Where a play is reported from. */
  private get place() {
    const { tag, wordRecordListManager, learnTypeName, tagEnglish } = this.feed;
    const source = wordRecordListManager ? "word_list" : learnTypeName;
    return { enterFrom: tag === videoTag ? "video" : source, enterChannel: tagEnglish };
  }

  reportWordEnter(): void {
    const card = this.feed.currentWord;
    // The face with the film opens no impression, and turning a card back and forth keeps the one
    // that is open.
    if (!card || card.showVideo || this.impression) return;
    this.impression = { start: performance.now(), wasLearned: card.learned };
    OsprelReporter.instance.reportShow(card.gid);
    onQZEvent("word_impr", { extMap: this.factsOf(card) });
  }

  reportWordLeave(): void {
    this.reportVideoOver();
    const { impression } = this;
    const card = this.feed.currentWord;
    if (!card || !impression) return;
    // Cleared so that a second leave without a new enter sends no further word_leave.
    this.impression = undefined;
    const choice = card.selectedOption ?? card.lastSelectedOption;
    const isChosen = choice !== undefined || card.watchedVideo || card.iKnow;
    const isRight = choice === card.answer ? "yes" : "no";
    // With answer 2, choosing 1 gives "yes" and "no", while a watched film without a choice gives
    // "yes" and "unknown". A word already learned on entering gives "without_choice", whatever was
    // chosen since.
    const extMap = {
      ...this.factsOf(card),
      stay_time: elapsedSince(impression.start),
      is_choose: impression.wasLearned ? "without_choice" : isChosen ? "yes" : "no",
      is_answer_correct: card.iKnow ? "know" : choice ? isRight : "unknown",
    };
    // Else the next leave of this card could report the old choice again.
    card.lastSelectedOption = undefined;
    onQZEvent("word_leave", { extMap });
  }

  reportReturnWord(action: "show" | "click"): void {
    const word = this.feed.currentWord?.vocabulary ?? "";
    onQZEvent("return_word", { extMap: { type: this.feed.learnTypeName, word, action } });
  }

  reportVideoOver(): void {
    const item = this.feed.currentVideo;
    item?.reportVideoOver({ controller: FeedPlayers.find(item), ...this.place });
  }

  private factsOf({ vocabulary, videoFrom, questionType }: WordItem) {
    return {
      enter_from: this.feed.tagEnglish,
      type: this.feed.learnTypeName,
      word: vocabulary,
      video_from: videoFrom,
      question_type: questionType,
    };
  }
}
