/*
 * Draws a phone in the page and changes its look as platform, orientation, bars and keyboard
 * change. The app fills `screen`, and the status bar, the insets probe and the keyboard are its
 * siblings in the display. Most looks are classes on the outermost element, while sizes are
 * measured from the page whenever they are asked for, so nothing has to be kept in step with the
 * styles.
 */
import { css } from "@/toolkit/color";
import type { Insets, Orientation, SystemBars } from "@/toolkit/platform_channel";
import { showClock } from "./clock";
import { showHomeScreen } from "./home_screen";
import type { Phone } from "./host";
import { drawKeyboard } from "./keyboard";
import { part } from "./part";
import "./phone.css";

const signal = `
<svg width="34" height="12" viewBox="0 0 34 12" fill="currentColor" aria-hidden="true">
  <path d="M0 8.5h2V11H0zM3.5 6h2v5h-2zM7 3.5h2V11H7zM10.5 1h2v10h-2z"/>
  <rect x="17.5" y="2" width="13" height="8" rx="2" fill="none" stroke="currentColor"/>
  <path d="M19 3.5h8v5h-8zM31.5 4.5h1.2v3h-1.2z"/>
</svg>`;

/** The phone around the app: a whole one on a wide window, only the screen on a narrow one. */
export class Frame {
  readonly screen = part("phone-app");
  private readonly insetsProbe = part("phone-insets");
  private readonly statusBar = part("phone-status");
  private readonly navigationBar = part("phone-navigation");
  private readonly display = part("phone-display");
  private readonly phone: HTMLElement;
  private keyboard: HTMLElement | undefined;

  constructor() {
    const time = document.createElement("time");
    // Setting `innerHTML` throws away what the bar holds, so the clock is put in afterwards.
    this.statusBar.innerHTML = signal;
    this.statusBar.prepend(time);
    showClock(time, { hour: "2-digit", minute: "2-digit" });

    this.display.append(this.screen, this.statusBar, this.insetsProbe);
    this.phone = part("phone", part("phone-body", this.display, this.navigationBar));
    document.body.append(this.phone);
  }

  get insets(): Insets {
    // Computed paddings are texts such as "24px", of which `parseFloat` keeps 24. The probe has to
    // be in the document, as a detached element has no computed values.
    const { paddingTop, paddingRight, paddingBottom, paddingLeft } = getComputedStyle(
      this.insetsProbe,
    );
    return {
      top: parseFloat(paddingTop),
      right: parseFloat(paddingRight),
      bottom: parseFloat(paddingBottom),
      left: parseFloat(paddingLeft),
    };
  }

  /**
   * The browser's own keyboard takes its room from the visible part of the page only. Safari makes
   * `innerHeight` smaller as well.
   */
  get browserKeyboardHeight(): number {
    if (!visualViewport) return 0;
    // Multiplying by the scale keeps a zoom from passing for a keyboard: zoomed twice, a page of
    // 800 pixels shows 400, and 400 times 2 leaves a height of 0. Unzoomed with 500 visible, the
    // keyboard takes 300.
    const visible = visualViewport.height * visualViewport.scale;
    return Math.max(0, Math.floor(this.phone.clientHeight - visible));
  }

  showKeyboard(height: number): void {
    // The old keyboard goes first, so there is at most one, and a height of 0 leaves none.
    this.keyboard?.remove();
    this.keyboard = height > 0 ? drawKeyboard(height) : undefined;
    if (this.keyboard) this.display.append(this.keyboard);
  }

  setPlatform(platform: Phone["platform"]): void {
    this.phone.classList.toggle("ios", platform === "ios");
  }

  turn(orientation: Orientation): void {
    this.phone.classList.toggle("landscape", orientation !== "portraitUp");
  }

  setSystemBars({ statusBarColor, statusBarIcons, navigationBarColor }: SystemBars): void {
    // A field left out keeps the earlier look. Colors are compared with `undefined` so that a
    // falsy one still counts.
    if (statusBarColor !== undefined) this.statusBar.style.background = css(statusBarColor);
    if (statusBarIcons) this.statusBar.classList.toggle("light", statusBarIcons === "light");
    if (navigationBarColor !== undefined) {
      this.navigationBar.style.background = css(navigationBarColor);
    }
  }

  /** Until the app's icon is tapped. */
  async showHome(): Promise<void> {
    this.phone.classList.add("home");
    await showHomeScreen(this.screen);
    this.phone.classList.remove("home");
  }
}
