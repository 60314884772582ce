/** The buttons that close what lies over the app, the latest last. */
let closeButtons: HTMLElement[] = [];

export function showOverApp(
  screen: HTMLElement,
  element: HTMLElement,
  closeButton: HTMLElement,
): void {
  // Tests may have the app's screen nowhere in the page.
  (screen.parentElement ?? document.body).append(element);
  closeButtons = [...closeButtons.filter((button) => button.isConnected), closeButton];
}

/** Answers false when nothing lies over the app. */
export function closeOverApp(): boolean {
  const button = closeButtons.findLast(({ isConnected }) => isConnected);
  button?.click();
  return button !== undefined;
}
