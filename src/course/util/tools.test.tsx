/*
 * Checks that opening a lesson while another one is open replaces it, or lies over it when a
 * challenge led there.
 */
import { expect, test } from "vitest";
import { gotoClassOrChallengePageIfNeeded } from "@/course/util/tools";
import { showHome } from "@/main/testing_home";
import { PageRoute } from "@/toolkit/route";
import { startPhone } from "../../../demo/phone/phone";

test.each([
  ["takes the place of an open one", "home", true],
  ["that a challenge leads to lies over an open one", "challenge_h5", false],
])("a lesson %s", async (_, enterFrom, isReplaced) => {
  await startPhone({ frame: false });
  const { navigator } = await showHome();
  // The route's name alone marks it as an open lesson, so a plain builder is enough.
  const open = new PageRoute({ name: "/ClassDetailPage", builder: () => "lesson" });
  void navigator.push(open);
  void gotoClassOrChallengePageIfNeeded("3", enterFrom, { isFree: true });
  await expect.poll(() => navigator.top).not.toBe(open);
  expect(navigator.routes.includes(open)).toBe(!isReplaced);
});
