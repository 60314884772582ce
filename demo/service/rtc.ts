import { Hono } from "hono";
import { success } from "./envelope";

export const rtc = new Hono()
  .post("/qz_rtc/v1/online_status", (context) => success(context, {}))
  // Partners want to know whom they talk to, so nobody chats without an account.
  .post("/qz_rtc/v1/can_match", (context) => success(context, { can: false }));
