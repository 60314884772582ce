/*
 * Drives the one `GameProgressManager` against a simulated phone whose service answers are set per
 * test. Before each test the phone starts afresh and serves topics 1 to 9 as neighbours; a test
 * then sets the answer for the topic to go on with and calls the manager as the app would.
 * Neighbours load in the background after a call returns, so the topic list and the toasts are
 * polled, while the current topic can mostly be checked at once.
 */
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { GameProgressManager } from "@/chat/manager/game_progress_manager";
import { ChatTopic } from "@/chat/model/chat_topic";
import { learnerStore, setLearner } from "@/common/util/learner";
import { showHome } from "@/main/testing_home";
import { Completer } from "@/toolkit/completer";
import type { Phone } from "../../../demo/phone/host";
import { startPhone } from "../../../demo/phone/phone";

const games = GameProgressManager.instance;
const ids = () => games.topicList.map(({ id }) => id).join();
let phone: Phone;

const locked = 1;
const open = 2;
const topicOf = (id: number, more = {}) => ({
  ...{ id: String(id), name_cn: `主题${id}`, star: 0, status: open, category_id: "1" },
  ...more,
});

/** Topics 1 to 9. */
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  for (const [end, step] of [
    ["last", -1],
    ["next", 1],
  ] as const) {
    phone.respond(`GET /api/v1/game/topic/${end}`, ({ query }) => {
      // The id is that of the outermost loaded topic. After 9 comes 10, and before 1 comes 0: both
      // answer null, which the manager takes as the end of the topics.
      const id = Number(query.topic_id) + step;
      return { body: { code: 0, data: id > 0 && id < 10 ? topicOf(id) : null } };
    });
  }
});

const answerWith = (data: object) =>
  phone.respond("GET /api/v1/game/process", { body: { code: 0, data } });

test("a topic that was picked stays when the one to go on with comes late", async () => {
  // Holds the answer back until the pick is made. The pick starts a new turn, so the late topic 2
  // finds its own turn outdated and is dropped.
  const held = new Completer();
  phone.respond("GET /api/v1/game/process", async () => {
    await held.promise;
    return { body: { code: 0, data: { topic: topicOf(2) } } };
  });
  const loading = games.getGameProgress();
  const picked = ChatTopic.fromJsonNew(topicOf(7));
  if (picked) games.changeCurrentTopic(picked);
  held.complete();
  await loading;
  expect(games.topic?.id).toBe("7");
  // A picked topic starts a new list by itself and asks for two neighbours on each side: 7 grows
  // to 5 to 9.
  await expect.poll(ids).toBe("5,6,7,8,9");
});

test("a silent service is not waited for endlessly, and its late answer still counts", async () => {
  // Only the timeouts are faked. They also advance with real time, so that the rest of the phone's
  // work does not stall.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"], shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  const held = new Completer();
  phone.respond("GET /api/v1/game/process", async () => {
    await held.promise;
    return { body: { code: 0, data: { topic: topicOf(8) } } };
  });
  const loading = games.getGameProgress();
  await vi.advanceTimersByTimeAsync(25_000);
  expect(games.isAsking.value).toBe(true);
  // Makes 31 seconds in all, just past the 30 that the manager shows itself as asking. The turn is
  // still the same, so topic 8 is accepted afterwards.
  await vi.advanceTimersByTimeAsync(6000);
  expect(games.isAsking.value).toBe(false);
  held.complete();
  await loading;
  expect(games.topic?.id).toBe("8");
});

test("two stars open the next topic, one does not", async () => {
  const { screen } = await showHome();
  const next_topic = topicOf(5, { status: locked });
  answerWith({ topic: topicOf(4, { star: 1 }), next_topic });
  await games.getGameProgress();
  games.gotoNextTopic();
  await expect.poll(() => screen.textContent).toContain("挑战2星成功后解锁下一关");
  expect(games.topic?.id).toBe("4");
  if (games.topic) games.topic.star = 2;
  // The second star unlocks topic 5 within this same call, so no answer has to be awaited before
  // the check.
  games.gotoNextTopic();
  expect([games.topic?.id, games.topic?.lock]).toEqual(["5", false]);
});

test("quick steps to the end of the topics load each neighbour once", async () => {
  const { screen } = await showHome();
  answerWith({ topic: topicOf(6), last_topic: topicOf(5), next_topic: topicOf(7) });
  await games.getGameProgress();
  if (games.topic) games.topic.star = 2;
  games.gotoNextTopic();
  // Topics 5, 6 and 7 get one more on each side, and the step to 7 asks for another at the end.
  // Both requests for the end share one loop, which brings 8 and then 9.
  await expect.poll(ids).toBe("4,5,6,7,8,9");
  games.gotoNextTopic();
  games.gotoNextTopic();
  expect(games.topic?.id).toBe("9");
  // Taps again on each poll, because a tap is silently ignored while a request is still running.
  // The toast comes only once the null after 9 has been noted.
  await expect.poll(() => (games.gotoNextTopic(), screen.textContent)).toContain("当前是最后一关");
  expect(ids()).toBe("4,5,6,7,8,9");
});

test("a neighbour that could not be had is no end: the next tap goes on to it", async () => {
  const { screen } = await showHome();
  answerWith({ topic: topicOf(6, { star: 2 }) });
  const path = "GET /api/v1/game/topic/next";
  phone.respond(path, { status: 500 });
  await games.getGameProgress();
  await expect.poll(ids).toContain("5,6");
  games.gotoNextTopic();
  await expect.poll(() => screen.textContent).toContain("网络请求错误");
  // An answer that is no complete topic counts as a failure, not as the end, so the next tap may
  // ask again.
  phone.respond(path, { body: { code: 0, data: { id: "7" } } });
  games.gotoNextTopic();
  await expect.poll(() => screen.textContent).toContain("返回数据异常");
  expect(games.topic?.id).toBe("6");
  phone.respond(path, { body: { code: 0, data: topicOf(7) } });
  games.gotoNextTopic();
  await expect.poll(() => games.topic?.id).toBe("7");
});

test("a kept topic that the service has withdrawn gives way to the one to go on with", async () => {
  setLearner("anna");
  await (await learnerStore()).setString("cache_topic_id", "3");
  // A refusal ends the tries at once and yields no topic, which leads on to the usual request.
  // Without any answer at all, the manager would stay as it is.
  phone.respond("GET /api/v1/game/topic/mget", { body: { code: 1010, msg: "没有这个主题" } });
  answerWith({ topic: topicOf(6) });
  await games.getGameProgressWhenAppLaunch();
  expect(games.topic?.id).toBe("6");
});
