import { Hono } from "hono";
import { drawPortrait } from "./portrait";
import { people } from "./people";

export const website = new Hono()
  // Who has no picture yet gets the app's cat.
  .get("/avatar/default.svg", () => fetch("images/chat/ic_grey_cat.svg"))
  .get("/avatar/:file{.+\\.svg}", (context) => {
    const person = people.get(context.req.param("file").replace(".svg", ""));
    if (!person) return context.notFound();
    return context.body(drawPortrait(person.look), 200, { "content-type": "image/svg+xml" });
  });
