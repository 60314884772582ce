/** Those that no touch has made ready yet. */
const fresh = new Set<HTMLVideoElement>();

function createElement(): HTMLVideoElement {
  const element = document.createElement("video");
  element.playsInline = true;
  fresh.add(element);
  return element;
}

const spare = Array.from({ length: 6 }, createElement);

document.addEventListener(
  "pointerup",
  () => {
    for (const element of fresh) {
      if (element.src) continue;
      element.load();
      fresh.delete(element);
    }
  },
  true,
);

/**
 * An element for films and sounds. Safari lets them begin by themselves only in one that a touch has
 * made ready, so each is used again and again.
 */
export function takeElement(): HTMLVideoElement {
  return spare.pop() ?? createElement();
}

export function giveBackElement(element: HTMLVideoElement): void {
  element.remove();
  element.removeAttribute("src");
  element.load();
  Object.assign(element, { muted: false, volume: 1 });
  spare.push(element);
}

/** Settled with the first of the events. */
export function firstOf(element: HTMLMediaElement, ...events: string[]): Promise<void> {
  return new Promise((resolve) => {
    const end = new AbortController();
    const settle = () => {
      end.abort();
      resolve();
    };
    for (const event of events) element.addEventListener(event, settle, { signal: end.signal });
  });
}
