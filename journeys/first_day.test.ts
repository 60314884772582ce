import { expect, test } from "vitest";
import { openApp } from "./app";

test("a learner is led in on the first day, and known on the next", async () => {
  const page = await openApp({
    phoneSetup: (phone) => {
      phone.platform = "ios";
    },
  });
  await page.getByText("个人信息保护指引").waitFor();
  await page.getByText("我知道了").tap();

  await page.getByRole("tab", { name: "我的" }).tap();
  await page.getByText("登录", { exact: true }).filter({ visible: true }).tap();
  await page.getByText("其他手机号码登录").tap();
  await page.getByLabel("请输入手机号").pressSequentially("13900139001");
  await page.getByText("发送验证码").tap();
  await page.getByRole("checkbox").tap();
  await page.getByLabel("请输入验证码").pressSequentially("1234");

  await page.getByText("用户9001").filter({ visible: true }).tap();
  await page.getByLabel("昵称", { exact: true }).fill("小满");
  await page.getByText("女生", { exact: true }).first().tap();
  await page.getByLabel("添加照片").first().tap();
  const chooser = page.waitForEvent("filechooser");
  await page.getByText("从相册选取").tap();
  await (await chooser).setFiles("docs/app.png");
  await page.getByLabel("第1张照片").waitFor();
  await page.getByText("提交").tap();
  await page.getByText("确定", { exact: true }).tap();
  await page.getByText("修改成功").waitFor();
  await page.getByText("编辑个人信息").waitFor({ state: "detached" });

  await page.reload();
  await page.getByRole("tab", { name: "我的" }).tap();
  await page.getByText("小满").filter({ visible: true }).waitFor();
  expect(await page.getByText("个人信息保护指引").count()).toBe(0);
});
