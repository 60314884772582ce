import { expect, test } from "vitest";
import { PopupWindow } from "@/common/component/popup_window";
import { homeKey } from "@/common/util/home_key";
import { State } from "@/toolkit/state";
import { nextFrame, showApp } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";

class Home extends State {
  protected build() {
    return <div id="anchor" style={{ position: "absolute", left: 380, top: 50 }} />;
  }
}

test("a popup stands beside its anchor, and only its own time ends it", async () => {
  const { screen } = await showApp(<Home viewKey={homeKey as never} />);
  const anchor = screen.querySelector("#anchor");
  if (!anchor) throw new Error("There is no anchor");
  const popup = (text: string) => <div id="popup">{text}</div>;
  const shown = () => screen.querySelector("#popup")?.textContent;

  PopupWindow.showPopupWindow(popup("A"), anchor, { offset: { x: -27, y: -5 }, duration: 600 });
  await nextFrame();
  const { left, top } = screen.querySelector("#popup")?.getBoundingClientRect() ?? {};
  expect([left, top]).toEqual([353, 45]);

  PopupWindow.showPopupWindow(popup("B"), anchor, { offset: { x: 0, y: 0 }, duration: 1500 });
  await wait(600);
  expect(shown()).toBe("B");
  await expect.poll(shown).toBeUndefined();
});
