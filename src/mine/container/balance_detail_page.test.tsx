/*
 * Checks a tap on a bill whose lesson has to be looked up first. Without a network a toast must
 * tell of the failure; if the answer comes only after another page was pushed, nothing more may
 * open.
 */
import { expect, test } from "vitest";
import { BalanceViewType } from "@/common/model/balance_view_type";
import { signIn } from "@/common/testing_learner";
import { openPage } from "@/common/util/push_page_route";
import { showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { PageRoute } from "@/toolkit/route";
import { wait } from "@/toolkit/timer";
import { startPhone } from "../../../demo/phone/phone";

test("a bill whose lesson cannot be had says so, and opens nothing over another page", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const { screen, navigator } = await showHome();
  await signIn();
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

  // Holding the answer back makes sure that the other page is on top before the lookup ends.
  const release = phone.hold("GET /qz_course/v1/class");
  tapBill();
  void navigator.push(new PageRoute({ builder: () => "a call" }));
  await wait(100);
  release();
  // A page that must not open cannot be polled for, so the test gives it time to appear.
  await wait(300);
  // The home, the bills and the pushed page; a course page would be the fourth.
  expect(navigator.routes).toHaveLength(3);
});
