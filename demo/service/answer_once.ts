import type { MiddlewareHandler } from "hono";
import { accountHeader } from "./accounts";
import { Table } from "./store";

interface Reply {
  readonly id: string;
  body: unknown;
}

const mostReplies = 200;

const replies = new Table<Reply>("replies", () => []);

/** A request that comes again, since its reply got lost, does nothing and gets the same reply. */
export const answerOnce: MiddlewareHandler = async (context, next) => {
  const requestId = context.req.header("x-request-id");
  if (requestId === undefined) return next();
  const id = `${context.req.header(accountHeader) ?? ""} ${requestId}`;
  const known = replies.get(id);
  if (known) return context.json(known.body);
  await next();
  const body = (await context.res.clone().json()) as { code?: number; message?: string };
  // Feedback is answered without a code.
  if (body.code !== 0 && body.message !== "success") return undefined;
  replies.put({ id, body });
  const [oldest] = replies.all();
  if (oldest && replies.all().length > mostReplies) replies.delete(oldest.id);
  return undefined;
};
