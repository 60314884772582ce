import type { HttpHeaders } from "@/channels/network";
import type { ArgsOf, DataOf, Method, PathOf, Reply } from "@/channels/service/route";
import { ask, get, post, readReply } from "@/common/util/http_util";
import { maskSecrets } from "@/common/util/mask_secrets";
import { sendUntilAnswered } from "@/common/util/send_until_answered";
import { Alog } from "@/packages/zr_alog/alog";
import type { Unread } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";
import { within } from "@/toolkit/timer";

const tag = "chat_http_utils";

/** One of the first two is called, once. */
export interface Callbacks<T> {
  onSuccess?: ((answer: T) => void) | undefined;
  /** With a text to show. */
  onFailure?: ((message: string) => void) | undefined;
  /** Until there is an answer, the request is sent again as long as this says yes. */
  mayGoOn?: (() => boolean) | undefined;
  /** How often the caller has asked in vain: who asks again herself does not wait long for each. */
  tries?: number | undefined;
}

interface ChatRequest<M extends Method, P extends PathOf<M>, T> extends Callbacks<T> {
  params?: ArgsOf<M, P> | undefined;
  /** As in the options of `ask`. */
  isRepeatable?: boolean | undefined;
  /** Makes the answer of the reply's data; throws when it cannot be read. */
  read: (data: Unread<DataOf<M, P>>) => T;
}

export const chatLog = (text: string) => void Alog.info(tag, maskSecrets(text));
export const logChatError = (text: string) => void Alog.error(tag, maskSecrets(text));

export const chatGet = <P extends PathOf<"GET">, T>(path: P, request: ChatRequest<"GET", P, T>) =>
  void send(get, path, request);

export const chatPost = <P extends PathOf<"POST">, T>(
  path: P,
  request: ChatRequest<"POST", P, T>,
) => void send(post, path, request);

const asJson = { "Content-Type": "application/json" };

/** Sends the parameters as JSON. */
export const chatPostJson = <P extends PathOf<"POST">, T>(
  path: P,
  request: ChatRequest<"POST", P, T>,
) => void send(post, path, request, asJson);

/** As `chatPostJson`, but answers as `ask`. */
export const askWithJson = <P extends PathOf<"POST">>(
  path: P,
  params: ArgsOf<"POST", P>,
  headers: HttpHeaders,
) => ask(post, path, params, { headers: { ...asJson, ...headers } });

/** For a reply that says nothing. */
export const nothing = (): void => {};

async function send<M extends Method, P extends PathOf<M>, T>(
  method: M,
  path: P,
  { params, isRepeatable, read, onSuccess, onFailure, mayGoOn, tries }: ChatRequest<M, P, T>,
  headers: Record<string, string> = {},
): Promise<void> {
  const askWith = (more: HttpHeaders = {}) =>
    ask(method, path, params, { headers: { ...headers, ...more }, isRepeatable });
  const askOnce = () => (tries === undefined ? askWith() : inTime(askWith(), tries));
  const reply = await (mayGoOn ? askUntilAnswered(askWith, mayGoOn) : askOnce());
  if (reply === undefined) return;
  const result = readReply(reply, (data) => ({ answer: read(data) }));
  if (typeof result !== "string") return onSuccess?.(result.answer);
  logChatError(`${path} ${textOf(reply)}`);
  onFailure?.(result);
}

/** Each try gets some seconds, and all have one id, by which the service does it once. */
export function askUntilAnswered<Data>(
  askWith: (headers: HttpHeaders) => Promise<Reply<Data> | string>,
  mayGoOn: () => boolean,
): Promise<Reply<Data> | undefined> {
  const headers = { "x-request-id": crypto.randomUUID() };
  let tries = 0;
  return sendUntilAnswered(() => inTime(askWith(headers), tries++), mayGoOn);
}

const firstPatience = 4000;

/**
 * For a request that can be sent again while the learner waits: a reply that got lost would take
 * her half a minute. A slow network gets more time with each try.
 */
export const inTime = <T>(reply: Promise<T | string>, tries: number): Promise<T | string> =>
  within(firstPatience * 2 ** tries, reply).catch(() => "");
