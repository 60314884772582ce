/**
 * Writes the time into an element and renews it at each full minute.
 */
export function showClock(element: HTMLElement, format: Intl.DateTimeFormatOptions): void {
  const text = new Intl.DateTimeFormat("zh-CN", { hourCycle: "h23", ...format });
  const show = () => {
    element.textContent = text.format(Date.now());
    // At 20 seconds past, this waits 40.
    setTimeout(show, 60_000 - (Date.now() % 60_000));
  };
  show();
}
