/*
 * Plays whole games of HeroGame on fake timers against a service made of plain functions. The
 * helper play starts a game, lets its questions arrive and returns it with the answer mock and a
 * log, told, of what went out through ports and view. Tests then move time with pass or until and
 * compare phase, index and log. A question runs 10 s and the next starts 13 s after it, so most
 * expected times are sums of these. The variables start and isConnected are shared with the
 * service functions, which makes the order of play and time steps matter.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import type { JsonMap } from "@/toolkit/json";
import { HeroGame } from "@/word/manager/hero_game";
import type { HeroGamePorts, HeroGameView } from "@/word/manager/hero_game_ports";
import { HeroEvent } from "@/word/model/hero_event";
import {
  HeroAnswerResponse,
  HeroAnswerStatistics,
  HeroQuestions,
  ResurrectionCardInfo,
} from "@/word/model/hero_question";
import type { HeroAnswerReply, HeroService } from "@/word/model/hero_service";
import { heroQuestionsJson } from "@/word/testing_hero_game";

const begin = 1_600_000_000_000;
/** When the first question of the latest game started. */
let start = begin;
/**
 * Read by the port at each call, so a test can cut the network in the middle of a game; beforeEach
 * restores it.
 */
let isConnected = true;
const next = { questionsLeft: 1, nextEventStartTime: undefined };
const right = { answer: 0, is_pass: true };
const wrong = { answer: 0, is_pass: false };
const revived = { answer: 0, is_pass: true, is_revival: true };
const comforted = { ...wrong, red_packets: [{ type: 0, amount: 50 }] };

// The faked Date starts at begin, which lets the tests write deadlines as begin plus a number of
// milliseconds.
beforeEach(() => {
  vi.useFakeTimers({ now: begin });
  isConnected = true;
});
afterEach(() => void vi.useRealTimers());

const verdict = (json: JsonMap): HeroAnswerReply => ({
  verdict: HeroAnswerResponse.fromJson(json, next),
  isFinal: true,
});
/** The request has failed. */
const lost: HeroAnswerReply = { verdict: "网络请求错误", isFinal: false };

/** The service runs on time: 10 s for each question and 3 s between them. */
function statisticsAt(sequence: number) {
  // The time left until the next question, with sequence counting from 1: asked at the close of
  // the first question, 10 s in, it gives 13,000 - 10,000 = 3000. It turns negative once that
  // start has passed.
  const remain_time = start + sequence * 13_000 - Date.now();
  // One hero fewer per question, so the number shown tells which statistics arrived: 299 after the
  // first question, 297 after the third.
  const user_count = { online_cnt: 480, hero_cnt: 300 - sequence, fail_cnt: 180 + sequence };
  const json = { options: [300, 20, 10], answer: 0, user_count, remain_time };
  return HeroAnswerStatistics.fromJson(json);
}

const statisticsWith = (remain_time: number) =>
  HeroAnswerStatistics.fromJson({ options: [], remain_time });

/** A game that has its questions, and all that it did. */
async function play(reply: JsonMap = {}, service: Partial<HeroService> = {}, now = Date.now) {
  // A second game in the same test starts later than begin, and statisticsAt has to count from its
  // own start.
  start = Date.now();
  const told: unknown[] = [];
  const tell = (name: string) => (value: unknown) => void told.push([name, value]);
  // Used unless the test passes an answer of its own in service; in that case the returned mock is
  // never called.
  const answer = vi.fn<HeroService["answer"]>(async () => verdict(right));
  const ports: HeroGamePorts = {
    now,
    // Goes through setTimeout, which is faked, so the steps of the game run exactly when a test
    // moves time.
    after: (time, run) => {
      const timer = setTimeout(run, time);
      return () => clearTimeout(timer);
    },
    service: {
      questions: async () =>
        HeroQuestions.fromJson({ ...heroQuestionsJson(), timestamp: Date.now(), ...reply }),
      answer,
      statistics: async ({ sequence }) => statisticsAt(sequence),
      online: async () => 500,
      reward: async () => 1250,
      cardInfo: async () => ResurrectionCardInfo.fromJson({ card_count: 2 }),
      ...service,
    },
    isConnected: () => isConnected,
    enterFrom: "mine",
    sound: tell("sound"),
    music: tell("music"),
    // Of the parameters only result is kept, so the log compares as short pairs, next to plain
    // strings such as "paid".
    report: (event, params) => void told.push([event, params.result]),
  };
  const view: HeroGameView = {
    changed() {},
    loaded() {},
    paid: () => void told.push("paid"),
    toast: tell("toast"),
    showResult: tell("result"),
    leave: () => void told.push("leave"),
  };
  const game = new HeroGame(new HeroEvent(7, begin), ports, view);
  onTestFinished(() => game.end());
  game.start();
  // Moves no time but lets pending promises settle, so the questions have been dealt with when a
  // test gets the game.
  await pass(0);
  return { game, answer, told };
}

