/*
 * Runs the learning record page against a simulated phone that answers its requests, and polls the
 * text on the screen until the page has settled. Each test bends the phone in its own way, with a
 * failing path, a lost network or an answer held back. The phone and the signed-in learner are
 * shared by all tests; between them only the responses are cleared, so a network set in one test
 * is not put back by afterEach.
 */
import { afterEach, beforeAll, expect, test } from "vitest";
import { LearningRecordPage } from "@/chat/container/learning_record_page";
import { signIn } from "@/common/testing_learner";
import { routeObserver } from "@/common/util/global_route_aware";
import { openPage } from "@/common/util/push_page_route";
import { buttonOf, showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { Completer } from "@/toolkit/completer";
import { showApp } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;

beforeAll(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  await signIn();
});

afterEach(() => phone.responses.clear());

/**
 * Shows the page directly. A test that needs a route above it opens the page with openPage
 * instead.
 */
async function showRecords(): Promise<HTMLElement> {
  await showHome();
  return (await showApp(<LearningRecordPage enterFrom="mine_tab" />)).screen;
}

test("who has practised is not told to begin when her records cannot be counted", async () => {
  // The list of dialogues still reports its total, so the heading shows the larger of 8 and 0.
  phone.respond("GET /qz_study/v1/study_topic/count", { status: 500 });
  const screen = await showRecords();
  await expect.poll(() => screen.textContent).toContain("练过的对话8");
  expect(screen.textContent).not.toContain("还没开始学习");
});

test("without a network the records are not said to be missing, and come once there is one", async () => {
  phone.network("none");
  const screen = await showRecords();
  await expect.poll(() => screen.textContent).toContain("网络不可用，点击屏幕重试");
  // These words begin the empty texts of both topic sections and the invitation to start.
  expect(screen.textContent).not.toMatch(/暂无|还没/);
  phone.network("wifi");
  await expect.poll(() => screen.textContent).toContain("练过的对话8");
  expect(screen.textContent).not.toContain("网络不可用");
});

test("a late answer from before does not undo what has come since", async () => {
  const held = new Completer();
  let asked = 0;
  phone.respond("GET /qz_study/v1/study_topic", async (_, real) => {
    // The first load asks twice, once for each topic section, and both answers are held. Later
    // requests get the real answer.
    if (++asked > 2) return real();
    await held.promise;
    return { body: { code: 0, data: { Topics: [], total: 0 } } };
  });
  const screen = await showRecords();
  await expect.poll(() => asked).toBe(2);
  phone.network("mobile");
  await expect.poll(() => screen.textContent).toContain("打电话订位");
  held.complete();
  // A change that must not happen cannot be polled for, so the late empty answers are given time
  // to arrive.
  await wait(100);
  expect(screen.textContent).toContain("打电话订位");
});

test("a request that fails costs only its own section, which comes by itself", async () => {
  // The returned function takes the failure away again.
  const words = phone.respond("GET /qz_study/v1/word", { status: 500 });
  const topics = phone.respond("GET /qz_study/v1/study_topic", { status: 500 });
  const screen = await showRecords();
  await expect.poll(() => screen.textContent).toContain("待改进句子60");
  // Three sections fail: the words and the two topic sections.
  await expect.poll(() => screen.textContent.match(/点击重试/g)).toHaveLength(3);
  expect(buttonOf(screen, "复习句子")).toBeTruthy();
  expect(screen.textContent).not.toContain("复习单词");
  words();
  topics();
  await expect.poll(() => screen.textContent).toContain("复习单词");
  await expect.poll(() => screen.textContent).toContain("打电话订位");
  expect(screen.textContent).not.toContain("点击重试");
});

test("the sentences' button keeps its place when the words come later", async () => {
  const release = phone.hold("GET /qz_study/v1/word");
  const screen = await showRecords();
  await expect.poll(() => screen.textContent).toContain("复习句子");
  const place = () => buttonOf(screen, "复习句子").getBoundingClientRect().left;
  const before = place();
  release();
  await expect.poll(() => screen.textContent).toContain("复习单词");
  expect(place()).toBe(before);
});

test("a list stays as it is under an open review, and comes anew when that closes", async () => {
  const { screen, navigator } = await showHome([routeObserver]);
  void openPage(pages.LearningRecordPage({ enterFrom: "mine_tab" }));
  await expect.poll(() => screen.textContent).toContain("复习句子");
  buttonOf(screen, "复习句子").click();
  await expect.poll(() => screen.textContent).toContain("第 1 句/共 60 句");
  // A function, so that each poll counts the requests made by then.
  const lists = () => phone.requests.filter(({ path }) => path === "/qz_study/v1/sentence").length;
  const before = lists();
  phone.network("mobile");
  await wait(300);
  expect(lists()).toBe(before);
  // Closing the review reaches didPopNext through the routeObserver given to showHome, and that
  // reloads the lists.
  navigator.pop();
  await expect.poll(lists).toBeGreaterThan(before);
});
