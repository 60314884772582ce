import type { Context } from "hono";

export function success(context: Context, data: unknown): Response {
  return context.json({ code: 0, msg: "success", data });
}

/** Business errors are numbered from 1000 to 1999: the client replaces the text of 4xxx and 5xxx. */
export function failure(context: Context, code: number, msg: string): Response {
  return context.json({ code, msg, data: null });
}

export function notSignedIn(context: Context): Response {
  return failure(context, 1001, "请先登录");
}
