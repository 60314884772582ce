/*
 * Checks the scholarship cards when requests fail. Each test sets the demo phone's answers, opens
 * the wallet at its scholarship view, and then lets the network or the service recover while the
 * page stays open. The cards must change by themselves, without being opened anew.
 */
import { expect, test } from "vitest";
import { ChatPlanManager } from "@/chat/manager/chat_plan_manager";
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
  // The 0 stands for a packet already received and the 1 for one still to be had. So the words
  // card will say so once this answer gets through, while the review card keeps its button.
  const data = { has_learn_red_packet: 0, has_review_red_packet: 1 };
  phone.respond("GET /qz_pay/v1/study_plan_red_packet", { body: { code: 0, data } });
  const { screen } = await showHome();
  // Cut before the page opens, so that its first request fails and the cards start with nothing
  // received.
  phone.network("none");
  void openPage(pages.BalancePage({ viewType: BalanceViewType.scholarship, enterFrom: "test" }));
  await expect.poll(() => screen.textContent).toContain("去复习");
  expect(screen.textContent).not.toContain("今日已领取");
  buttonOf(screen, "去复习").click();
  await expect.poll(() => screen.textContent).toContain("网络请求失败");
  phone.network("wifi");
  await expect.poll(() => screen.textContent).toContain("今日已领取");
});

test("a plan is offered only to whom the service says that she has none, and a lost answer is asked for again", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  // The first request is lost. The received text can then come only from the second answer, which
  // proves that the page asked again.
  const replies = [
    { status: 504 },
    { body: { code: 0, data: { has_learn_red_packet: 1, has_review_red_packet: 0 } } },
  ];
  phone.respond("GET /qz_pay/v1/study_plan_red_packet", () => replies.shift() ?? { status: 504 });
  phone.respond("POST /qz_study/v1/study_plan", { status: 500 });
  const { screen } = await showHome();
  const viewType = BalanceViewType.scholarship;
  void openPage(pages.BalancePage({ viewType, enterFrom: "test" }), { mayRepeat: true });
  await expect.poll(() => screen.textContent).toContain("今日已领取");
  // The plan's state is still unknown here, and unknown must not be taken for having none.
  expect(screen.textContent).not.toContain("制定计划");
  // A successful answer with a null plan is what makes the card offer one.
  phone.respond("GET /qz_study/v1/study_plan", { body: { code: 0, data: { study_plan: null } } });
  void ChatPlanManager.instance.getStudyPlan();
  await expect.poll(() => screen.textContent).toContain("制定计划");
});
