/*
 * Builds the camera effects when the module loads and serves them by id. Stickers are SVG
 * drawings, while filters and beauty settings are lists of colour layers in JSON. Both kinds carry
 * an SVG icon as well, so one lookup and two routes are enough for all of them.
 */
import { Hono } from "hono";
import { drawPortrait } from "./portrait";
import { drawings } from "./stickers";

/** A colour over the whole picture, and how it mixes with that, as in CSS. */
type Layer = [
  blending: "soft-light" | "screen" | "color" | "saturation" | "color-burn" | "color-dodge",
  colour: string,
];

/** How a filter changes the picture. */
export interface Look {
  /**
   * The order counts, as each layer is mixed with the result of those before it.
   */
  layers: Layer[];
  /** How far the picture is smoothed. */
  blur?: number;
}

export interface Effect {
  id: string;
  /** What a phone downloads: a drawing, or a `Look` as JSON. */
  file: string;
  icon: string;
}

export interface Filter extends Effect {
  name: string;
}

interface Category<T extends Effect> {
  name: string;
  effects: T[];
}

/** A white edge parts the shapes from whatever the camera sees. */
const worn = (shapes: string) =>
  `<style>.edge *{stroke:#fff;stroke-width:4}</style>
<g stroke-linecap="round" stroke-linejoin="round"><g class="edge">${shapes}</g>${shapes}</g>`;

const svg = (size: string, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" ${size}>${content}</svg>`;

/**
 * File and icon share one drawing on a 90 by 160 ground. The file shows all of it at six pixels to
 * the unit; the icon shows the square that starts at left and top and is side units wide.
 */
export const stickers: Category<Effect>[] = Object.entries(drawings).map(([name, category]) => ({
  name,
  effects: category.map(({ id, shapes, icon: [left, top, side] }) => ({
    id,
    file: svg('width="540" height="960" viewBox="0 0 90 160"', worn(shapes)),
    icon: svg(`width="180" height="180" viewBox="${left} ${top} ${side} ${side}"`, worn(shapes)),
  })),
}));

/**
 * Drawn once, and used as the picture under the layers of each icon made by lookOf.
 */
const model = drawPortrait({
  background: "#c5ddf2",
  skin: "#ffdcc4",
  hair: "#8a5234",
  hairstyle: "bob",
  top: "#ff8f6b",
});

/**
 * The same layers go into the file and, as blended rectangles, over the portrait, so the icon
 * shows what the filter does. With no layers the icon is the bare portrait.
 */
const lookOf = (id: string, name: string, ...layers: Layer[]): Filter => ({
  id,
  name,
  file: JSON.stringify({ layers } satisfies Look),
  icon: svg(
    'width="240" height="240" viewBox="0 0 720 720"',
    model +
      layers
        .map(
          ([mode, colour]) =>
            `<path fill="${colour}" style="mix-blend-mode:${mode}" d="M0 0h720v720H0z"/>`,
        )
        .join(""),
  ),
});

/**
 * The alpha of the colour sets how strong the tint is.
 */
const veil = (colour: string): Layer => ["soft-light", colour];
/**
 * Dodging divides by 1 - 26/255, which makes a value of 100 about 111 and leaves black black. Used
 * twice, as in 银盐, it gives about 124.
 */
const light: Layer = ["color-dodge", "#1a1a1a"];
/** Lifts the dark parts. */
const haze: Layer = ["screen", "#222"];
/**
 * The opposite of haze: white stays, a middle value of 128 falls to about 108, and values up to 34
 * become black.
 */
const depth: Layer = ["color-burn", "#ddd"];
/**
 * Takes the colour out and keeps the brightness. It stands first in its filters, so that a tint
 * after it falls on a grey picture.
 */
const grey: Layer = ["saturation", "#000"];
const brown: Layer = ["color", "rgb(150 110 60 / 50%)"];

export const filters: Category<Filter>[] = [
  {
    name: "自然",
    effects: [
      lookOf("clear", "清透", light),
      lookOf("cream", "奶油", haze, veil("rgb(255 226 180 / 35%)")),
      lookOf("peach", "蜜桃", light, veil("rgb(255 150 150 / 28%)")),
      lookOf("sakura", "樱花", haze, veil("rgb(255 170 215 / 38%)")),
      lookOf("sky", "晴空", light, veil("rgb(90 170 255 / 30%)")),
      lookOf("mint", "薄荷", haze, veil("rgb(120 230 190 / 30%)")),
    ],
  },
  {
    name: "胶片",
    effects: [
      lookOf("sunny", "暖阳", veil("rgb(255 176 60 / 40%)")),
      lookOf("sunset", "落日", depth, light, veil("rgb(255 96 40 / 36%)")),
      lookOf("memory", "旧梦", brown, haze, veil("rgb(200 140 70 / 25%)")),
      lookOf("ruby", "红宝石", depth, light, veil("rgb(190 40 60 / 24%)")),
      lookOf("teal", "青橙", depth, light, veil("rgb(20 130 160 / 36%)")),
      lookOf("night", "夜行", depth, light, veil("rgb(50 50 190 / 30%)")),
    ],
  },
  {
    name: "黑白",
    effects: [
      lookOf("grey", "经典", grey),
      lookOf("silver", "银盐", grey, depth, light, light),
      lookOf("fog", "薄雾", grey, haze, light),
      lookOf("coffee", "咖啡", grey, brown),
      lookOf("ink", "墨蓝", grey, depth, veil("rgb(30 70 190 / 55%)")),
    ],
  },
];

/**
 * Blur is no layer, so the first setting replaces the file that lookOf made; its file must stay
 * after the spread.
 */
export const beautySettings: Effect[] = [
  { ...lookOf("smooth", "磨皮"), file: JSON.stringify({ layers: [], blur: 1 } satisfies Look) },
  lookOf("whiten", "美白", light),
  lookOf("rosy", "红润", veil("rgb(255 120 130 / 18%)")),
];

/**
 * The first match wins, stickers before filters before beauty settings, so an id must be unique
 * across all three.
 */
const find = (id: string) =>
  [...stickers, ...filters]
    .flatMap((category) => category.effects)
    .concat(beautySettings)
    .find((effect) => effect.id === id);

export const effects = new Hono()
  .get("/effect/:id", (context) => {
    const effect = find(context.req.param("id"));
    return effect ? context.text(effect.file) : context.notFound();
  })
  .get("/effect/:id/icon.svg", (context) => {
    const effect = find(context.req.param("id"));
    if (!effect) return context.notFound();
    // The type must be named here, because browsers do not show an image as SVG without it.
    return context.body(effect.icon, 200, { "content-type": "image/svg+xml" });
  });
