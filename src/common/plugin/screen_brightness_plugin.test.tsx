import { expect, test, vi } from "vitest";
import { ScreenBrightnessPlugin } from "@/common/plugin/screen_brightness_plugin";
import { currentRouteName } from "@/common/util/route_utils";
import { startPhone } from "../../../demo/phone/phone";

vi.mock("@/common/util/route_utils", { spy: true });

test("the screen stays on during a lesson, whoever asks to let it go off", async () => {
  const phone = await startPhone({ frame: false });
  const keepOn = (on: boolean) => ScreenBrightnessPlugin.instance.setScreenKeepOn(on);
  vi.mocked(currentRouteName).mockReturnValue("/ClassDetailPage");
  keepOn(true);
  keepOn(false);
  vi.mocked(currentRouteName).mockReturnValue("/");
  keepOn(false);
  expect(phone.calls.map(({ args }) => args)).toEqual([{ keepOn: true }, { keepOn: false }]);
});
