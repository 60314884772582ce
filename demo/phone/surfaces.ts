import type { Surface } from "@/toolkit/channel";

/** A view of the phone's own, made anew for every place. */
interface SurfaceView {
  element: HTMLElement;
  close(): void;
}

/** What the phone can show inside the app. */
export class Surfaces {
  /** Players' pictures by their textures' ids, and cameras by the types of their views. */
  readonly textures = new Map<number | string, HTMLElement>();
  readonly views = new Map<string, (args: unknown) => SurfaceView>();
  private readonly places = new Map<number | string, HTMLElement[]>();

  fill(place: HTMLElement, surface: Surface): () => void {
    if ("texture" in surface) return this.showTexture(place, surface.texture);
    const view = this.views.get(surface.viewType)?.(surface.args);
    if (!view) return this.showTexture(place, surface.viewType);
    put(view.element, place);
    return () => {
      view.element.remove();
      view.close();
    };
  }

  /** An element stands in one place at a time: the latest, then again in the one before. */
  private showTexture(place: HTMLElement, id: number | string): () => void {
    const element = this.textures.get(id);
    if (!element) throw new Error(`The phone has no picture "${id}"`);
    put(element, place);
    this.places.set(id, [...(this.places.get(id) ?? []), place]);
    return () => {
      const left = (this.places.get(id) ?? []).filter((other) => other !== place);
      this.places.set(id, left);
      if (element.parentElement !== place) return;
      const previous = left.at(-1);
      if (previous) put(element, previous);
      else element.remove();
    };
  }
}

function put(element: HTMLElement, place: HTMLElement): void {
  Object.assign(element.style, { position: "absolute", inset: "0", width: "100%", height: "100%" });
  place.append(element);
  element.dispatchEvent(new Event("placed"));
}
