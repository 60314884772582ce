import { expect, test } from "vitest";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { BalanceViewType } from "@/common/model/balance_view_type";
import { openPage } from "@/common/util/push_page_route";
import { showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { Completer } from "@/toolkit/completer";
import { PageRoute } from "@/toolkit/route";
import { wait } from "@/toolkit/timer";
import { startPhone } from "../../../demo/phone/phone";

test("a bill whose lesson cannot be had says so, and opens nothing over another page", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const { screen, navigator } = await showHome();
  await UserAccountManager.instance.loginWithAuthCode("+86", "13800138000", "1234", "test");
  void openPage(pages.BalanceDetailPage({ viewType: BalanceViewType.balance }));
  await expect.poll(() => screen.textContent).toContain("购买课时");
  const tapBill = () =>
    [...screen.querySelectorAll<HTMLElement>("[role=button]")]
      .find(({ textContent }) => textContent?.startsWith("购买课时"))
      ?.click();

  phone.network("none");
  // The page takes no taps while it slides in.
  await expect.poll(() => (tapBill(), screen.textContent)).toContain("网络请求失败");
  phone.network("wifi");

  const held = new Completer();
  phone.respond("GET /qz_course/v1/class", async (_, real) => {
    await held.promise;
    return real();
  });
  tapBill();
  void navigator.push(new PageRoute({ builder: () => "a call" }));
  await wait(100);
  held.complete();
  await wait(300);
  expect(navigator.routes).toHaveLength(3);
});
