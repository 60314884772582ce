import { Live, type Reader } from "@/toolkit/live";
import type { Insets, ScreenState } from "@/toolkit/platform_channel";

export interface Size {
  width: number;
  height: number;
}

const sameFields = <T extends object>(a: T, b: T) =>
  Object.keys(a).every((key) => a[key as keyof T] === b[key as keyof T]);

const size = new Live<Size>({ width: 0, height: 0 }, sameFields);
const padding = new Live<Insets>({ top: 0, right: 0, bottom: 0, left: 0 }, sameFields);
const keyboardHeight = new Live(0);
const textScale = new Live(1);
const accessibleNavigation = new Live(false);

/** What a part of the app sees instead of the phone's own values. */
interface ScreenOverrides {
  padding?: Partial<Insets>;
  textScale?: number;
}

/**
 * The screen as a view sees it, in logical pixels. A view that reads a value while it is built is
 * built again when that value changes.
 */
export class Screen {
  constructor(
    private readonly overrides: ScreenOverrides = {},
    private readonly reader?: Reader,
  ) {}

  get size(): Size {
    return size.read(this.reader);
  }

  get width(): number {
    return this.size.width;
  }

  get height(): number {
    return this.size.height;
  }

  /** The room that the system's bars, the notch and the home indicator take. */
  get padding(): Insets {
    return { ...padding.read(this.reader), ...this.overrides.padding };
  }

  get keyboardHeight(): number {
    return keyboardHeight.read(this.reader);
  }

  get textScale(): number {
    return this.overrides.textScale ?? textScale.read(this.reader);
  }

  get accessibleNavigation(): boolean {
    return accessibleNavigation.read(this.reader);
  }

  get pixelRatio(): number {
    return window.devicePixelRatio;
  }

  with(overrides: ScreenOverrides): Screen {
    const insets = { ...this.overrides.padding, ...overrides.padding };
    return new Screen({ ...this.overrides, ...overrides, padding: insets }, this.reader);
  }

  readBy(reader: Reader): Screen {
    return new Screen(this.overrides, reader);
  }
}

export function setScreenSize(value: Size): void {
  size.value = value;
}

export function setScreenState(state: ScreenState): void {
  padding.value = state.padding;
  keyboardHeight.value = state.keyboardHeight;
  textScale.value = state.textScale;
  accessibleNavigation.value = state.accessibleNavigation;
}
