import { expect, test, vi } from "vitest";
import { openPage } from "@/common/util/push_page_route";
import { gotoClassOrChallengePageIfNeeded } from "@/course/util/tools";
import { showHome } from "@/main/testing_home";
import { PageRoute } from "@/toolkit/route";
import { startPhone } from "../../../demo/phone/phone";

vi.mock("@/common/util/push_page_route", { spy: true });

test.each([
  ["takes the place of an open one", "home", true],
  ["that a challenge leads to lies over an open one", "challenge_h5", false],
])("a lesson %s", async (_, enterFrom, replace) => {
  await startPhone({ frame: false });
  const { navigator } = await showHome();
  void navigator.push(new PageRoute({ name: "/ClassDetailPage", builder: () => "lesson" }));
  vi.mocked(openPage).mockResolvedValue(undefined);
  await gotoClassOrChallengePageIfNeeded("3", enterFrom, { isFree: true });
  expect(vi.mocked(openPage).mock.lastCall?.[1]).toMatchObject({ replace });
});
