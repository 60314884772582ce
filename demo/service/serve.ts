import { type Context, type Env, Hono } from "hono";
import type { BesideIn, DataIn, Method, PathIn } from "@/channels/service/route";

/** A reply, and in its type what it brings. */
type Answer<Route> = Response & { data: DataIn<Route>; beside: BesideIn<Route> };

type Handlers<Routes> = {
  [Name in keyof Routes]: (
    context: Context<Env, PathIn<Method, Name>>,
  ) => Answer<Routes[Name]> | Promise<Answer<Routes[Name]>>;
};

/** Answers all routes of an area. */
export function serve<Routes>(handlers: Handlers<Routes>): Hono {
  const area = new Hono();
  for (const [name, handler] of Object.entries(handlers)) {
    const [method = "", path = ""] = name.split(/[ ?]/);
    area.on(method, path, handler as (context: Context) => Response | Promise<Response>);
  }
  return area;
}