const pass = (time: number) => vi.advanceTimersByTimeAsync(time);
/**
 * Takes a moment on the clock and not a span, so it holds however much time the steps before it
 * used.
 */
const until = (time: number) => pass(time - Date.now());

test("every question starts and ends with the service's clock, up to the prize", async () => {
  const { game, told } = await play();
  for (const index of [0, 1]) {
    const endsAt = begin + index * 13_000 + 10_000;
    expect(game).toMatchObject({ index, phase: "open", endsAt });
    game.select(0);
    await until(endsAt);
    expect(game.phase).toBe("revealed");
    // This leads to 12.5 s, where the card is turning. After 400 ms more the next question is
    // open, 100 ms ahead of 13 s, but its end stays at 23 s.
    await pass(2500);
    expect(game).toMatchObject({ phase: "flipping", index, heroes: 299 - index });
    await pass(400);
  }
  game.select(0);
  await until(begin + 36_000);
  expect(game.phase).toBe("closing");
  // After the last question the answer is held back for 3 s, until 39 s; the result follows 3.5 s
  // later, at 42.5 s.
  expect(game.current?.showAnswer).toBe(false);
  await pass(3000);
  expect(game.current?.showAnswer).toBe(true);
  await pass(3499);
  expect(told).not.toContainEqual(["result", expect.anything()]);
  await pass(1);
  expect(told.slice(-3)).toEqual([
    ["answer_question_result", "success"],
    "paid",
    ["result", { isPass: true, heroes: 297, reward: 1250 }],
  ]);
  // Another minute adds nothing to the log, so the result is told once and nothing runs on behind
  // it.
  await pass(60_000);
  expect(told.at(-1)).toEqual(["result", expect.anything()]);
  expect(game.leaveType).toBe("success");
});

test("a review fills the time before the first question; too short a time makes that one longer", async () => {
  const before = (total_display_time: number) => ({
    cur_sequence: 0,
    history_wrong_questions: { total_display_time, questions: [] },
  });
  const { game, told } = await play(before(20_000));
  expect(game).toMatchObject({ phase: "review", endsAt: begin + 20_000 });
  // The music stops 3 s before the review ends.
  await pass(17_000);
  expect(told.at(-1)).toEqual(["music", null]);
  await pass(3000);
  expect(game).toMatchObject({ phase: "open", index: 0, endsAt: begin + 30_000 });
  // This game starts at 20 s. Its 2.5 s are too short for a review and go to the first question,
  // which is open at once and ends at 20,000 + 2500 + 10,000 = 32,500.
  const short = await play(before(2500));
  expect(short.game).toMatchObject({ phase: "open", endsAt: begin + 32_500 });
});

test.each([
  { name: "right", reply: right, isWatching: false, cards: 2 },
  { name: "wrong", reply: wrong, isWatching: true, cards: 2 },
  { name: "saved by a card", reply: revived, isWatching: false, cards: 1 },
])("an answer that is $name counts, however late the verdict comes", async (row) => {
  // The delays put the verdict early in the question, shortly before its close at 10 s, and after
  // the close but before the next question.
  for (const delay of [200, 9500, 12_700]) {
    const answer = () =>
      new Promise<HeroAnswerReply>((resolve) => {
        setTimeout(() => resolve(verdict(row.reply)), delay);
      });
    const { game } = await play({}, { answer });
    game.select(1);
    await pass(12_950);
    expect(game).toMatchObject({ index: 1, isWatching: row.isWatching, cards: row.cards });
    // Compares the object itself, so the row has to use the constant revived and not a copy of it.
    expect(game.showRevival).toBe(row.reply === revived);
  }
});

