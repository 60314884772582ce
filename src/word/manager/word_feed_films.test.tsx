/*
 * Drives a feed of two films with fake players and checks what WordFeedFilms makes of their
 * values: which film plays, when the card turns back, which line and failure show, and which
 * analytics go out. openFilms puts both films on screen with one shared mock cell. A test then
 * moves the feed by its index or feeds a player through change and tell, and reads player states,
 * cell calls or the events that the phone recorded.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { applogChannel } from "@/channels/applog";
import {
  freshValue,
  type VideoPlayerValue,
  type VideoStatusListener,
} from "@/packages/zr_video_player_qz/video_player_value";
import { ValueNotifier } from "@/toolkit/value_notifier";
import type { FeedPlayer } from "@/word/manager/feed_players";
import type { FeedCell } from "@/word/manager/word_list_manager";
import { VideoFeed } from "@/word/model/video_feed";
import { WordItem } from "@/word/model/word_card";
import { answerCard, makeFeed, startWords } from "@/word/testing_word_feed";
import { resetAfterAnswer } from "@/word/util/word_answer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await startWords(phone);
});

/** Does what it is told at once. */
class FakePlayer extends ValueNotifier<VideoPlayerValue> implements FeedPlayer {
  textureId = 1;
  rotate = 0;
  readonly listeners: VideoStatusListener[] = [];
  initialize = async () => {};
  setLooping = async () => {};
  configResolution = async () => {};
  /**
   * The body runs before the promise is returned, so listeners have already reacted when play()
   * comes back and the tests need not wait.
   */
  play = async () => this.change({ playbackState: "playing" });
  pause = async () => this.change({ playbackState: "paused" });

  constructor() {
    // With nine seconds an end counts from position 7000 on: onCompleted compares whole seconds,
    // and 9 - 7 = 2 is below its limit of 3, while 6999 gives 9 - 6 = 3 and is ignored.
    super({ ...freshValue, duration: 9000 });
  }

  async seekTo(position: number) {
    this.change({ position });
    return true;
  }

  addStatusListener = (listener: VideoStatusListener) => void this.listeners.push(listener);

  change(value: Partial<VideoPlayerValue>): void {
    this.value = { ...this.value, ...value };
  }

  tell(call: (listener: VideoStatusListener) => void): void {
    this.listeners.forEach(call);
  }
}

const lines = [
  { English: "Hi.", start: 0, end: 2000 },
  { English: "Bye.", start: 3000, end: 5000 },
];

/**
 * With question "2" the film is the face shown first; with "1" the tests must call showVideo() to
 * turn to it.
 */
function itemOf(vocabulary: string, { question = "2" } = {}): VideoFeed {
  const item = new VideoFeed();
  item.gid = `id of ${vocabulary}`;
  item.videoId = `film of ${vocabulary}`;
  item.wordItem = WordItem.fromJsonString(
    JSON.stringify({ vocabulary, question, subtitle: lines }),
  );
  // Both carry the gid, since video progress is reported by that of the item and impressions by
  // that of the card.
  item.wordItem.gid = item.gid;
  return item;
}

/** A feed on screen with two films; its cells make their players, as they do when they are built. */
function openFilms({ question = "2" } = {}) {
  const players = new Map<VideoFeed, FakePlayer>();
  const feed = makeFeed({
    makePlayer: (item) => {
      const player = new FakePlayer();
      players.set(item, player);
      return player;
    },
  });
  const items = [itemOf("sun", { question }), itemOf("moon", { question })] as const;
  const cell = {
    playAudio: vi.fn<() => void>(),
    updateSubtitle: vi.fn<FeedCell["updateSubtitle"]>(),
    fadeHideVideo: vi.fn<() => void>(),
    updateUI: vi.fn<() => void>(),
  };
  feed.data.push(...items);
  for (const item of items) feed.cells.set(item, cell);
  // loadWords returns at once in this status, so no fetched words join the two films.
  feed.pageStatus = "emptyData";
  feed.doOnListShowEvent(true);
  for (const item of items) feed.films.playerOf(item);
  const [first, second] = items.map((item) => players.get(item)!);
  return { cell, feed, items, first: first!, second: second! };
}

const events = (...names: string[]) =>
  phone.calls
    .filter(({ channel }) => channel === applogChannel.name)
    .map(({ args }) => args as { event: string; extJsonStr: string })
    .filter(({ event }) => names.includes(event))
    .map(({ event, extJsonStr }) => ({ event, ...(JSON.parse(extJsonStr) as object) }));

const states = (...players: FakePlayer[]) => players.map(({ value }) => value.playbackState);

