import { beforeEach, expect, onTestFinished, test } from "vitest";
import { userEvent } from "vitest/browser";
import { imagePickerChannel } from "@/channels/image_picker";
import { QZToast } from "@/common/component/toast";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { signIn } from "@/common/testing_learner";
import { homeKey } from "@/common/util/home_key";
import { openPage } from "@/common/util/push_page_route";
import { buttonOf, showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { files } from "@/toolkit/files";
import { drag } from "@/toolkit/testing_touch";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const account = UserAccountManager.instance;
const updatePath = "/qz_user/v1/update_profile";
const uploadRoute = "POST /qz_user/v1/upload_image";
let phone: Phone;
let screen: HTMLElement;
let closed: boolean;

const text = () => screen.textContent;
const updates = () => phone.requests.filter(({ path }) => path === updatePath);
const photos = () => [...screen.querySelectorAll<HTMLElement>('[aria-label$="张照片"]')];
const field = (name: string) =>
  screen.querySelector<HTMLInputElement | HTMLTextAreaElement>(
    `:is(input, textarea)[aria-label="${name}"]`,
  )!;

async function tap(name: string): Promise<void> {
  await expect.poll(() => buttonOf(screen, name)).toBeTruthy();
  buttonOf(screen, name).click();
}

async function addPhoto(path: string): Promise<void> {
  await files.writeText(path, '<svg xmlns="http://www.w3.org/2000/svg" width="4" height="4"/>');
  phone.answer(imagePickerChannel.name, "pickImageUsingSystemPicker", path);
  phone.answer("platform", "permissionStatus", "granted");
  const { length } = photos();
  await tap("添加照片");
  await tap("从相册选取");
  await expect.poll(() => photos().length).toBe(length + 1);
}

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  await account.logout();
  await signIn();
  ({ screen } = await showHome());
  await openProfile();
});

async function openProfile(): Promise<void> {
  closed = false;
  const page = pages.ProfilePage({ enterFrom: "mine" });
  void openPage(page, { mayRepeat: true }).then(() => (closed = true));
  await expect.poll(() => field("昵称")?.value).toBeTruthy();
}

test("only what was changed is saved, and the page closes", async () => {
  await addPhoto("/picked/new.svg");
  await userEvent.fill(field("个性签名"), "每天一点点");
  await tap("提交");
  await expect.poll(text).toContain("修改成功");
  await expect.poll(() => closed).toBe(true);
  const [update] = updates();
  expect(Object.keys(update?.body as object).sort()).toEqual(["pictures", "scene", "signature"]);
  expect(account.user?.signature).toBe("每天一点点");
  expect(account.user?.pictures?.at(-1)?.url).toMatch(/^http/);
});

test("a photo that cannot be uploaded stops the saving, and the next attempt sends it again", async () => {
  phone.respond(uploadRoute, { status: 500 });
  await addPhoto("/picked/lost.svg");
  await tap("提交");
  await expect.poll(text).toContain("上传失败");
  expect(updates()).toHaveLength(0);
  phone.responses.delete(uploadRoute);
  await expect.poll(text).not.toContain("上传失败");
  await tap("提交");
  await expect.poll(() => updates().length).toBe(1);
});

test("what is being typed stays when the profile comes anew, and leaving it is asked about", async () => {
  await userEvent.fill(field("昵称"), "小");
  await account.getUserProfile();
  await expect.poll(() => field("昵称").value).toBe("小");
  await tap("返回");
  await expect.poll(text).toContain("是否放弃修改");
  await tap("继续修改");
  await expect.poll(text).not.toContain("是否放弃修改");
  expect(closed).toBe(false);
  await tap("返回");
  await tap("离开");
  await expect.poll(() => closed).toBe(true);
});

test("a field that was not typed in shows what the service has meanwhile", async () => {
  const rename = (nickname: string) =>
    account.updateUser(account.user?.copyWith({ nickname }) ?? null, { store: false });
  await account.getUserProfile();
  await rename("一个比十五个字还要长的昵称是不会全部显示的");
  await expect.poll(() => field("昵称").value).toBe("一个比十五个字还要长的昵称是不");
  await rename("小麦");
  await expect.poll(() => field("昵称").value).toBe("小麦");
});

test("what has been saved may be left at once", async () => {
  const { shortShowDuration } = QZToast;
  // By itself the page would close soon, too.
  QZToast.shortShowDuration = 60_000;
  onTestFinished(() => {
    QZToast.shortShowDuration = shortShowDuration;
    QZToast.dismissHud();
  });
  await addPhoto("/picked/kept.svg");
  await tap("提交");
  await expect.poll(text).toContain("修改成功");
  await tap("返回");
  await expect.poll(() => closed).toBe(true);
  expect(text()).not.toContain("是否放弃修改");
});

test("without its other photos the album is saved as empty", async () => {
  const pictures = [`${location.origin}/old.svg`];
  await account.updateUserProfile({ pictures, forChange: true });
  await expect.poll(() => photos().length).toBe(2);
  await tap("第2张照片");
  await tap("删除");
  await expect.poll(() => photos().length).toBe(1);
  await tap("提交");
  await expect.poll(() => updates().length).toBe(2);
  expect(updates()[1]?.body).toEqual({ pictures: "[]", scene: "0" });
});

test("while a save is under way the page neither asks nor closes", async () => {
  const release = phone.hold(`POST ${updatePath}`);
  await userEvent.fill(field("个性签名"), "每天一点点");
  await tap("提交");
  await expect.poll(() => updates().length).toBe(1);
  await homeKey.context?.navigator.maybePop();
  expect(text()).not.toContain("是否放弃修改");
  expect(closed).toBe(false);
  release();
  await expect.poll(() => closed).toBe(true);
});

test("what one learner saves does not reach the next, nor end her busy sign", async () => {
  const release = phone.hold(uploadRoute);
  await addPhoto("/picked/hers.svg");
  await tap("提交");
  await account.logout();
  await signIn("13900001111");
  QZToast.showProgressHud("hers");
  release();
  await wait(300);
  expect(text()).toContain("hers");
  expect(updates()).toHaveLength(0);
});

test("a photo that is held follows the finger to another place", async () => {
  // They go out at once, in any order.
  phone.respond(uploadRoute, ({ body }) => {
    const { image } = body as { image: { data: string } };
    return { body: { code: 0, data: { url: location.origin + image.data } } };
  });
  await addPhoto("/picked/one.svg");
  await addPhoto("/picked/two.svg");
  const [from, to] = ["第3张照片", "第2张照片"].map((name) => {
    const { left, top, width, height } = buttonOf(screen, name).getBoundingClientRect();
    return [left + width / 2, top + height / 2] as const;
  });
  // The sheet in which the photo was chosen still closes.
  const reached = () => document.elementFromPoint(...from!)?.closest(".album");
  await expect.poll(reached).toBeTruthy();
  const isInHand = () => expect.poll(() => screen.querySelector(".in-hand")).toBeTruthy();
  await drag(from!, to!, { press: isInHand });
  await tap("提交");
  await expect.poll(() => updates().length).toBe(1);
  expect(JSON.stringify(updates()[0]?.body)).toMatch(/two.*one/);
});