test("an answer that finds no network is sent again, and only once to a service that has it", async () => {
  const { game, answer } = await play();
  answer.mockResolvedValueOnce(lost);
  answer.mockResolvedValueOnce(lost);
  game.select(2);
  game.select(0);
  await pass(9000);
  // The second tap changes nothing: all three requests carry the first choice, and after the
  // verdict of the third no more are sent.
  expect(answer.mock.calls.map(([{ choice }]) => choice)).toEqual([2, 2, 2]);
  expect(game).toMatchObject({ isWatching: false, current: { userSelect: 2, answerRight: true } });
});

test("an answer whose verdict gets lost is sent again while its question runs", async () => {
  const { game, answer, told } = await play();
  // A promise that never settles is a reply that got lost; only a limit on the waiting can bring
  // about the second request.
  answer.mockReturnValueOnce(new Promise(() => {}));
  game.select(0);
  await pass(9000);
  expect(answer).toHaveBeenCalledTimes(2);
  await pass(4000);
  expect(game).toMatchObject({ index: 1, isWatching: false });
  expect(told).toContainEqual(["hero_post_answer", "right"]);
});

test.each([
  { count: 3, failsAfter: 30_000, results: [] },
  { count: 3, failsAfter: 100, results: [] },
  {
    count: 1,
    failsAfter: 30_000,
    results: [["result", expect.objectContaining({ isPass: true })]],
  },
])("who has answered in time stays in, also when the network is then away: %o", async (row) => {
  const { count, failsAfter, results } = row;
  const { game, answer, told } = await play({ ...heroQuestionsJson({ count }) });
  answer.mockImplementationOnce(async () => {
    // The network goes once the request has left, so the service may have the answer already. That
    // is why the game keeps asking after the close.
    isConnected = false;
    await new Promise((resolve) => setTimeout(resolve, failsAfter));
    return lost;
  });
  // Until 20 s requests fail, then the verdict is to be had, 10 s after the first question's
  // close. By 23 s it has to have arrived.
  answer.mockImplementation(async () => (Date.now() < start + 20_000 ? lost : verdict(right)));
  const triesOfFirst = () => answer.mock.calls.filter(([{ sequence }]) => sequence === 1).length;
  game.select(0);
  await pass(23_000);
  expect(game.questions?.questions[0]?.answerRight).toBe(true);
  const tries = triesOfFirst();
  await pass(14_000);
  // With a verdict in hand the first question is not sent again in the 14 s that follow.
  expect(triesOfFirst()).toBe(tries);
  expect(told).not.toContainEqual(["toast", expect.anything()]);
  // Entries are pairs or plain strings; wrapping and flattening makes the first element the name
  // in both cases. At 37 s only the game with one question can have come to its result.
  expect(told.filter((each) => [each].flat()[0] === "result")).toEqual(results);
});

test("who gets no answer through until the next question starts only watches from there", async () => {
  // Without a network from the start no request can have reached the service, so nothing is left
  // to wait for once the next question starts.
  isConnected = false;
  const { game, told } = await play({}, { answer: async () => lost });
  game.select(0);
  await pass(12_999);
  expect(game.isWatching).toBe(false);
  await pass(1);
  expect(game.isWatching).toBe(true);
  expect(told).toContainEqual(["toast", "答题接口出错，进入观战模式"]);
  expect(told.flat().filter((each) => each === "net_error")).toHaveLength(1);

  // A refusal that is final needs no further try, so watching begins at once and not with the next
  // question.
  const refused = await play({}, { answer: async () => ({ verdict: "已结束", isFinal: true }) });
  refused.game.select(0);
  await pass(10);
  expect(refused.game.isWatching).toBe(true);
});

