/*
 * Plays the live quiz by calling service.fetch directly, with the service's clock moved to chosen
 * moments of one event. What is open, shown or paid follows from that clock, so standAt has to
 * come before the requests that depend on it. Before each test the phone is reset, the store
 * loaded and the next event picked. Real time runs on between the calls, so the chosen moments and
 * expected times leave some margin.
 */
import { beforeEach, expect, test } from "vitest";
import type { JsonMap } from "@/toolkit/json";
import { startPhone } from "../phone/phone";
import { accountHeader, accountOfPhone, accounts, ownPhoneNumber } from "./accounts";
import { HeroEvent } from "./hero_event";
import { nowMs, setClockAhead } from "./now";
import { service } from "./service";
import { store } from "./store";

const root = "https://api.mirelo.example/qz_word/v1";

let event: HeroEvent;
beforeEach(async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  await store.load();
  event = HeroEvent.nextAfter(nowMs());
});

/** Sets the service's clock. */
const standAt = (time: number) => setClockAhead(time - Date.now());

async function ask(learner: string, path: string, choice?: number) {
  const headers = { [accountHeader]: learner };
  // A choice makes this a POST with a form body, which the answer route parses; without one it is
  // a GET.
  const body = choice === undefined ? undefined : new URLSearchParams({ choice: String(choice) });
  const method = body ? "POST" : "GET";
  const reply = await service.fetch(new Request(`${root}/${path}`, { method, headers, body }));
  return (await reply.json()) as { code: number; data: JsonMap };
}

test("two players fare in one event as they answer, and who passes is paid once", async () => {
  const hero = accountOfPhone(ownPhoneNumber).id;
  const loser = accountOfPhone("13900139000").id;
  const about = `event/${event.id}`;
  const answer = async (learner: string, sequence: number, isRight: boolean) => {
    const right = event.questions[sequence - 1]!.answer;
    // The next option is a wrong one, and the remainder keeps it within the first three: 2 becomes
    // 0.
    const choice = isRight ? right : (right + 1) % 3;
    return (await ask(learner, `${about}/question/${sequence}/answer`, choice)).data;
  };
  const standing = async (learner: string) => (await ask(learner, `${about}/question`)).data;

  // Ten seconds ahead is before the two seconds in which questions are given out, so the list is
  // still empty.
  standAt(event.startTime - 10_000);
  const { events } = (await ask(hero, "event")).data as { events: JsonMap[] };
  expect(events.map(({ id }) => id)).toContain(event.id);
  expect(await standing(hero)).toMatchObject({ questions: [] });
  standAt(event.startTime - 1000);
  // One second before the start plus 20 seconds of review make 21,000. The precision of -3 allows
  // a difference of up to 500 ms.
  const lead = { history_wrong_questions: { total_display_time: expect.closeTo(21_000, -3) } };
  expect(await standing(hero)).toMatchObject({ cur_sequence: 0, ...lead });

  standAt(event.startOf(1) + 2000);
  expect(await answer(hero, 1, true)).toMatchObject({ is_pass: true, is_revival: false });
  const saved = { is_pass: true, is_revival: true, red_packets: null };
  expect(await answer(loser, 1, false)).toMatchObject(saved);
  // The right answer comes too late: the first verdict is kept and returned again, and no second
  // card is spent.
  expect(await answer(loser, 1, true)).toMatchObject(saved);
  // A learner begins with two cards, and the wrong answer has used one.
  expect((await ask(loser, "card_info")).data).toMatchObject({
    revival_card_info: { card_count: 1, invitation_code: expect.stringMatching(/^[\dA-F]{11}$/) },
  });

  standAt(event.startOf(2) + 2000);
  await answer(hero, 2, true);
  // One card is left, but an event allows a single revival. Dropping out brings a packet, even if
  // an empty one.
  const out = { is_pass: false, is_revival: false, red_packets: [expect.anything()] };
  expect(await answer(loser, 2, false)).toMatchObject(out);
  standAt(event.endOf(2) + 1000);
  expect(await standing(hero)).toMatchObject({ answer_info: { is_pre_passed: true } });
  expect(await standing(loser)).toMatchObject({ answer_info: { is_pre_passed: false } });

  for (const sequence of [3, 4, 5, 6, 7, 8]) {
    standAt(event.startOf(sequence) + 2000);
    expect(await answer(hero, sequence, true)).toMatchObject({ is_pass: true });
    // Who is out cannot get back in with right answers, and gets no further packet.
    const late = { is_pass: false, red_packets: null };
    expect(await answer(loser, sequence, true)).toMatchObject(late);
  }
  expect((await ask(hero, `${about}/reward`)).code).toBe(5088);
  const before = accounts.get(hero)!.scholarship;
  standAt(event.closingTime + 1000);
  const { reward } = (await ask(hero, `${about}/reward`)).data;
  // Asking twice must not pay twice, as the first payment is noted in the play.
  await ask(hero, `${about}/reward`);
  await ask(loser, `${about}/reward`);
  // Even the smallest pool, 66,600 fen, shared by 599 drawn players and this one leaves 111 each.
  expect(reward).toBeGreaterThan(100);
  expect(accounts.get(hero)!.scholarship).toBe(before + Number(reward));
  // A packet holds 99 fen at most, so more would mean that the loser had a share of the prize.
  expect(accounts.get(loser)!.scholarship).toBeLessThan(100);
  expect(await standing(hero)).toMatchObject({ cur_sequence: 8, answer_info: { is_pass: true } });
});

test("an answer counts only while its question is open", async () => {
  const path = `event/${event.id}/question/2/answer`;
  // The accepted case has to come last. Once a verdict is stored, the service repeats it even
  // after the question has closed, and the others would get 0 instead of 1010.
  for (const [time, code] of [
    [event.startOf(2) - 500, 1010],
    [event.startOf(3) + 500, 1010],
    [event.startOf(3) - 500, 0],
  ] as const) {
    standAt(time);
    expect((await ask("guest", path, 1)).code).toBe(code);
  }
});

test("a player can follow the whole event: counts add up, and most are out in the end", async () => {
  let fails = 0;
  for (const sequence of [1, 2, 3, 4, 5, 6, 7, 8]) {
    const path = `event/${event.id}/question/${sequence}/statistics`;
    standAt(event.endOf(sequence) - 2000);
    expect((await ask("", path)).code).toBe(1011);
    standAt(event.endOf(sequence));
    const { options, user_count, remain_time } = (await ask("", path)).data as {
      options: number[];
      user_count: { hero_cnt: number; fail_cnt: number };
      remain_time: number;
    };
    const players = options.reduce((sum, count) => sum + count, 0);
    // Those who chose an option now and those who were out before make up all players. With 400
    // players and 40 already out, the options add up to 360.
    expect(players + fails).toBe(user_count.hero_cnt + user_count.fail_cnt);
    // The next question starts 3000 ms after the end of this one, less the time the request takes.
    expect(remain_time).toBeGreaterThan(2000);
    fails = user_count.fail_cnt;
  }
  expect(fails).toBeGreaterThan(200);
});
