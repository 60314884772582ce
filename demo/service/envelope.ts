import type { Context } from "hono";

/** A response that says in its type what it brings: `serve` compares that with the route. */
type Bringing<Data, Beside = object> = Response & { data: Data; beside: Beside };

export const success = <Data>(context: Context, data: Data) =>
  context.json({ code: 0, msg: "success", data }) as Response as Bringing<Data>;

/** For settings, films, likes and feedback. */
export const successWithoutCode = <Data = object, Beside = object>(
  context: Context,
  data?: Data,
  beside?: Beside,
) =>
  context.json({ message: "success", data, ...beside }) as Response as Bringing<
    Data,
    { message: "success" } & Beside
  >;

export const failureWithoutCode = (context: Context) =>
  context.json({ message: "error" }) as Response as Bringing<never, never>;

/** Business errors are numbered from 1000 to 1999: the client replaces the text of 4xxx and 5xxx. */
export const failure = (context: Context, code: number, msg: string) =>
  context.json({ code, msg, data: null }) as Response as Bringing<never, never>;

export const notSignedIn = (context: Context) => failure(context, 1001, "请先登录");