test("a question without an answer is lost", async () => {
  const { game, answer } = await play();
  answer.mockResolvedValue(verdict(wrong));
  await pass(13_000);
  // A question that closes without a tap is still sent, once, with the choice 100.
  expect(answer.mock.calls).toEqual([[expect.objectContaining({ choice: 100, sequence: 1 })]]);
  expect(game).toMatchObject({ index: 1, isWatching: true });
  // A watcher's tap marks the option and shows a tip for at most 2 s, but never becomes an answer:
  // userSelect stays undefined, and the number of requests stays at 1 to the end.
  game.select(1);
  expect(game).toMatchObject({
    tappedOption: 1,
    showWatchTip: true,
    current: { userSelect: undefined },
  });
  await pass(2000);
  expect(game).toMatchObject({ tappedOption: undefined, showWatchTip: false });
  await pass(30_000);
  expect(answer).toHaveBeenCalledTimes(1);
});

test("an app that has slept is where the event is, and what it missed is lost", async () => {
  const { game, answer, told } = await play({ ...heroQuestionsJson({ count: 8 }) });
  game.select(0);
  await pass(5000);
  const sounds = told.length;
  // Moves the clock to 41 s without firing timers, as a sleep does. The fourth question runs from
  // 39 s to 49 s, so the game has to land on index 3.
  vi.setSystemTime(begin + 3 * 13_000 + 2000);
  game.advance();
  await pass(400);
  expect(game).toMatchObject({ phase: "open", index: 3, endsAt: begin + 49_000, isWatching: true });
  expect(answer).toHaveBeenCalledTimes(1);
  // The steps slept through make no sound and report nothing afterwards.
  expect(told.slice(sounds)).toEqual([]);
});

test("the reply to an answer that was sent in time counts, and the result waits for it", async () => {
  const reply = (delay: number, value: HeroAnswerReply) => () =>
    new Promise<HeroAnswerReply>((resolve) => setTimeout(() => resolve(value), delay));
  const { game, answer, told } = await play({ ...heroQuestionsJson({ count: 2 }) });
  answer.mockImplementation(reply(15_000, verdict(right)));
  game.select(0);
  await until(begin + 15_500);
  expect(game).toMatchObject({ index: 1, phase: "open", isWatching: false });
  // Sent at 15.5 s with a reply after 15 s, so the verdict comes at 30.5 s. The result would be
  // due at 29.5 s, 6.5 s after the close at 23 s, and is held back by the verdict alone.
  game.select(0);
  await until(begin + 30_499);
  expect(answer).toHaveBeenLastCalledWith(expect.objectContaining({ sequence: 2 }));
  expect(told).not.toContainEqual(["result", expect.anything()]);
  await pass(1);
  expect(told.at(-1)).toEqual(["result", expect.objectContaining({ isPass: true })]);
  expect(told).not.toContainEqual(["toast", expect.anything()]);
});

test("after a sleep the service is asked what time it is, until it has answered", async () => {
  let slept = 0;
  const json = heroQuestionsJson({ count: 8 });
  const questions = vi.fn<HeroService["questions"]>(async () => HeroQuestions.fromJson(json));
  // The game's clock is the faked one plus slept, so it can jump while the timers know nothing of
  // it.
  const { game } = await play({}, { questions }, () => Date.now() + slept);
  await pass(5000);
  questions.mockResolvedValueOnce("网络请求错误");
  // The jump comes with the second reply, as if the service had only now told the time. At 900 ms
  // the game is still at the first question; 600 ms later its clock shows 45.5 s, within the
  // fourth.
  questions.mockImplementationOnce(async () => {
    slept = 3 * 13_000;
    return HeroQuestions.fromJson(json);
  });
  game.wake();
  await pass(900);
  expect(game.index).toBe(0);
  await pass(600);
  expect(game).toMatchObject({ phase: "open", index: 3, isWatching: true });
});

test("a result leaves out what cannot be had", async () => {
  const none = async () => "网络请求错误";
  const info = { is_pre_passed: true, is_cur_answered: true, user_answer: 0, is_pass: true };
  // A negative remain_time means that the question has closed, here the last of three.
  const end = { cur_sequence: 3, remain_time: -9000, answer_info: info };
  const { told } = await play(end, { statistics: none, reward: none });
  // The closing takes its usual 3 s up to the answer and 3.5 s up to the result; failed requests
  // leave their fields undefined and do not hold it up.
  await pass(6500);
  expect(told.at(-1)).toEqual(["result", { isPass: true, heroes: undefined, reward: undefined }]);
});

