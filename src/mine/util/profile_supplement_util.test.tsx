import { beforeEach, expect, test } from "vitest";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { Gender, User } from "@/common/model/user";
import { learnerStore, setLearner } from "@/common/util/learner";
import { checkNeedSupplement, supplementConfigFactory } from "@/mine/util/profile_supplement_util";
import { startPhone } from "../../../demo/phone/phone";

const birthday = new Date(1998, 7, 8);
const complete = { nickname: "小米", gender: Gender.girl, birthday, completeProfile: true };
const way = { enterFrom: "video_chat", fromVideoChat: false, fromLogin: false };

const check = (
  fields: ConstructorParameters<typeof User>[0],
  changes: Partial<typeof way> = {},
) => {
  UserAccountManager.instance.user = new User({ needExtraInfo: true, ...complete, ...fields });
  return checkNeedSupplement({ ...way, ...changes });
};

beforeEach(async () => {
  await startPhone({ frame: false });
  setLearner("anna");
  (await learnerStore()).clear();
});

test.each([
  ["video_chat_invite_link", "birthday nickname"],
  ["video_chat", "birthday nickname gender"],
  ["message", "nickname gender"],
  ["dialog_match", "birthday nickname gender"],
  ["spoken_English", "birthday nickname gender photo"],
  ["video_chat_share_button", "birthday"],
  ["report", ""],
  ["constructor", "nickname gender"],
])("who comes by %s is asked for: %s", async (enterFrom, steps) => {
  const config = await supplementConfigFactory({ ...way, enterFrom });
  expect(config.steps.join(" ")).toBe(steps);
});

test("after a sign-in only the speaking practice asks", async () => {
  const nameless = { nickname: "用户1234" };
  expect(await check(nameless, { enterFrom: "message" })).toBe(true);
  expect(await check(nameless, { enterFrom: "message", fromLogin: true })).toBe(false);
  expect(await check(nameless, { enterFrom: "spoken_English", fromLogin: true })).toBe(true);
});

test("calls ask for more with every match", async () => {
  const store = await learnerStore();
  const call = { fromVideoChat: true };
  const asks = async () => [
    await check({ nickname: "用户1234" }, call),
    await check({ gender: Gender.uncertain }, call),
  ];
  expect(await asks()).toEqual([false, false]);
  await store.setBool("has_video_chat", false);
  expect(await asks()).toEqual([true, false]);
  await store.setBool("has_video_chat", true);
  expect(await asks()).toEqual([true, true]);
});

test("a gender alone is no reason to stop somebody on the way to a call", async () => {
  expect(await check({ gender: Gender.uncertain })).toBe(false);
  expect(await check({ nickname: "用户1234" })).toBe(true);
});

test("without the service's wish only a missing birthday counts, and only for calls", async () => {
  const content = { needExtraInfo: false, nickname: "用户1234" };
  expect(await check(content)).toBe(false);
  expect(await check({ ...content, birthday: undefined })).toBe(true);
  expect(await check({ ...content, birthday: undefined }, { enterFrom: "mine" })).toBe(false);
});

test("minors are not asked on the way to a call", async () => {
  const child = new Date(new Date().getFullYear() - 10, 0, 1);
  expect(await check({ nickname: "用户1234", birthday: child })).toBe(false);
  expect(await check({ birthday: undefined, underage: true })).toBe(false);
  expect(await check({ birthday: undefined })).toBe(true);
});
