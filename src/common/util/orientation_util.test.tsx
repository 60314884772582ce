import { expect, test } from "vitest";
import { LandscapeRightModeMixin } from "@/common/util/orientation_util";
import { startPlatform } from "@/toolkit/app";
import { PageRoute } from "@/toolkit/route";
import { State } from "@/toolkit/state";
import { showApp } from "@/toolkit/testing";
import { startPhone } from "../../../demo/phone/phone";

test("a landscape page turns the phone, and back when it goes", async () => {
  const phone = await startPhone({ frame: false });
  class Film extends LandscapeRightModeMixin(State) {
    readonly isLandscapeRightMode = true;
    readonly shouldDispose = true;
    protected build() {
      return "film";
    }
  }
  const app = await showApp("home");
  await startPlatform(() => app);
  const turns = () =>
    phone.calls.filter(({ method }) => method === "setOrientation").map(({ args }) => args);
  void app.navigator.push(new PageRoute({ builder: () => <Film /> }));
  await expect.poll(turns).toHaveLength(1);
  app.navigator.pop();
  await expect.poll(turns).toHaveLength(2);
  expect(JSON.stringify(turns())).toMatch(/landscapeLeft.*portraitUp/);
});
