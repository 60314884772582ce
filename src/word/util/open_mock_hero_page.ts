import { QZToast } from "@/common/component/toast";
import { openPage } from "@/common/util/push_page_route";
import { pages } from "@/pages";
import { MockHeroEvent } from "@/word/util/hero_http_utils_mock";

let running: MockHeroEvent | undefined;

/** Starts a live quiz for one, in which testers can try everything. */
export function openHeroPageByMockData(): void {
  running = new MockHeroEvent();
  joinHeroPageByMockData();
}

/** Comes back to it, or comes late. */
export function joinHeroPageByMockData(): void {
  if (running) void openPage(pages.MockHeroPage({ service: running }));
  else QZToast.showToast("请先开始一场vuva活动！");
}
