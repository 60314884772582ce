/** Tests may have the app's screen nowhere in the page. */
export function showOverApp(screen: HTMLElement, element: HTMLElement): void {
  (screen.parentElement ?? document.body).append(element);
}
