import { expect, test } from "vitest";
import { LandscapeRightModeMixin } from "@/common/util/orientation_util";
import { startPlatform } from "@/toolkit/app";
import { PageRoute } from "@/toolkit/route";
import { State } from "@/toolkit/state";
import { showApp } from "@/toolkit/testing";
import { startPhone } from "../../../demo/phone/phone";

class Film extends LandscapeRightModeMixin(State) {
  readonly isLandscapeRightMode = true;
  readonly shouldDispose = true;
  protected build() {
    return "film";
  }
}

const showFilm = () => new PageRoute({ builder: () => <Film /> });

async function openHome() {
  const phone = await startPhone({ frame: false });
  const app = await showApp("home");
  await startPlatform(() => app);
  const turns = () =>
    phone.calls.filter(({ method }) => method === "setOrientation").map(({ args }) => args);
  return { app, turns };
}

test("a landscape page turns the phone, and back when it goes", async () => {
  const { app, turns } = await openHome();
  void app.navigator.push(showFilm());
  await expect.poll(turns).toHaveLength(1);
  app.navigator.pop();
  await expect.poll(turns).toHaveLength(2);
  expect(JSON.stringify(turns())).toMatch(/landscapeLeft.*portraitUp/);
});

test("a landscape page that takes the place of another one leaves the phone turned", async () => {
  const { app, turns } = await openHome();
  void app.navigator.push(showFilm());
  await expect.poll(turns).toHaveLength(1);
  void app.navigator.replace(showFilm());
  await expect.poll(() => app.screen.textContent).toBe("homefilmfilm");
  await expect.poll(() => app.screen.textContent).toBe("homefilm");
  expect(JSON.stringify(turns().at(-1))).toContain("landscapeLeft");
});
