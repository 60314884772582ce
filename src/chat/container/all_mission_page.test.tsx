import { expect, test } from "vitest";
import { AllMissionManager } from "@/chat/manager/all_mission_manager";
import { GameProgressManager } from "@/chat/manager/game_progress_manager";
import { nobody, setLearner } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { openPage } from "@/common/util/push_page_route";
import { showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { startPhone } from "../../../demo/phone/phone";

const locked = 1;
const open = 2;
const names = ["美食", "出行"];

const topicOf = (id: number, more = {}) => ({
  ...{ id: String(id), name_cn: `主题${id}`, star: 0, status: open, category_id: "1" },
  ...{ top_category_name: names[Math.trunc(id / 10) - 1], ...more },
});

/** Each category has two topics; the learner has just passed the first one of all. */
async function showPassed(needGotoNextScene: boolean) {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const answer = (path: string, dataOf: (query: Record<string, string>) => unknown) =>
    phone.respond(`GET /api/v1/${path}`, ({ query }) => ({
      body: { code: 0, data: dataOf(query) },
    }));
  const passed = topicOf(10, { star: 2 });
  const next_topic = topicOf(11, { status: locked });
  answer("game/process", () => ({ topic: passed, next_topic }));
  answer("game/topic/last", () => null);
  answer("game/topic/next", () => null);
  answer("top_category/list", () => names.map((name) => ({ name })));
  answer("top_category/topic/list", ({ name = "" }) => [
    { name, topic_list: name === names[0] ? [passed, topicOf(11)] : [topicOf(20), topicOf(21)] },
  ]);
  await GameProgressManager.instance.getGameProgress();
  const { screen } = await showHome();
  void openPage(pages.AllMissionPage({ showUnlockEffect: true, needGotoNextScene }));
  await expect.poll(() => screen.textContent).toContain("主题10");
  return { screen, answer };
}

const titleOf = (screen: HTMLElement) =>
  screen.querySelector("[role=tab][aria-selected=true]")?.textContent;

test("a passed topic unlocks the next one, and its challenge is offered", async () => {
  const { screen } = await showPassed(false);
  expect(screen.textContent).toContain("待解锁");
  await expect.poll(() => screen.textContent).toContain("挑战1星");
  expect(screen.textContent).not.toContain("待解锁");
  expect(titleOf(screen)).toBe(names[0]);
});

test("after the last topic of a category the first one of the next is offered", async () => {
  const { screen } = await showPassed(true);
  await expect.poll(() => titleOf(screen)).toBe(names[1]);
  await expect.poll(() => screen.textContent).toContain("挑战1星");
});

test("who signs in over the topics finds them as she has left them", async () => {
  setLearner(nobody);
  const { screen, answer } = await showPassed(false);
  const topic_list = [topicOf(10, { star: 3 }), topicOf(11), topicOf(12)];
  answer("top_category/topic/list", () => [{ name: names[0], topic_list }]);
  setLearner("anna");
  NotificationCenter.instance.postNotificationWithName("loginStatusChange", { data: true });
  await expect.poll(() => screen.textContent).toContain("主题12");
});

test("recent topics are there while the categories cannot be had, which come by themselves", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const manager = AllMissionManager.instance;
  manager.categoryList = [];
  const recent = { body: { code: 0, data: [topicOf(10)] } };
  phone.respond("GET /api/v1/game/topic/recent", recent);
  await manager.getRecentTopics();
  const release = phone.respond("GET /api/v1/top_category/list", () => {
    release();
    return { status: 500 };
  });
  const { screen } = await showHome();
  void openPage(pages.AllMissionPage({}), { mayRepeat: true });
  await expect.poll(() => screen.textContent).toContain("主题10");
  expect(screen.textContent).not.toContain("网络不可用");
  await expect.poll(() => screen.querySelectorAll("[role=tab]").length).toBeGreaterThan(1);
  expect(screen.textContent).toContain("主题10");
});
