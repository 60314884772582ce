import type { Phone } from "./host";

/** Tells the app what happens to the browser's window. */
export function followBrowser(phone: Phone): void {
  // Firefox would put the lists of a new start where the last one left them.
  history.scrollRestoration = "manual";
  document.addEventListener("visibilitychange", () => {
    if (document.hidden) {
      phone.lifecycle("inactive");
      phone.lifecycle("paused");
    } else {
      phone.lifecycle("resumed");
    }
  });
  addEventListener("keydown", (event) => {
    // Safari has ended a composition before it tells of the key that did it, whose code is 229.
    const isComposing = event.isComposing || event.keyCode === 229;
    if (event.key === "Escape" && !isComposing && !event.repeat) void phone.back();
  });
  addEventListener("resize", () => phone.tellScreen());
  visualViewport?.addEventListener("resize", () => phone.tellScreen());
  for (const change of ["resize", "scroll"]) {
    visualViewport?.addEventListener(change, undoPush);
  }
}

/** For the keyboard an iPhone pushes up the page, where the app makes room itself. */
function undoPush(): void {
  if (visualViewport?.scale === 1) scrollTo(0, 0);
}
