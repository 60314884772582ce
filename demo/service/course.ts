import { Hono } from "hono";
import { success } from "./envelope";

export const course = new Hono().get("/qz_course/v1/praise_pop_window_config", (context) =>
  success(context, {
    text: "练了几天口语，感觉怎么样？给我们一个好评，让更多人一起开口说英语。",
    version: 1,
  }),
);
