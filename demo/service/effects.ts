import { Hono } from "hono";
import { drawPortrait } from "./portrait";
import { people } from "./people";

export interface Effect {
  id: string;
  name: string;
  /** What a phone downloads: a drawing in SVG, or a filter as in CSS. */
  file: string;
}

/** Drawn around a face whose middle is at 60, 55. */
const draw = (shapes: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 120 120">${shapes}</svg>`;

export const stickers: Effect[] = [
  {
    id: "crown",
    name: "小皇冠",
    file: draw(
      '<path fill="#ffc93d" d="M39 27L35 8l14 9L60 4l11 13 14-9-4 19z"/><path fill="#f2a81d" d="M39 27h42v5H39z"/><circle cx="60" cy="21" r="3" fill="#ff5b6b"/>',
    ),
  },
  {
    id: "cat",
    name: "猫咪",
    file: draw(
      '<path fill="#4a332c" d="M36 34L33 8l20 14zM84 34l3-26-20 14z"/><path fill="#ffb3c1" d="M39 28l-2-12 10 7zM81 28l2-12-10 7z"/><path fill="#4a332c" d="M57 60h6l-3 4z"/><path fill="none" stroke="#4a332c" stroke-width="1.5" stroke-linecap="round" d="M46 62l-14-3M46 66l-14 2M74 62l14-3M74 66l14 2"/>',
    ),
  },
  {
    id: "sunglasses",
    name: "墨镜",
    file: draw(
      '<path fill="#20242e" d="M38 48h44v7c0 11-18 12-20 0h-4c-2 12-20 11-20 0z"/><path stroke="#fff" stroke-width="2" stroke-linecap="round" opacity=".5" d="M43 52l5 6M67 52l5 6"/>',
    ),
  },
  {
    id: "bow",
    name: "蝴蝶结",
    file: draw(
      '<path fill="#ff6f91" d="M60 22c-9-10-20-12-22-8s0 16 3 18 12-3 19-7c7 4 16 9 19 7s5-14 3-18-13-2-22 8z"/><circle cx="60" cy="23" r="5" fill="#e9476f"/>',
    ),
  },
  {
    id: "hearts",
    name: "心动",
    file: draw(
      '<g fill="#ff5b6b"><path d="M26 34c-9-7-9-14-4-16 3-1 4 2 4 3 0-1 2-4 5-3 4 2 4 9-5 16z"/><path d="M92 26c-11-9-11-17-5-19 4-1 5 2 5 4 0-2 2-5 6-4 5 2 5 10-6 19z"/><path d="M97 62c-7-5-7-11-3-12 2-1 3 1 3 2 0-1 2-3 4-2 3 1 3 7-4 12z"/></g>',
    ),
  },
  {
    id: "moustache",
    name: "小胡子",
    file: draw(
      '<path fill="#3a2a26" d="M60 64c-4-5-10-4-12 0-2 3-6 3-8 1 1 8 14 9 20 3 6 6 19 5 20-3-2 2-6 2-8-1-2-4-8-5-12 0z"/>',
    ),
  },
];

export const filters: Effect[] = [
  { id: "fresh", name: "清新", file: "brightness(1.08) saturate(1.15)" },
  { id: "film", name: "胶片", file: "sepia(0.35) contrast(1.08) saturate(1.1)" },
  { id: "cool", name: "冷调", file: "hue-rotate(-12deg) saturate(0.9) brightness(1.05)" },
  { id: "sunset", name: "落日", file: "sepia(0.3) saturate(1.5) hue-rotate(-10deg)" },
  { id: "grey", name: "黑白", file: "grayscale(1) contrast(1.1)" },
];

export const beautySettings: Effect[] = [
  { id: "smooth", name: "磨皮", file: "blur(0.6px)" },
  { id: "whiten", name: "美白", file: "brightness(1.1)" },
  { id: "rosy", name: "红润", file: "saturate(1.2)" },
];

const find = (id: string) =>
  [...stickers, ...filters, ...beautySettings].find((effect) => effect.id === id);

export const effects = new Hono()
  .get("/effect/:id", (context) => {
    const effect = find(context.req.param("id"));
    return effect ? context.text(effect.file) : context.notFound();
  })
  .get("/effect/:id/icon.svg", (context) => {
    const effect = find(context.req.param("id"));
    const [model] = people.all();
    if (!effect || !model) return context.notFound();
    const portrait = drawPortrait(model.look);
    const icon = effect.file.startsWith("<svg")
      ? portrait.replace("</svg>", `${effect.file}</svg>`)
      : portrait.replace("<svg", `<svg style="filter:${effect.file}"`);
    return context.body(icon, 200, { "content-type": "image/svg+xml" });
  });
