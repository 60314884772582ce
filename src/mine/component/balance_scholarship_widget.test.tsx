import { expect, test } from "vitest";
import { BalanceViewType } from "@/common/model/balance_view_type";
import { openPage } from "@/common/util/push_page_route";
import { buttonOf, showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { WordHeroManager } from "@/word/manager/word_hero_manager";
import { openTab, startWords } from "@/word/testing_word_feed";
import { startPhone } from "../../../demo/phone/phone";

test("without a network the wallet does not say that there is nothing to review, and with one it loads again", async () => {
  const phone = await startPhone({ frame: false });
  await startWords(phone);
  await openTab();
  await WordHeroManager.instance.fetchWordHeroEvents();
  const data = { has_learn_red_packet: 0, has_review_red_packet: 1 };
  phone.respond("GET /qz_pay/v1/study_plan_red_packet", { body: { code: 0, data } });
  const { screen } = await showHome();
  phone.network("none");
  void openPage(pages.BalancePage({ viewType: BalanceViewType.scholarship, enterFrom: "test" }));
  await expect.poll(() => screen.textContent).toContain("去复习");
  expect(screen.textContent).not.toContain("今日已领取");
  buttonOf(screen, "去复习").click();
  await expect.poll(() => screen.textContent).toContain("网络请求失败");
  phone.network("wifi");
  await expect.poll(() => screen.textContent).toContain("今日已领取");
});
