/*
 * Checks how the pages around word books behave when the network or the service lets them down,
 * and when the learner switches books. The tests drive a simulated phone whose replies can be held
 * back, changed or made to fail. Since the pages load on their own time, expected texts are polled
 * for.
 */
import { beforeEach, expect, test } from "vitest";
import { openPage } from "@/common/util/push_page_route";
import { buttonOf, showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { openTab, startWords } from "@/word/testing_word_feed";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const noMistakes = "当前词书还没有错题";

let phone: Phone;
// Assigned anew before each test, so a network state, a held request or a changed reply is set on
// that test's own phone.
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await startWords(phone);
});

test("without a network the books are not there yet, and come with it", async () => {
  const { screen } = await showHome();
  // Off before the page opens, so that its first load is the one that fails. Nothing is tapped
  // afterwards: the return of the network alone has to bring the books.
  phone.network("none");
  void openPage(pages.WordBookPage({}), { mayRepeat: true });
  await expect.poll(() => screen.textContent).toContain("网络不可用");
  phone.network("wifi");
  await expect.poll(() => screen.textContent).toContain("日常生活高频词");
});

test("a book has no mistakes only once the service has said so", async () => {
  await openTab();
  const { screen } = await showHome();
  void openPage(pages.MistakesNotebookPage({}), { mayRepeat: true });
  await expect.poll(() => screen.textContent).toContain(noMistakes);
  // Held only after the first book has its answer, so the request left open is that of the second
  // book. Otherwise the check for the absent text would prove nothing.
  const release = phone.hold("GET /qz_user/v1/wrong_words_list");
  buttonOf(screen, "切换词书").click();
  await expect.poll(() => screen.textContent).toContain("出国旅行实用词");
  buttonOf(screen, "出国旅行实用词63 词").click();
  await expect.poll(() => screen.textContent).toContain("出国旅行 - 错题本");
  expect(screen.textContent).not.toContain(noMistakes);
  release();
  await expect.poll(() => screen.textContent).toContain(noMistakes);
});

test("a book is not counted by the words of the one before", async () => {
  await openTab();
  const { screen } = await showHome();
  const listPath = "GET /qz_user/v1/word_list";
  // The real reply goes through with one field replaced, so 47 can come from nowhere else.
  phone.respond(listPath, async (_, real) => {
    const reply = await real();
    const { data } = reply.body as { data: object };
    return { body: { code: 0, data: { ...data, has_learnt_total: 47 } } };
  });
  void openPage(pages.WordRecordListPage({}), { mayRepeat: true });
  await expect.poll(() => screen.textContent).toContain("已学 47");
  // From here the list request fails. The second book never gets a total, and a 47 still on the
  // page would be that of the first.
  phone.respond(listPath, { status: 500 });
  buttonOf(screen, "切换词书").click();
  await expect.poll(() => screen.textContent).toContain("出国旅行实用词");
  buttonOf(screen, "出国旅行实用词63 词").click();
  await expect.poll(() => screen.textContent).toContain("出国旅行 - 单词列表");
  // Not polled: the dash has to be there as soon as the new title is.
  expect(screen.textContent).toContain("已学 -");
});
