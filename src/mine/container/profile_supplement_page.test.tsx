/*
 * Walks through the profile page as a learner would, against a simulated phone, and checks what is
 * sent, what the account holds afterwards and what is remembered after leaving. The tests share
 * `phone` and `screen`, which the setup assigns anew before each of them. The helpers read
 * `screen` when they are called, so a test that signs in somebody else has to assign it again from
 * showHome before it taps anything.
 */
import { beforeEach, expect, test } from "vitest";
import { userEvent } from "vitest/browser";
import { imagePickerChannel } from "@/channels/image_picker";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { Gender } from "@/common/model/user";
import { signIn } from "@/common/testing_learner";
import { learnerStore } from "@/common/util/learner";
import { openPage } from "@/common/util/push_page_route";
import { buttonOf, showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { files, join } from "@/toolkit/files";
import { Preferences } from "@/toolkit/preferences";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const account = UserAccountManager.instance;
const way = { enterFrom: "spoken_English", fromVideoChat: false, fromLogin: false };
const nameField = '[aria-label^="填写昵称"]';
let phone: Phone;
let screen: HTMLElement;

const text = () => screen.textContent;
const button = (name: string) => expect.poll(() => buttonOf(screen, name)).toBeTruthy();
const updates = () => phone.requests.filter(({ path }) => path === "/qz_user/v1/update_profile");

/**
 * Waits until the button exists and then looks it up again, so the click goes to the element that
 * is on the screen at that moment.
 */
async function tap(name: string): Promise<void> {
  await button(name);
  buttonOf(screen, name).click();
}

const choose = (name: string) => {
  const options = [...screen.querySelectorAll<HTMLElement>("[role=radio]")];
  options.find((option) => option.textContent === name)?.click();
};

/**
 * Returns a getter for the result of the page. The initial "open" tells a page that is still there
 * from one that was closed without a result, which gives undefined.
 */
async function open(): Promise<() => unknown> {
  let result: unknown = "open";
  const page = pages.ProfileSupplementPage(way);
  void openPage(page, { mayRepeat: true }).then((value) => (result = value));
  return () => result;
}

async function typeName(name: string): Promise<void> {
  await expect.poll(() => screen.querySelector(nameField)).toBeTruthy();
  await userEvent.fill(screen.querySelector(nameField)!, name);
}

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  await account.logout();
  (await Preferences.instance()).clear();
  await signIn("13900002222");
  ({ screen } = await showHome());
});

test("a new learner is led through all steps, and is not asked again", async () => {
  const { temporary } = await files.directories();
  const photo = join(temporary, "me.svg");
  await files.writeText(photo, '<svg xmlns="http://www.w3.org/2000/svg" width="4" height="4"/>');
  phone.answer(imagePickerChannel.name, "pickImageUsingSystemPicker", photo);
  phone.answer("platform", "permissionStatus", "granted");

  expect(account.user?.needExtraInfo).toBe(true);
  const result = await open();
  // The date picker opens by itself on the birthday step. Cancelling it leaves no date, so the
  // next tap has to be refused.
  await tap("取消");
  await tap("下一步");
  await expect.poll(text).toContain("请先填写生日");
  await tap("输入你的生日");
  await tap("确认");
  await expect.poll(text).toContain("1998/08/08");
  await tap("下一步");

  // Two blanks count as no nickname, because the page trims before it checks.
  await typeName("  ");
  await tap("下一步");
  await expect.poll(text).toContain("请先填写昵称");
  await typeName(" 小米 ");
  await tap("下一步");

  await expect.poll(text).toContain("你的性别");
  choose("男生");
  await tap("下一步");
  await expect.poll(text).toContain("已选性别: 男");
  // The question about the gender has been asked once by now, so the second choice must go on
  // without it.
  await tap("返回修改");
  choose("女生");
  await expect.poll(text).not.toContain("已选性别");
  await tap("下一步");

  await tap("添加本人真实照片");
  await tap("从相册选取");
  await button("更换照片");
  await tap("完成");
  await expect.poll(result).toBe(true);
  // Choosing 女生 also turns the preferred gender round, which is why "2" goes along with "1". The
  // blanks around the nickname are gone.
  expect(updates().at(-1)?.body).toMatchObject({
    nickname: "小米",
    gender: "2",
    prefer_gender: "1",
  });
  // Months count from zero, so 7 is August, as in 1998/08/08.
  expect(account.user).toMatchObject({
    nickname: "小米",
    gender: Gender.girl,
    birthday: new Date(1998, 7, 8),
    isDefaultAvatar: false,
    needExtraInfo: false,
  });
  // Once the profile is sent, no draft may be left in the store.
  const keys = (await learnerStore()).keys();
  expect(keys.filter((key) => key.startsWith("supplement_"))).toEqual([]);
});

test("whoever gives up finds the answers again, and nobody else does", async () => {
  const first = await open();
  await tap("确认");
  await expect.poll(text).toContain("1998/08/08");
  await tap("下一步");
  await typeName("小米");
  // On the second step 返回 only leads to the first one. There it asks, and 继续 keeps the page open.
  await tap("返回");
  await expect.poll(text).toContain("填写生日");
  await tap("返回");
  await tap("继续");
  expect(first()).toBe("open");
  await tap("返回");
  await tap("离开");
  await expect.poll(first).toBeUndefined();

  await open();
  // The picker opens again although a draft birthday exists, and has to be closed before the page
  // can be used.
  await tap("取消");
  await expect.poll(text).toContain("1998/08/08");
  await tap("下一步");
  await expect.poll(() => screen.querySelector<HTMLInputElement>(nameField)?.value).toBe("小米");

  // Drafts belong to a learner: the second one starts with an empty birthday, and the first one
  // finds hers again afterwards.
  await account.logout();
  await signIn("13900003333");
  ({ screen } = await showHome());
  await open();
  await tap("取消");
  await expect.poll(text).toContain("输入你的生日");

  await account.logout();
  await signIn("13900002222");
  ({ screen } = await showHome());
  await open();
  await tap("取消");
  await expect.poll(text).toContain("1998/08/08");
});

test("two quick taps do not skip a step, and a refusal keeps all answers", async () => {
  phone.respond("POST /qz_user/v1/update_profile", { body: { code: 1002, msg: "昵称已被占用" } });
  // With a gender and an avatar in place only birthday and nickname remain, so the nickname step
  // ends with 完成.
  await account.updateUser(
    account.user!.copyWith({ gender: Gender.girl, completeProfile: true, avatar: "x" }),
  );
  await open();
  await tap("确认");
  await expect.poll(text).toContain("1998/08/08");
  // Both clicks go to the button of the first page, which carries index 0, so both lead to index 1
  // and nothing is sent yet.
  const next = buttonOf(screen, "下一步");
  next.click();
  next.click();
  await typeName("小米");
  expect(updates()).toEqual([]);
  await tap("完成");
  await expect.poll(text).toContain("昵称已被占用");
  expect(screen.querySelector<HTMLInputElement>(nameField)?.value).toBe("小米");
});
