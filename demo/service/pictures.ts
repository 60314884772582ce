/*
 * Serves the demo's drawings over HTTP. Routes with a file name turn it into a key, look up or
 * draw the picture and pass it to one sender, which answers 404 when there is none.
 */
import { type Context, Hono } from "hono";
import { posterOf } from "./courses";
import { type Cover, drawCover, drawStill } from "./covers";
import { media } from "./media";
import { photos } from "./photos";
import { pointsRules } from "./points_rules";
import { subjects } from "./subjects";

export const pictures = new Hono()
  .get("/:kind{cover|still}/:file{[a-z]+\\.svg}", (context) => {
    const name = nameOf(context);
    const draw = context.req.param("kind") === "still" ? drawStill : drawCover;
    // Own keys only: "constructor" fits the route's pattern too, and must not find an inherited
    // member.
    return send(context, Object.hasOwn(subjects, name) ? draw(name as Cover) : undefined);
  })
  .get("/poster/:file{[0-9]+\\.svg}", (context) => send(context, posterOf(nameOf(context))))
  // The first photo is "1.svg".
  .get("/photo/:file{[0-9]+\\.svg}", (context) =>
    send(context, photos[Number(nameOf(context)) - 1]),
  )
  .get("/points_rules.svg", (context) => send(context, pointsRules))
  .get("/photo/hello.gif", () => fetch(media.get("sticker-hello") ?? ""));

const nameOf = (context: Context) => (context.req.param("file") ?? "").replace(".svg", "");

function send(context: Context, drawing: string | undefined): Response | Promise<Response> {
  // Ends "0.svg" as well, whose photo index is -1.
  if (!drawing) return context.notFound();
  return context.body(drawing, 200, { "content-type": "image/svg+xml" });
}
