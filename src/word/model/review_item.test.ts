/*
 * Checks how a line of a dialogue and a single word, which arrive under different field names,
 * both become a WordSentence, and which values fill the gaps. Lists of missed words get a table of
 * their own, because a damaged one must not cost the sentence its text.
 */
import { expect, test } from "vitest";
import { WordSentence } from "@/word/model/review_item";

test("a sentence of a dialogue is read, whichever way its topic's id comes", () => {
  const json = {
    English: "Hi there",
    Chinese: "你好",
    Duration: 3200,
    UnfamiliarWordIndexes: [1],
    Vid: "v1",
    Score: 80,
    AudioId: "a1",
    Role: "A",
    TopicId: 12,
    Index: 4,
  };
  const sentence = WordSentence.fromJson(json);
  expect(sentence).toMatchObject({
    eng: "Hi there",
    ch: "你好",
    duration: 3200,
    wordIndex: [1],
    standardAudio: "v1",
    score: 80,
    myAudio: "a1",
    role: "A",
    topicId: "12",
    sentenceIndex: 4,
    basicExplains: [],
  });
  expect(`${sentence}`).toBe("Hi there");
});

// A missing list gives an empty one, as nothing was missed. A value that is no list, or a list
// with one unreadable place, gives undefined instead, so the two cases stay distinct.
test.each([
  [undefined, []],
  [null, []],
  [
    [0, 2],
    [0, 2],
  ],
  ["0", undefined],
  [[0, "x"], undefined],
])("the missed words %o are read as %o, and the sentence stays", (indexes, expected) => {
  const sentence = WordSentence.fromJson({ English: "Hi", UnfamiliarWordIndexes: indexes });
  expect(sentence?.eng).toBe("Hi");
  expect(sentence?.wordIndex).toEqual(expected);
});

test("a word has five seconds to be read, and its meanings when there are any", () => {
  const json = { vocabulary: "apple", audio_id: "a2", phonetic: "ˈæpl" };
  const word = WordSentence.fromWord(json);
  expect(word).toMatchObject({
    eng: "apple",
    duration: 5000,
    standardAudio: "a2",
    phonetic: "ˈæpl",
    ch: undefined,
    basicExplains: undefined,
  });
  const explained = WordSentence.fromWord({ ...json, basic_explains: ["n. 苹果"] });
  expect(explained?.basicExplains).toEqual(["n. 苹果"]);
});
