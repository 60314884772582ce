import { expect, test } from "vitest";
import { pageRouteObserver } from "@/common/util/global_route_aware";
import { openPage } from "@/common/util/push_page_route";
import { showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { PageRoute } from "@/toolkit/route";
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

test("who comes back from practising finds what she has practised", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const answer = (topics: string[]) => {
    const Topics = topics.map((name) => ({ TId: name, NameCh: name }));
    phone.respond("GET /qz_study/v1/study_topic", { body: { code: 0, data: { Topics } } });
    const Status = { "-1": topics.length };
    phone.respond("GET /qz_study/v1/study_topic/count", { body: { code: 0, data: { Status } } });
  };
  answer(["点咖啡"]);
  const { screen, navigator } = await showHome([pageRouteObserver]);
  void openPage(pages.PracticedTopicsPage({ initStatus: -1 }));
  await expect.poll(() => screen.textContent).toContain("点咖啡");
  const call = new PageRoute({ builder: () => "call" });
  void navigator.push(call);
  await expect.poll(() => screen.textContent).toContain("call");
  answer(["问路", "点咖啡"]);
  call.close();
  await expect.poll(() => screen.textContent).toMatch(/问路.*点咖啡/);
  await expect.poll(() => screen.textContent).toContain("已练习 2 个对话");
});
