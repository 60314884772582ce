/*
 * Runs the service through its routes and checks readings, the dictionary, rewards and
 * friendships. A reply passes through dataOf, which expects code 0 before a test sees the data;
 * get and post build on it, and read posts a recording through post. The tests act as one and the
 * same account, so they compare with values read beforehand where earlier tests may have left
 * something. What the service pushes gathers in a list that is emptied before each test.
 */
import { beforeEach, expect, onTestFinished, test } from "vitest";
import { connectLine } from "./push";
import { recordingOf } from "./readings";
import { service } from "./service";

const headers = { "x-account": "12000001" };
let pushed: unknown[] = [];

beforeEach(() => {
  pushed = [];
  // Once the test has finished an idle line takes over, so a push that comes late adds nothing to
  // the list.
  connectLine({ push: (_kind, _account, content) => void pushed.push(content) });
  onTestFinished(() => connectLine({ push: () => {} }));
});

/** What the tests read of the replies. */
interface Data {
  audio_id: string;
  bonus_point: number;
  details: { date: number }[];
  friends: unknown[];
  is_liked: boolean;
  red_packets: unknown[];
  sentences: { English: string; TopicId: string; Index: number }[];
  total: number;
  users: { user_id: number }[];
  words: Record<string, { vocabulary: string }>;
}

async function dataOf(reply: Response | Promise<Response>): Promise<Data> {
  const { code, data } = (await (await reply).json()) as { code: number; data: Data };
  expect(code).toBe(0);
  return data;
}

const get = (path: string) => dataOf(service.request(path, { headers }));

function post(path: string, fields: Record<string, string | Blob>) {
  const body = new FormData();
  for (const [name, value] of Object.entries(fields)) body.append(name, value);
  return dataOf(service.request(path, { method: "POST", headers, body }, { form: body }));
}

/** Reads a sentence or a word aloud for so long. */
const read = (fields: Record<string, string>, time: number) =>
  post("/qz_course/v1/audio", {
    ...fields,
    ...{ start_ts: "0", end_ts: String(time), sequence: "1", end: "1" },
    chunk: new File(["sound"], "chunk"),
  });

test("what was read well leaves the lists to improve, what was missed comes first", async () => {
  const list = "/qz_study/v1/sentence";
  const { sentences, total } = await get(`${list}?count=1&offset=0`);
  const { English: sentence = "", TopicId = "", Index } = sentences[0] ?? {};
  // A sentence is read as type 3 together with its place in a topic; the word further down is read
  // as type 4 and has no place.
  const line = { type: "3", sentence, topic_id: TopicId, sentence_index: String(Index) };

  // Twenty seconds pass as a good reading, which takes the sentence off the list; the 300
  // milliseconds further down bring it back to the top.
  const { audio_id } = await read(line, 20_000);
  expect(new TextDecoder().decode(recordingOf(audio_id))).toBe("sound");
  const place = `topic_id=${TopicId}&sentence_index=${Index}`;
  expect(await get(`/qz_rtc/v1/audio_id?${place}`)).toEqual({ audio_id });
  // With count=0 no sentence comes back, so the total alone shows that one has left.
  expect(await get(`${list}?count=0`)).toMatchObject({ total: total - 1, sentences: [] });

  await read(line, 300);
  // The second reading must have an id of its own, so the first id may not occur in it.
  const missed = { TopicId, Index, AudioId: expect.not.stringMatching(audio_id) };
  const again = await get(`${list}?count=1&offset=0`);
  expect(again).toMatchObject({ total, sentences: [missed], has_more: true, offset: 1 });

  // Offset 99 gives the hundredth word. The later request covers offsets 97 to 101, so the word
  // would still be seen if it had stayed in its place.
  const { words } = await get("/qz_study/v1/word?count=1&offset=99");
  const word = words[0]?.vocabulary ?? "";
  await read({ type: "4", sentence: word }, 3000);
  const last = await get("/qz_study/v1/word?count=5&offset=97");
  expect(JSON.stringify(last)).not.toContain(`"${word}"`);
});

