import { expect, test } from "vitest";
import { openPage } from "@/common/util/push_page_route";
import { showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { startPhone } from "../../../../demo/phone/phone";

test("the topic that was studied last is marked among the practised ones", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const topics = ["1", "2", "3"].map((TId) => ({ TId, NameCh: `主题${TId}`, Star: 2 }));
  phone.respond("GET /qz_study/v1/study_topic", { body: { code: 0, data: { Topics: topics } } });
  phone.respond("GET /qz_study/v1/category", {
    body: { code: 0, data: { RecentStudy: topics[1] } },
  });
  const { screen } = await showHome();
  void openPage(pages.PracticedTopicsPage({ initStatus: -1 }));
  await expect.poll(() => screen.textContent).toContain("主题3");
  await expect.poll(() => screen.textContent).toContain("最近学习主题2");
});
