/*
 * Drives the review sheet on the home page with a deck of nine sentences that is served three at a
 * time. The recorder is replaced by a spy that keeps each recording it is asked for, so a test
 * decides when a score arrives by answering the latest one. Tests begin with openDeck and poll the
 * page, because loading, turning and the repeated reading take their time.
 */
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { showReview } from "@/chat/component/review_card";
import { ReviewItems } from "@/chat/manager/review_items";
import { homeKey } from "@/common/util/home_key";
import { RecordSentenceLevel } from "@/course/model/speech_result";
import { RecorderPlugin } from "@/course/plugin/recorder_plugin";
import { buttonOf, showHome } from "@/main/testing_home";
import { PageRoute } from "@/toolkit/route";
import { WordSentence } from "@/word/model/review_item";
import { startPhone } from "../../../demo/phone/phone";

type Recording = Parameters<RecorderPlugin["startVideoChatRecording"]>[0];

const count = 9;
let recordings: Recording[];

beforeEach(async () => {
  await (await startPhone({ frame: false })).reset();
  recordings = [];
  const start = vi
    .spyOn(RecorderPlugin.instance, "startVideoChatRecording")
    .mockImplementation((recording) => void recordings.push(recording));
  // The recorder is a shared instance, so the spy is taken off even after a failed test.
  onTestFinished(() => start.mockRestore());
});

/**
 * Answers the latest recording, or does nothing when there is none. The level follows from the
 * value: 59 fails, 60 is excellent.
 */
function score(value: number): void {
  const { excellent, fail } = RecordSentenceLevel;
  const level = value < 60 ? fail : excellent;
  recordings.at(-1)?.onResult?.({ score: value, level, badWords: [], audioId: "" });
}

async function openDeck() {
  const sentences = Array.from({ length: count }, (_, index) =>
    WordSentence.fromJson({ English: `This is line ${index + 1}.`, Duration: 3000, Index: index }),
  ).filter((sentence) => sentence !== undefined);
  const items = new ReviewItems({
    size: 3,
    // Offsets 0, 3 and 6 give three sentences each. At 6 the sum is 9, no longer below the count,
    // so hasMore turns false.
    fetch: ({ count: size, offset = 0 }) =>
      Promise.resolve({
        items: sentences.slice(offset, offset + size),
        hasMore: offset + size < count,
        offset: offset + size,
        total: count,
      }),
  });
  await items.load();
  const { screen } = await showHome();
  // Not awaited, since it settles only once the sheet has closed.
  if (homeKey.context) void showReview(homeKey.context, { items, isWords: false });
  await expect.poll(() => screen.textContent).toContain("第 1 句/共 9 句");
  const read = async () => {
    // Noted before the tap, so that exactly one more recording has to follow.
    const { length } = recordings;
    buttonOf(screen, "跟读").click();
    await expect.poll(() => recordings.length).toBe(length + 1);
  };
  return { screen, sentences, read };
}

const hasButtons = (screen: HTMLElement) => screen.querySelector("[aria-label=跟读]") !== null;

test("the deck goes round in both directions, and loads what is near", async () => {
  const { screen } = await openDeck();
  // One step back from the first sentence leads to place 9, which the first load of three does not
  // hold, so its text may come later than its number.
  for (const place of [9, 8, 7, 6, 5]) {
    buttonOf(screen, "上一句").click();
    await expect.poll(() => screen.textContent).toContain(`第 ${place} 句`);
    await expect.poll(() => screen.textContent).toContain(`This is line ${place}.`);
  }
});

test("a sentence read well is read once more without its text", async () => {
  const { screen, read } = await openDeck();
  await read();
  score(90);
  await expect.poll(() => screen.textContent).toContain("下面为你隐藏英文字幕");
  // The second recording starts without another tap on the button.
  await expect.poll(() => recordings.length).toBe(2);
  score(70);
  await expect.poll(() => hasButtons(screen)).toBe(true);
  expect(screen.textContent).toContain("第 1 句");
});

test("a late score belongs to the sentence that was read, and starts nothing", async () => {
  const { screen, sentences, read } = await openDeck();
  await read();
  buttonOf(screen, "下一句").click();
  await expect.poll(() => screen.textContent).toContain("第 2 句");
  score(90);
  // The first sentence takes the 90 although the second is in front by now and stays without a
  // score.
  expect(sentences.map((sentence) => sentence.score).slice(0, 2)).toEqual([90, undefined]);
  expect(hasButtons(screen)).toBe(true);
});

test("no microphone goes on under another page", async () => {
  const { screen, read } = await openDeck();
  await read();
  score(90);
  await expect.poll(() => screen.textContent).toContain("下面为你隐藏英文字幕");
  void homeKey.context?.navigator.push(new PageRoute({ name: "/call", builder: () => "A call" }));
  await expect.poll(() => screen.textContent).not.toContain("下面为你隐藏英文字幕");
  expect(hasButtons(screen)).toBe(true);
  // The tip announces a second recording, which must not have begun by the time the tip is gone.
  expect(recordings).toHaveLength(1);
});
