/*
 * Drives the keyboard mixin with made-up screen states and collects what a minimal page is told.
 * The page records each call, so the lists show the order and also that no call came twice.
 */
import { expect, test } from "vitest";
import { KeyboardObserver } from "@/common/component/keyboard_observer";
import { setScreenState } from "@/toolkit/screen";
import { State } from "@/toolkit/state";
import { showApp } from "@/toolkit/testing";

test("a page hears of the keyboard when it comes and when it goes", async () => {
  const changes: boolean[] = [];
  class Page extends KeyboardObserver(State) {
    onKeyboardVisibilityChange(visible: boolean): void {
      changes.push(visible);
    }
    protected build() {
      return "page";
    }
  }
  await showApp(<Page />);
  const padding = { top: 0, right: 0, bottom: 0, left: 0 };
  const show = (keyboardHeight: number) =>
    setScreenState({ padding, keyboardHeight, textScale: 1, accessibleNavigation: false });
  show(300);
  // Polled, because the mixin reports after a frame and not within `setScreenState`.
  await expect.poll(() => changes).toEqual([true]);
  show(0);
  await expect.poll(() => changes).toEqual([true, false]);
});
