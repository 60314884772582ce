/**
 * Makes a div of the given class around the given children.
 */
export function part(className: string, ...children: HTMLElement[]): HTMLElement {
  const element = document.createElement("div");
  element.className = className;
  element.append(...children);
  return element;
}
