/*
 * Opens the list of countries in the running app and runs a finger down its letters. It checks
 * that the list follows to its last countries, that a tap on a row answers the code, and that the
 * letter's bubble vanishes with the page even while the finger is down.
 */
import { expect, test } from "vitest";
import { homeKey } from "@/common/util/home_key";
import { openPage } from "@/common/util/push_page_route";
import { showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { drag, lift } from "@/toolkit/testing_touch";
import { startPhone } from "../../../demo/phone/phone";

async function open() {
  await startPhone({ frame: false });
  const { screen } = await showHome();
  const answer = openPage<string>(pages.AreaSelectPage({}), { mayRepeat: true });
  const letters = () => screen.querySelector("[aria-hidden]")?.getBoundingClientRect();
  // The page slides in.
  await expect.poll(() => letters()?.height && letters()?.right).toBe(screen.clientWidth);
  const { left, top, bottom } = letters() as DOMRect;
  // Starts and ends 4 pixels inside the strip, so the finger passes from the first letters to the
  // last without leaving it.
  const runOverLetters = (options?: { hold: boolean }) =>
    drag([left + 10, top + 4], [left + 10, bottom - 4], options);
  return { screen, answer, runOverLetters };
}

test("a finger on the letters leads to a country, and a tap answers its code", async () => {
  const { screen, answer, runOverLetters } = await open();
  await runOverLetters();
  const row = () =>
    [...screen.querySelectorAll<HTMLElement>("[role=button]")].find((each) =>
      each.textContent?.includes("赞比亚"),
    );
  await expect.poll(row).toBeTruthy();
  row()?.click();
  expect(await answer).toBe("+260");
});

test("the letter under the finger goes with the page", async () => {
  const { screen, answer, runOverLetters } = await open();
  await runOverLetters({ hold: true });
  const bubble = () => screen.querySelector("[src*=ic_bubble]");
  await expect.poll(bubble).not.toBeNull();
  // The finger is still down here, so no lift can be what removes the bubble.
  void homeKey.context?.navigator.maybePop();
  await answer;
  await expect.poll(bubble).toBeNull();
  // Ends the touch that was held, so that it does not reach into another test.
  await lift();
});