test("only the film on screen plays, from the feed's showing to its hiding", () => {
  const { feed, first, second } = openFilms();
  expect(states(first, second)).toEqual(["playing", "stopped"]);
  feed.doOnListIndexChanged(1);
  first.change({ position: 500 });
  expect(states(first, second)).toEqual(["paused", "playing"]);
  feed.doOnListShowEvent(false);
  expect(states(first, second)).toEqual(["paused", "paused"]);
  // A player that starts late is paused from within its own notification, before reportVideoPlay
  // is reached, hence no third video_play below.
  void second.play();
  expect(states(second)).toEqual(["paused"]);
  expect(events("video_play", "video_over").map(({ event }) => event)).toEqual([
    "video_play",
    "video_over",
    "video_play",
    "video_over",
  ]);
});

test("a film is played twice, then the card turns back; asked for again, it begins anew", () => {
  const { cell, feed, first } = openFilms({ question: "1" });
  const end = (position = 8700) => {
    first.change({ position });
    first.tell((listener) => listener.onCompleted?.(true));
  };
  feed.showVideo();
  expect(states(first)).toEqual(["playing"]);
  // Here 9 - 5 = 4 seconds are missing, so this end does not count; the next two at 8700 miss 9 -
  // 8 = 1 and do.
  end(5000);
  end();
  expect(cell.fadeHideVideo).not.toHaveBeenCalled();
  end();
  expect([cell.fadeHideVideo.mock.calls.length, ...states(first)]).toEqual([1, "paused"]);
  feed.hideVideo();
  expect([feed.isVideoShow, first.value.position]).toEqual([false, 0]);
  feed.showVideo();
  // The count began again with showVideo(), so this is the first play of two and the card stays.
  end();
  expect(cell.fadeHideVideo).toHaveBeenCalledTimes(1);
});

test("a film that comes while the learner waits for it is played twice as well", () => {
  const { cell, feed, items, second } = openFilms();
  const end = () => {
    second.change({ position: 8700 });
    second.tell((listener) => listener.onCompleted?.(true));
  };
  feed.doOnListIndexChanged(1);
  // One play is counted before the film leaves the data. If that count outlived the absence, the
  // first end after its return would turn the card back.
  end();
  feed.data.pop();
  feed.doOnListIndexChanged(0);
  feed.doOnListIndexChanged(1);
  feed.data.push(items[1]);
  end();
  expect(cell.fadeHideVideo).not.toHaveBeenCalled();
  end();
  expect(cell.fadeHideVideo).toHaveBeenCalledTimes(1);
});

test("the line that is said stands under the film", () => {
  const { cell, first } = openFilms();
  // Position 2500 lies between the lines, 0 to 2000 and 3000 to 5000, so the cell is given
  // undefined instead of keeping the first line.
  const shown = [1000, 2500, 4000].map((position) => {
    first.change({ position });
    return cell.updateSubtitle.mock.lastCall?.[0]?.english;
  });
  expect(shown).toEqual(["Hi.", undefined, "Bye."]);
});

test("a film that is gone is told of on its own card, whenever that was found out", () => {
  const { feed, second } = openFilms();
  // The failure is kept for its item while another card is shown, and comes to light when the
  // index reaches that item.
  second.tell((listener) => listener.onFailed?.(1002, "video gone"));
  expect(feed.films.isFailed).toBe(false);
  feed.doOnListIndexChanged(1);
  expect(feed.films.isFailed).toBe(true);
  feed.doOnListIndexChanged(0);
  expect(feed.films.isFailed).toBe(false);
  feed.doOnListIndexChanged(1);
  feed.resetUI();
  expect(feed.films.isFailed).toBe(false);
});

test("analytics hear how long a word was looked at, and what came of it", async () => {
  const { cell, feed } = openFilms({ question: "1" });
  expect(cell.playAudio).toHaveBeenCalledTimes(1);
  await answerCard(feed, 1);
  // The leave report must still tell of the wrong choice after this reset; reportWordLeave falls
  // back on lastSelectedOption.
  resetAfterAnswer(feed.currentWord!);
  feed.doOnListIndexChanged(1);
  // Turning to the film and back brings no second word_impr, since the impression of this word is
  // still open.
  feed.showVideo();
  feed.hideVideo();
  feed.doOnListIndexChanged(0);
  const facts = (event: object) => expect.objectContaining(event) as object;
  expect(events("word_impr", "word_leave")).toEqual([
    facts({ event: "word_impr", word: "sun", type: "study", question_type: "word" }),
    facts({ event: "word_leave", word: "sun", is_choose: "yes", is_answer_correct: "no" }),
    facts({ event: "word_impr", word: "moon" }),
    facts({ event: "word_leave", word: "moon", is_choose: "no", is_answer_correct: "unknown" }),
    facts({ event: "word_impr", word: "sun" }),
  ]);
});
