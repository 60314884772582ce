import { beforeEach, expect, test } from "vitest";
import { userEvent } from "vitest/browser";
import { QZToast } from "@/common/component/toast";
import { signIn } from "@/common/testing_learner";
import { homeKey } from "@/common/util/home_key";
import { openPage } from "@/common/util/push_page_route";
import { buttonOf, showHome } from "@/main/testing_home";
import { getIDCertAuthInfo } from "@/mine/util/cert_http_util";
import { pages } from "@/pages";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
let screen: HTMLElement;

const field = (label: string) =>
  screen.querySelector<HTMLInputElement>(`[aria-label="${label}"]`) as HTMLInputElement;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  ({ screen } = await showHome());
  await signIn();
});

test("nothing is sent before the learner agrees, and a refusal keeps what was typed", async () => {
  const page = pages.IDCertPage({ enterFrom: "test" });
  const result = openPage(page, { mayRepeat: true });
  await expect.poll(() => screen.textContent).toContain("实名信息授权");
  buttonOf(screen, "同意").click();
  await userEvent.fill(field("姓名"), "米粒");
  buttonOf(screen, "确定").click();
  await expect.poll(() => screen.textContent).toContain("请填写信息");

  await userEvent.fill(field("身份证号"), "11010519491231002A");
  buttonOf(screen, "确定").click();
  await expect.poll(() => screen.textContent).toContain("身份证号有误");
  expect(field("姓名").value).toBe("米粒");

  await userEvent.fill(field("身份证号"), "11010519491231002X");
  buttonOf(screen, "确定").click();
  expect(await result).toBe(true);
  expect(await getIDCertAuthInfo()).toMatchObject({ isCertified: true, identityName: "米粒" });
});

test("an identity that was taken counts, though the answer was lost", async () => {
  phone.respond("POST /qz_pay/v1/identity_auth", async (_, real) => {
    await real();
    return { status: 504 };
  });
  const result = openPage(pages.IDCertPage({ enterFrom: "test" }), { mayRepeat: true });
  await expect.poll(() => screen.textContent).toContain("实名信息授权");
  buttonOf(screen, "同意").click();
  await userEvent.fill(field("姓名"), "米粒");
  await userEvent.fill(field("身份证号"), "11010519491231002X");
  buttonOf(screen, "确定").click();
  expect(await result).toBe(true);
});

test("whoever leaves at once can go on using the app", async () => {
  const page = pages.IDCertPage({ enterFrom: "test" });
  const closed = openPage(page, { mayRepeat: true });
  await expect.poll(() => screen.textContent).toContain("实名信息授权");
  buttonOf(screen, "同意").click();
  await userEvent.fill(field("姓名"), "米粒");
  await userEvent.fill(field("身份证号"), "11010519491231002X");
  buttonOf(screen, "确定").click();
  await expect.poll(() => screen.textContent).toContain("认证成功");
  void homeKey.context?.navigator.maybePop();
  await closed;
  await expect.poll(() => QZToast.isVisible).toBe(false);
});

test("who does not agree leaves the page", async () => {
  const page = pages.IDCertPage({ enterFrom: "test" });
  const result = openPage(page, { mayRepeat: true });
  await expect.poll(() => screen.textContent).toContain("实名信息授权");
  buttonOf(screen, "取消").click();
  expect(await result).toBeUndefined();
});

test("the state is asked for four times before a failure is told", async () => {
  phone.requests.length = 0;
  phone.respond("GET /qz_pay/v1/cert_auth_status", { status: 500, body: {} });
  expect(await getIDCertAuthInfo()).toBe("网络请求错误");
  expect(phone.requests).toHaveLength(4);
});