test("a word is found as it stands in a sentence, and explained by one if no book has it", async () => {
  const cardOf = async (word: string) => {
    const { words } = await get(`/qz_study/v1/dictionary?word=${encodeURIComponent(word)}`);
    return words[word];
  };
  // The capital and the question mark must go, and the plural must lead to the singular.
  expect(await cardOf("Tickets?")).toMatchObject({ vocabulary: "ticket", audio_id: "word-ticket" });
  const explained = { vocabulary: "oven", audio_id: "line-1102-4" };
  expect(await cardOf("oven.")).toMatchObject(explained);
  // Neither a book nor a sentence has this word, so the reply holds no entry for it.
  expect(await cardOf("xyzzy")).toBeUndefined();
});

test("a dialogue with somebody is paid once, and counts for the day's plan", async () => {
  const { bonus_point: before } = await get("/qz_pay/v1/balance");
  const end = {
    ...{ category: "1", room_id: "10001-1", score: "90", ignore_bonus_point: "0" },
    ...{ total_sentence: "3", sentence_without_subtitle: "1" },
  };
  await post("/qz_rtc/v1/start_conversation", { with_robot: "0" });
  const first = await post("/qz_rtc/v1/end_chat", end);
  // 25 for the lines, which the app has shown, and 5 for the day's first call.
  const shown = before + 25;
  const plan = { plan_chat_cnt: 3, today_cnt: 1, bonus_point: shown };
  // The call pays 30 while the plan shows only 25 more than before; the balance read further down
  // has the other 5 as well.
  expect(first).toMatchObject({ bonus_point: 30, pop_window_params: plan, red_packets: [] });
  expect(await post("/qz_rtc/v1/end_chat", { ...end, category: "0" })).toMatchObject({
    bonus_point: 0,
  });
  expect(await get("/qz_pay/v1/balance")).toMatchObject({ bonus_point: shown + 5 });

  // These are the second and third reports of category 1. The third brings the red packet, in line
  // with the plan's 3 chats and the chat_count below.
  await post("/qz_rtc/v1/end_chat", end);
  const { red_packets } = await post("/qz_rtc/v1/end_chat", end);
  expect(red_packets).toHaveLength(1);

  // The page of points tells of all that was earned today, under one heading.
  const { bonus_point: after } = await get("/qz_pay/v1/balance");
  const targets = [{ need_chat_count: "0" }, { need_chat_count: "0" }];
  expect(await get("/qz_rtc/v1/my_bonus_point")).toMatchObject({
    daily_info: { chat_count: "3", bonus_point: after - before, targets },
  });
  const { details } = await get("/qz_rtc/v1/my_bonus_point/detail?from=0&to=9999999999");
  const days = details.map(({ date }) => new Date(1000 * date).toDateString());
  // As many different days as entries means that no day has two headings, and the first must be
  // today.
  expect([days[0], new Set(days).size]).toEqual([new Date().toDateString(), days.length]);
});

test("a mutual like makes friends, who leave the deck", async () => {
  const { users } = await get("/qz_rtc/v1/user_list?count=30");
  const ids = users.map(({ user_id }) => String(user_id));
  const results = new Map<string, boolean>();
  for (const id of ids.slice(0, 3)) {
    const { is_liked } = await post("/qz_rtc/v1/like", { target_user_id: id });
    results.set(id, is_liked);
  }
  const friend = [...results].find(([, isMutual]) => isMutual)?.[0];
  // An array in toMatchObject must also have the same length, so exactly two messages are
  // expected.
  expect(pushed.flat()).toMatchObject([{ msgType: 20014 }, { msgType: 20014 }]);
  const { friends } = await get("/qz_rtc/v1/friend");
  expect(friends).toContainEqual({ user_id: Number(friend) });
  expect(JSON.stringify(await get("/qz_rtc/v1/user_list?count=30"))).not.toContain(`${friend}`);
});
