/*
 * Follows a daily word from its notification to the film that is left in wordTab.pushed, using the
 * demo service's own links and answers. It also covers ids and answers that yield no film, and a
 * tap made while the phone is offline.
 */
import { beforeEach, expect, test } from "vitest";
import { getVideoAndPlay } from "@/main/manager/daily_word_manager";
import { wordTab } from "@/word/manager/word_tab";
import { type Phone, startPhone } from "../../../demo/phone/phone";
import { dailyWordLink } from "../../../demo/service/words";

let phone: Phone;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  // wordTab outlives a test, so a film left by the previous one would hide a failure.
  wordTab.pushed = undefined;
});

test("the daily word of a notification shows its film, with a question of its own", async () => {
  await getVideoAndPlay(dailyWordLink().split("gid=")[1]);
  const { videoId, dailyWord, wordItem } = wordTab.pushed!;
  expect(videoId).toBeTruthy();
  expect(dailyWord?.question).toContain(wordItem?.vocabulary);
  expect(wordItem).toMatchObject({ showVideo: true, fromPush: true });
  expect(wordItem?.answer?.index).toBe(0);
});

test("a notification whose film is not to be had changes nothing", async () => {
  await getVideoAndPlay("");
  expect(phone.requests).toEqual([]);
  await getVideoAndPlay("7");
  const body = { code: 0, data: { 7: { content: '{"id": "7"}' } } };
  phone.respond("GET /qz_course/v1/stream_video", { body });
  await getVideoAndPlay("7");
  expect(wordTab.pushed).toBeUndefined();
  // The empty id asks nothing; the two calls with "7" ask once each, the second getting content
  // without a video id.
  expect(phone.requests).toHaveLength(2);
});

test("a daily word that was tapped without a network comes with it", async () => {
  phone.network("none");
  const shown = getVideoAndPlay(dailyWordLink().split("gid=")[1]);
  // Waits until the offline attempt has been made, so that the network returns after it and not
  // before.
  await expect.poll(() => phone.requests).toHaveLength(1);
  phone.network("wifi");
  await shown;
  expect(wordTab.pushed?.videoId).toBeTruthy();
});
