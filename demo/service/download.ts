import { Hono } from "hono";

/** The app's package for phones, of which the demo needs only the version. */
export const download = new Hono().get("/download/mirelo.apk", (context) => context.text("1.0.0"));
