import { type Context, Hono } from "hono";
import { covers } from "./covers";
import { media } from "./media";
import { photos } from "./photos";
import { pointsRules } from "./points_rules";

export const pictures = new Hono()
  .get("/cover/:file{[0-9]+\\.svg}", (context) => send(context, covers))
  .get("/photo/:file{[0-9]+\\.svg}", (context) => send(context, photos))
  .get("/points_rules.svg", (context) =>
    context.body(pointsRules, 200, { "content-type": "image/svg+xml" }),
  )
  .get("/photo/hello.gif", () => fetch(media.get("sticker-hello") ?? ""));

/** The first picture is "1.svg". */
function send(context: Context, drawings: readonly string[]): Response | Promise<Response> {
  const drawing = drawings[Number.parseInt(context.req.param("file") ?? "") - 1];
  if (!drawing) return context.notFound();
  return context.body(drawing, 200, { "content-type": "image/svg+xml" });
}
