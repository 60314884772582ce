import { Hono } from "hono";
import { people } from "./people";
import { drawPortrait, type Look } from "./portrait";

/** The learner to whom the demo phone belongs. */
const ownLook: Look = {
  background: "#ffdbe4",
  skin: "#ffdcc4",
  hair: "#3a2b25",
  hairstyle: "bun",
  top: "#fde234",
  extra: "freckles",
};

export const lookOf = (id: string) => (id === "me" ? ownLook : people.get(id)?.look);

export const website = new Hono()
  // Who has no picture yet gets the app's cat.
  .get("/avatar/default.svg", () => fetch("images/chat/ic_grey_cat.svg"))
  .get("/avatar/:file{.+\\.svg}", (context) => {
    const look = lookOf(context.req.param("file").replace(".svg", ""));
    if (!look) return context.notFound();
    return context.body(drawPortrait(look), 200, { "content-type": "image/svg+xml" });
  });
