/*
 * Checks how feed items are read from JSON, copied as questions and reported while they play. The
 * helpers wrap small sample objects into the nested text that the service sends, and the reports
 * are read back from the calls that the demo phone records. Fake timers drive the tests of plays,
 * so the durations in the events can be stated exactly.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { VideoFeed } from "@/word/model/video_feed";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  // Starting the phone may itself record calls, so the list is emptied to leave just those of the
  // test.
  phone.calls.length = 0;
});
afterEach(() => void vi.useRealTimers());

interface Event {
  event: string;
  extJsonStr: string;
}

/** What was reported, without what is added to every event. */
const events = () =>
  phone.calls
    .filter(({ method }) => method === "onEventV3")
    .map(({ args }) => args as Event)
    .map(({ event, extJsonStr }) => ({ event, facts: JSON.parse(extJsonStr) as object }));
const eventNames = () => events().map(({ event }) => event);

const film = { video_id: "feed-rain", width: 540, height: 960, duration: 9 };
const user = { info: { name: "Anna", avatar_url: "anna.svg", origin_user_id: 7 } };
const word = { vocabulary: "rain", question: "2", options: [{ text: "雨" }, { text: "雪" }] };
const daily = { id: 5, right_answer: 1, options: [{ text: "雪" }, { text: "雨" }] };

/**
 * The data comes last in the spread, so a test can replace the video or the user.
 */
function itemOf(data: object, rest: object = { id: 71 }): VideoFeed {
  return VideoFeed.fromJson(JSON.stringify({ ...rest, raw_data: { video: film, user, ...data } }));
}

/**
 * Each value becomes a JSON text inside the outer JSON, which is why a copied question has to deal
 * with escaped quotes.
 */
const withData = (qz_data: Record<string, object>) => {
  const texts = Object.entries(qz_data).map(([key, value]) => [key, JSON.stringify(value)]);
  return itemOf({ service_info: { qz_data: Object.fromEntries(texts) } });
};

test("an item of each kind is read", () => {
  expect(itemOf({ title: "Rain" })).toMatchObject({
    gid: "71",
    title: "Rain",
    authorName: "Anna",
    originUserId: "7",
    videoId: "feed-rain",
    ratio: 960 / 540,
    duration: 9000,
  });
  // With service_info present the user is not read, hence no author here although the sample holds
  // one.
  const card = withData({ ezf_word: word });
  expect(card).toMatchObject({ authorName: undefined, videoId: "feed-rain" });
  expect(card.wordItem).toMatchObject({ vocabulary: "rain", gid: "71", showVideo: true });
  // Both kinds of word are sent, and the daily one wins; the word item then holds the very same
  // answer object.
  const question = withData({ daily_word: daily, ezf_word: word });
  expect(question.dailyWord).toMatchObject({ id: "5", answer: { text: "雨", index: 1 } });
  expect(question.wordItem?.answer).toBe(question.dailyWord?.answer);
  const course = { id: 12, name: "Coffee" };
  const teacher = { name: "Leo", avatar_url: "leo.svg" };
  expect(withData({ course, lesson: { id: 1201 }, teacher })).toMatchObject({
    title: "Coffee",
    courseId: "12",
    lessonId: "1201",
    authorName: "Leo",
  });
});

test("a damaged item keeps what stands before the damage", () => {
  expect(VideoFeed.fromJson("{").gid).toBeUndefined();
  // A card must be an object, so the empty list throws; the gid was read before that and remains.
  expect(withData({ ezf_word: [] })).toMatchObject({ gid: "71", wordItem: undefined });
  // right_answer counts from 0, so 2 points past the two options.
  expect(withData({ daily_word: { ...daily, right_answer: 2 } })).toMatchObject({ gid: "71" });
});

test("a word that is asked again is a question, also after it was stored", () => {
  const copy = withData({ ezf_word: word }).copyAQuestion();
  expect(copy).toMatchObject({ isCopy: true, gid: "71" });
  expect(copy.wordItem).toMatchObject({ question: "1", showVideo: false });
  // The stored text is read anew, which shows that the change was made there and not just in the
  // parsed card.
  expect(VideoFeed.fromJson(copy.content).wordItem?.question).toBe("1");
});

test.each([
  [undefined, "0"],
  [9999, "9999"],
  [10_000, "1.0w"],
  [25_000, "2.5w"],
])("%s likes are shown as %s", (count, text) => {
  expect(itemOf({ action: { digg_count: count } }).getCountShowText()).toBe(text);
});

test("a play is reported once, with how much of it was watched", () => {
  vi.useFakeTimers();
  const item = withData({ ezf_word: word });
  const controller = { value: { position: 4500, duration: 9000 } as never };
  expect(item.reportVideoPlay({ match: false })).toBe(false);
  expect(item.reportVideoPlay({ match: true, type: "prev" })).toBe(true);
  expect(item.reportVideoPlay({ match: true })).toBe(false);
  // One show is reported at the start and one after 60 seconds; the 61st second falls before the
  // third.
  vi.advanceTimersByTime(61_000);
  item.reportVideoOver({ controller });
  item.reportVideoOver({ controller });
  // Two more minutes bring no further show, because the end of the play has cancelled the timer.
  vi.advanceTimersByTime(120_000);
  expect(eventNames()).toEqual(["video_play", "client_show", "client_show", "video_over"]);
  expect(events()[2]?.facts).toMatchObject({ group_id: 71, duration: 60_000 });
  const over = {
    type: "prev",
    duration: 61_000,
    percent: 50,
    play_count: 0.5,
    video_from: "Tivvo",
  };
  expect(events()[3]?.facts).toMatchObject(over);

  item.reportVideoPlay({ match: true });
  item.onCompleted();
  item.onCompleted();
  item.reportVideoOver({ controller });
  // Two full runs end the play of a word, so the half that the controller still shows is left out:
  // 2, not 2.5.
  expect(events().at(-1)?.facts).toMatchObject({ percent: 100, play_count: 2 });
});

test("a pushed daily word is a push until it has been watched", () => {
  vi.useFakeTimers();
  const item = withData({ daily_word: daily });
  // A play is refused while showVideo is false, so the flag is set to let the loop report.
  if (item.wordItem) item.wordItem.showVideo = true;
  item.pushed = true;
  // After 300 ms the item still counts as pushed; the 600 ms play starts as a push and then clears
  // the mark, so the third is "next".
  for (const time of [300, 600, 100]) {
    item.reportVideoPlay({ match: true });
    vi.advanceTimersByTime(time);
    item.reportVideoOver({ controller: undefined });
  }
  const plays = events().filter(({ event }) => event === "video_play");
  expect(plays.map(({ facts }) => "type" in facts && facts.type)).toEqual(["push", "push", "next"]);

  // Leaving before a start sends nothing, and the second start is ignored while the first is open,
  // so the last two events are one impression and one leave.
  item.reportDailyWordLeave();
  item.reportDailyWordStart(true);
  item.reportDailyWordStart(false);
  item.onCompleted();
  item.reportDailyWordLeave();
  const [seen, left] = events().slice(-2);
  expect(seen).toMatchObject({ event: "daily_word_impr", facts: { type: "prev" } });
  expect(left).toMatchObject({ event: "daily_word_leave", facts: { is_finish: "yes" } });
});
