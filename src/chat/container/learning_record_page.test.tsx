import { afterEach, beforeAll, expect, test } from "vitest";
import { LearningRecordPage } from "@/chat/container/learning_record_page";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { buttonOf, showHome } from "@/main/testing_home";
import { Completer } from "@/toolkit/completer";
import { showApp } from "@/toolkit/testing";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const account = UserAccountManager.instance;
let phone: Phone;

beforeAll(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  account.initUserAccount();
  await account.loginWithAuthCode("+86", "13800138000", "1234", "test");
});

afterEach(() => phone.responses.clear());

async function showRecords(): Promise<HTMLElement> {
  await showHome();
  return (await showApp(<LearningRecordPage enterFrom="mine_tab" />)).screen;
}

test("who has practised is not told to begin when her records cannot be counted", async () => {
  phone.respond("GET /qz_study/v1/study_topic/count", { status: 500 });
  const screen = await showRecords();
  await expect.poll(() => screen.textContent).toContain("练过的对话8");
  expect(screen.textContent).not.toContain("还没开始学习");
});

test("without a network the records are not said to be missing, and come once there is one", async () => {
  phone.network("none");
  const screen = await showRecords();
  await expect.poll(() => screen.textContent).toContain("网络不可用，点击屏幕重试");
  expect(screen.textContent).not.toMatch(/暂无|还没/);
  phone.network("wifi");
  await expect.poll(() => screen.textContent).toContain("练过的对话8");
  expect(screen.textContent).not.toContain("网络不可用");
});

test("a late answer from before does not undo what has come since", async () => {
  const held = new Completer();
  let asked = 0;
  phone.respond("GET /qz_study/v1/study_topic", async (_, real) => {
    if (++asked > 2) return real();
    await held.promise;
    return { body: { code: 0, data: { Topics: [], total: 0 } } };
  });
  const screen = await showRecords();
  await expect.poll(() => asked).toBe(2);
  phone.network("mobile");
  await expect.poll(() => screen.textContent).toContain("打电话订位");
  held.complete();
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(screen.textContent).toContain("打电话订位");
});

test("the words that fail to load cost only their own section", async () => {
  phone.respond("GET /qz_study/v1/word", { status: 500 });
  const screen = await showRecords();
  await expect.poll(() => screen.textContent).toContain("待改进句子60");
  await expect.poll(() => screen.textContent).not.toContain("待改进单词");
  expect(buttonOf(screen, "复习句子")).toBeTruthy();
  expect(screen.textContent).not.toContain("复习单词");
});
