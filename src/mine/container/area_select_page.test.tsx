import { expect, test } from "vitest";
import { openPage } from "@/common/util/push_page_route";
import { showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { drag } from "@/toolkit/testing_touch";
import { startPhone } from "../../../demo/phone/phone";

test("a finger on the letters leads to a country, and a tap answers its code", async () => {
  await startPhone({ frame: false });
  const { screen } = await showHome();
  const answer = openPage<string>(pages.AreaSelectPage({}));
  const letters = () => screen.querySelector("[aria-hidden]")?.getBoundingClientRect();
  // The page slides in.
  await expect.poll(() => letters()?.height && letters()?.right).toBe(screen.clientWidth);
  const { left, top, bottom } = letters() as DOMRect;
  await drag([left + 10, top + 4], [left + 10, bottom - 4]);
  const row = () =>
    [...screen.querySelectorAll<HTMLElement>("[role=button]")].find((each) =>
      each.textContent?.includes("赞比亚"),
    );
  await expect.poll(row).toBeTruthy();
  row()?.click();
  expect(await answer).toBe("+260");
});