test.each([
  { remain: 300, endsAt: 20_300 },
  { remain: 2900, endsAt: 23_000 },
  { remain: 5000, endsAt: 25_000 },
])("the service can move the next question: $remain ms left", async ({ remain, endsAt }) => {
  const { game } = await play({}, { statistics: async () => statisticsWith(remain) });
  await pass(10_000);
  // Even a start only 300 ms away gets 500 ms here, since the turn to the next question takes time
  // of its own.
  await pass(Math.max(remain, 500));
  expect(game).toMatchObject({ index: 1, phase: "open", endsAt: begin + endsAt });
});

test("late statistics neither skip a question nor take the trip for a delay", async () => {
  const statistics = ({ sequence }: { sequence: number }) =>
    new Promise<HeroAnswerStatistics>((resolve) => {
      // Made when the request arrives and delivered 2.7 s later, so its remain_time of 3000 is old
      // by then. Counted from the arrival it would put the next start at 15.7 s and not at 13 s.
      const reply = statisticsAt(sequence);
      setTimeout(() => resolve(reply), 2700);
    });
  const { game } = await play({}, { statistics });
  await pass(12_600 + 450);
  expect(game).toMatchObject({ index: 1, phase: "open", endsAt: begin + 23_000 });
});

test("a red packet comes before the result, however long it stays closed", async () => {
  const { game, answer, told } = await play({ ...heroQuestionsJson({ count: 1 }) });
  answer.mockResolvedValue(verdict(comforted));
  game.select(1);
  // The packet appears at 16.5 s, when the result would otherwise be due, and the result then
  // waits for packetDone without a limit.
  await pass(10_000 + 6499);
  expect(game.redPackets).toEqual([]);
  await pass(1);
  expect(game.redPackets).toMatchObject([{ amount: 50 }]);
  await pass(60_000);
  expect(told).not.toContainEqual(["result", expect.anything()]);
  game.packetDone();
  await pass(0);
  expect(told.at(-1)).toEqual(["result", { isPass: false, heroes: 299, reward: 1250 }]);
  expect(game.leaveType).toBe("fail");
});

test("who comes late sees the question that runs, or the answer, or the end", async () => {
  // The service counts questions from 1 and the game from 0, so sequence 2 is index 1. Without
  // facts about earlier answers, who joins here only watches.
  const late = await play({ cur_sequence: 2, remain_time: 4000 });
  expect(late.game).toMatchObject({ index: 1, endsAt: begin + 4000, isWatching: true });
  const info = { is_pre_passed: true, is_cur_answered: true, user_answer: 0, is_pass: true };
  const statistics = async () => statisticsWith(2500);
  // The first question closed half a second ago and was answered, so the game starts at the
  // reveal; the statistics say when the next one opens.
  const revealed = { cur_sequence: 1, remain_time: -500, answer_info: info };
  const back = await play(revealed, { statistics });
  expect(back.game).toMatchObject({ phase: "revealed", isWatching: false });
  await pass(2500);
  expect(back.game).toMatchObject({ phase: "open", index: 1 });
  const end = await play({ cur_sequence: 3, remain_time: -9000, answer_info: info });
  expect(end.game.phase).toBe("closing");
  await pass(6500);
  expect(end.told.at(-1)).toEqual(["result", expect.objectContaining({ isPass: true })]);
});

test("a game that cannot be had is left, and one that was left does nothing more", async () => {
  const failed = await play({}, { questions: async () => "x" });
  // An error comes as a string in place of questions and leads to another toast than an empty list
  // does; the game is left in both cases.
  expect(failed.told).toEqual([["toast", "获取活动信息失败，请稍后重试"], "leave"]);
  expect((await play({ questions: [] })).told).toEqual([
    ["toast", "活动未开始，请稍后重试"],
    "leave",
  ]);
  const { game, told } = await play();
  game.select(0);
  // The answer has just been sent, so its verdict is still on the way when the game ends. Neither
  // that nor any later step may add to the log.
  game.end();
  const count = told.length;
  await pass(60_000);
  expect(told).toHaveLength(count);
});
