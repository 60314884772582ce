import { Hono } from "hono";
import { drawPortrait } from "./portrait";
import { drawings } from "./stickers";

/** How a filter changes the picture. */
export interface Look {
  /** As in CSS. */
  filter: string;
  /** A colour that lies over the picture as soft light. */
  veil?: string;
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

export interface Category<T extends Effect> {
  name: string;
  effects: T[];
}

/** A white edge parts the shapes from whatever the camera sees. */
const worn = (shapes: string) =>
  `<style>.edge *{stroke:#fff;stroke-width:4}</style>
<g stroke-linecap="round" stroke-linejoin="round"><g class="edge">${shapes}</g>${shapes}</g>`;

const svg = (size: string, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" ${size}>${content}</svg>`;

export const stickers: Category<Effect>[] = Object.entries(drawings).map(([name, category]) => ({
  name,
  effects: category.map(({ id, shapes, icon: [left, top, side] }) => ({
    id,
    file: svg('width="540" height="960" viewBox="0 0 90 160"', worn(shapes)),
    icon: svg(`width="180" height="180" viewBox="${left} ${top} ${side} ${side}"`, worn(shapes)),
  })),
}));

const model = drawPortrait({
  background: "#c5ddf2",
  skin: "#ffdcc4",
  hair: "#8a5234",
  hairstyle: "bob",
  top: "#ff8f6b",
});

const lookOf = (id: string, name: string, filter: string, veil?: string): Filter => ({
  id,
  name,
  file: JSON.stringify({ filter, veil } satisfies Look),
  icon: svg(
    'width="240" height="240"',
    `<g style="filter:${filter}">${model}</g>
<path fill="${veil ?? "none"}" style="mix-blend-mode:soft-light" d="M0 0h240v240H0z"/>`,
  ),
});

export const filters: Category<Filter>[] = [
  {
    name: "自然",
    effects: [
      lookOf("clear", "清透", "brightness(1.08) contrast(0.96) saturate(1.12)"),
      lookOf("cream", "奶油", "brightness(1.08) contrast(0.9)", "rgb(255 226 180 / 35%)"),
      lookOf("peach", "蜜桃", "brightness(1.06) saturate(1.08)", "rgb(255 150 150 / 28%)"),
      lookOf("sakura", "樱花", "brightness(1.1) contrast(0.92)", "rgb(255 170 215 / 38%)"),
      lookOf("sky", "晴空", "brightness(1.04) saturate(1.1)", "rgb(90 170 255 / 30%)"),
      lookOf("mint", "薄荷", "brightness(1.07) contrast(0.94)", "rgb(120 230 190 / 30%)"),
    ],
  },
  {
    name: "胶片",
    effects: [
      lookOf("sunny", "暖阳", "saturate(1.15) sepia(0.12)", "rgb(255 176 60 / 34%)"),
      lookOf("sunset", "落日", "contrast(1.08) saturate(1.25)", "rgb(255 96 40 / 32%)"),
      lookOf("memory", "旧梦", "sepia(0.45) contrast(0.92)", "rgb(200 140 70 / 25%)"),
      lookOf("ruby", "红宝石", "contrast(1.18) saturate(1.3)", "rgb(190 40 60 / 22%)"),
      lookOf("teal", "青橙", "contrast(1.1) saturate(1.2)", "rgb(20 130 160 / 34%)"),
      lookOf("night", "夜行", "contrast(1.12) saturate(0.9)", "rgb(50 50 190 / 36%)"),
    ],
  },
  {
    name: "黑白",
    effects: [
      lookOf("grey", "经典", "grayscale(1) contrast(1.05)"),
      lookOf("silver", "银盐", "grayscale(1) contrast(1.35) brightness(1.04)"),
      lookOf("fog", "薄雾", "grayscale(1) contrast(0.82) brightness(1.12)"),
      lookOf("coffee", "咖啡", "grayscale(1) sepia(0.55) contrast(1.08)"),
      lookOf("ink", "墨蓝", "grayscale(1) contrast(1.1)", "rgb(30 70 190 / 55%)"),
    ],
  },
];

export const beautySettings: Effect[] = [
  lookOf("smooth", "磨皮", "blur(0.6px)"),
  lookOf("whiten", "美白", "brightness(1.06)"),
  lookOf("rosy", "红润", "saturate(1.08)"),
];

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
    return context.body(effect.icon, 200, { "content-type": "image/svg+xml" });
  });
