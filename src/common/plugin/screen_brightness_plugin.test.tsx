/*
 * Follows requests for the screen light as far as the demo phone: a request to go dark is dropped
 * while the lesson route is on top and gets through once that route is popped.
 */
import { expect, test } from "vitest";
import { ScreenBrightnessPlugin } from "@/common/plugin/screen_brightness_plugin";
import { showHome } from "@/main/testing_home";
import { PageRoute } from "@/toolkit/route";
import { startPhone } from "../../../demo/phone/phone";

test("the screen stays on during a lesson, whoever asks to let it go off", async () => {
  const phone = await startPhone({ frame: false });
  const { navigator } = await showHome();
  const keepOn = (on: boolean) => ScreenBrightnessPlugin.instance.setScreenKeepOn(on);
  void navigator.push(new PageRoute({ name: "/ClassDetailPage", builder: () => "lesson" }));
  keepOn(true);
  keepOn(false);
  navigator.pop();
  keepOn(false);
  // Three requests make two calls: the first false was asked on /ClassDetailPage and ended inside
  // the plugin.
  const asked = phone.calls.filter(({ method }) => method === "setScreenKeepOn");
  expect(asked.map(({ args }) => args)).toEqual([{ keepOn: true }, { keepOn: false }]);
});
