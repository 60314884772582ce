import type { Phone } from "./host";

/** Tells the app what happens to the browser's window. */
export function followBrowser(phone: Phone): void {
  document.addEventListener("visibilitychange", () => {
    if (document.hidden) {
      phone.lifecycle("inactive");
      phone.lifecycle("paused");
    } else {
      phone.lifecycle("resumed");
    }
  });
  addEventListener("keydown", (event) => {
    if (event.key === "Escape" && !event.isComposing && !event.repeat) void phone.back();
  });
  addEventListener("resize", () => phone.tellScreen());
  visualViewport?.addEventListener("resize", () => phone.tellScreen());
}
