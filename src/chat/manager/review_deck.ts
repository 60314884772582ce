import type { CardSubTitle } from "@/chat/component/card_subtitle";
import type { FollowButtonPanelScheduler } from "@/chat/manager/follow_button_panel_scheduler";
import { FollowMode, FollowPanelEventUtil } from "@/chat/util/follow_panel_event_util";
import { stopPlayAudio } from "@/common/util/audio_player";
import { RecorderPlugin } from "@/course/plugin/recorder_plugin";
import { Live } from "@/toolkit/live";
import { ViewKey } from "@/toolkit/state";
import { Timer } from "@/toolkit/timer";
import type { WordSentence } from "@/word/model/review_item";

/** Begun so many rounds on, a deck can be turned back from its first card. */
const rounds = 1000;
/** An empty place is asked for as soon as the learner is so near to it. */
const nearness = 3;
const soundPause = 500;

/** Fills the places of a deck while it is open. */
export interface DeckOwner {
  onLoadHead(): void;
  onLoadTail(): void;
  /** An item was read so well that it needs no more practice. It may come twice. */
  onOffline(item: WordSentence): void;
}

export type DeckSlots = readonly (WordSentence | undefined)[];

/**
 * Cards to turn without an end in either direction. Their owner writes into the places: from the
 * start on, and up to the end.
 */
export class ReviewDeck {
  /** The page on screen, which has no bounds. */
  index = 0;
  private readonly changes = new Live(0);
  private readonly subtitleKeys = new Map<number, ViewKey<CardSubTitle>>();
  private soundTimer: Timer | undefined;

  constructor(
    readonly slots: DeckSlots,
    readonly owner: DeckOwner,
    readonly scheduler: FollowButtonPanelScheduler,
  ) {}

  private get isSentences(): boolean {
    return this.scheduler.followMode === FollowMode.sentenceBoard;
  }

  placeOf(index: number): number {
    const { length } = this.slots;
    return ((index % length) + length) % length;
  }

  /** A view that reads it follows what the owner fills in. */
  itemAt(index: number): WordSentence | undefined {
    return this.changes.value >= 0 ? this.slots[this.placeOf(index)] : undefined;
  }

  /** Reaches the text on a page. */
  subtitleKeyOf(index: number): ViewKey<CardSubTitle> {
    const key = this.subtitleKeys.get(index) ?? new ViewKey<CardSubTitle>();
    this.subtitleKeys.set(index, key);
    return key;
  }

  open(place: number): void {
    this.index = place + rounds * this.slots.length;
    this.showItem();
    FollowPanelEventUtil.show(this.scheduler.sentence?.eng, this.scheduler.followMode);
  }

  private showItem(): void {
    if (this.isSentences) this.scheduler.subtitleKey = this.subtitleKeyOf(this.index);
    this.scheduler.switchSentence(this.slots[this.placeOf(this.index)]);
  }

  /** The owner has filled places, perhaps that of the card on screen. */
  noteFilled(): void {
    this.changes.value++;
    if (!this.scheduler.sentence) this.showItem();
  }

  /** The learner has turned to another card, by a button if `isClick`. */
  turnTo(index: number, { isClick }: { isClick: boolean }): void {
    const isNext = this.index < index;
    this.loadNear(this.placeOf(index), isNext);
    RecorderPlugin.instance.cancelRecording();
    stopPlayAudio();
    this.subtitleKeyOf(this.index).state?.reset();
    if (this.isSentences) FollowPanelEventUtil.selectSentence({ isNext, isClick });
    this.index = index;
    this.showItem();
    this.soundTimer?.cancel();
    this.soundTimer = Timer.once(soundPause, () => {
      if (this.scheduler.currentMode === "roundButton") this.scheduler.playStandardSound();
    });
  }

  private loadNear(place: number, isNext: boolean): void {
    const wanted = place + (isNext ? nearness : -nearness);
    if (wanted < 0 || wanted >= this.slots.length || this.slots[wanted]) return;
    if (isNext) this.owner.onLoadHead();
    else this.owner.onLoadTail();
  }

  close(): void {
    this.soundTimer?.cancel();
  }
}
