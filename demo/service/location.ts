import { Hono } from "hono";
import { success } from "./envelope";

/** The service is open everywhere. */
export const location = new Hono().get("/qz_user/v1/valid_location", (context) =>
  success(context, { valid: true }),
);
