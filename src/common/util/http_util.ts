import type { HttpHeaders } from "@/channels/network";
import type { ArgsOf, DataOf, Method, PathOf, Reply, ReplyOf } from "@/channels/service/route";
import { hosts } from "@/common/constant/hosts";
import { maskSecrets, safeTextOf } from "@/common/util/mask_secrets";
import { Retries } from "@/common/util/retries";
import { Alog } from "@/packages/zr_alog/alog";
import * as network from "@/packages/zr_network/network";
import {
  asInt,
  asText,
  fieldsOf,
  isMap,
  type JsonMap,
  parseJson,
  type Unread,
} from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";
import { insist } from "@/toolkit/timer";

/** Before a request is sent again beside one without a reply: a lost one would cost half a minute. */
export const lossPauses: readonly number[] = [5000, 8000];
const longestPause = 60_000;

const requestFailed = "网络请求错误";
const serverFailed = "网络异常，请重试";
const requestRefused = "出现错误，请重试";
export const badData = "返回数据异常";

interface RequestOptions {
  baseUrl?: string | undefined;
  headers?: HttpHeaders | undefined;
  /** The service may get it twice, as every GET: without a reply it is sent again. */
  isRepeatable?: boolean | undefined;
}

interface AskForOptions extends RequestOptions {
  /**
   * For a reply that is only shown: until the service has answered it is asked again, as long as
   * this says yes. That may last, so nothing else may wait for it.
   */
  mayGoOn?: (() => boolean) | undefined;
}

export const get = "GET";
export const post = "POST";

/**
 * Answers the service's reply, whatever its code; a text to show when there is none. Parameters
 * without a value are not sent.
 */
export async function ask<M extends Method, P extends PathOf<M>>(
  method: M,
  path: P,
  params?: ArgsOf<M, P>,
  { baseUrl = hosts.api, headers = {}, isRepeatable = method === get }: RequestOptions = {},
): Promise<ReplyOf<M, P> | string> {
  const given = Object.entries(params ?? {}).filter(([, value]) => value != null);
  const query = method === get ? queryOf(given) : "";
  const url = baseUrl + path + (query && `?${query}`);
  const log = (failure: string) => logError(`${url}, params: ${safeTextOf(params)}, ${failure}`);
  const send = () =>
    method === get
      ? network.get(url, { headers })
      : network.post(url, { headers, body: Object.fromEntries(given) });
  let text: string | undefined;
  try {
    const response = await (isRepeatable ? insist(lossPauses, send) : send());
    const { statusCode, reasonPhrase, body } = response;
    if (statusCode !== 200) {
      const logId = textOf(response.headers["x-kw-logid"]);
      log(`statusCode: ${statusCode}, logId: ${logId}, reasonPhrase: ${textOf(reasonPhrase)}`);
      return requestFailed;
    }
    text = new TextDecoder("utf-8", { fatal: true }).decode(body);
    return envelopeOf(text) as ReplyOf<M, P>;
  } catch (error) {
    log(`exception: ${textOf(error)}, response: ${textOf(text)}`);
    return requestFailed;
  }
}

interface Attachment {
  fileName: string;
  mimeType?: string;
  /** The path of a file, or its content. */
  data: string | Uint8Array;
}

/** `Args` with files in the place of their bytes. */
export type FormOf<Args> = {
  [Field in keyof Args]: Uint8Array extends Args[Field] ? Attachment : Args[Field];
};

/** Sends a form that may hold files. Fields without a value are not sent. */
export function upload<P extends PathOf<"POST">>(
  path: P,
  form: FormOf<ArgsOf<"POST", P>>,
  {
    baseUrl = hosts.api,
    ...options
  }: { baseUrl?: string; headers?: HttpHeaders; timeout?: number } = {},
) {
  const parts = Object.entries(form).flatMap(([key, value]): network.Part[] => {
    if (value == null) return [];
    if (typeof value !== "object") return [{ type: "string", key, data: textOf(value) }];
    const file = value as Attachment;
    return [{ type: typeof file.data === "string" ? "file" : "binary", key, ...file }];
  });
  return network.postMultiPart(baseUrl + path, { parts, ...options });
}

/** A text would be taken for a failure. */
type Answer = object | number | boolean | null;

/** Makes a result of a success's data; undefined when they lack what they should bring. */
export type Reader<Data, T> = (data: Unread<Data>, reply: Reply<Data>) => T | undefined;

/** Answers what the service brings, or a text to show. */
export async function askFor<M extends Method, P extends PathOf<M>, T extends Answer>(
  method: M,
  path: P,
  read: Reader<DataOf<M, P>, T>,
  params?: ArgsOf<M, P>,
  options: AskForOptions = {},
): Promise<T | string> {
  const { mayGoOn } = options;
  const retries = new Retries(longestPause);
  for (;;) {
    const reply = await ask(method, path, params, options);
    const result = readReply(reply, read);
    if (typeof result !== "string") return result;
    if (typeof reply !== "string") {
      logError(`${path}, params: ${safeTextOf(params)}, reply: ${safeTextOf(reply)}`);
    }
    if (!mayGoOn?.() || isRefusal(reply)) return result;
    await retries.next();
    if (!mayGoOn()) return result;
  }
}

/** As `askFor`, for a reply that is there. */
export function readReply<Data, T extends Answer>(
  reply: Reply<Data> | string,
  read: Reader<Data, T>,
): T | string {
  if (typeof reply === "string") return reply;
  if (reply.code !== 0) return messageOf(reply);
  try {
    const result = read(dataOf(reply), reply);
    return result === undefined ? badData : result;
  } catch {
    return badData;
  }
}

/** Empty when there are none. */
export const dataOf = <Data>({ data }: Reply<Data>) => fieldsOf<Data>(data);

/** The service's own text for a reply. */
export function messageOf({ msg }: Reply<unknown>): string {
  const text = asText(msg);
  return text && text !== "success" ? text : badData;
}

/**
 * Whether the service has said no, and would say so again. Anything else but a success is no
 * answer: what the learner did is kept, and sent again later.
 */
export function isRefusal<Data>(reply: Reply<Data> | string): reply is Reply<Data> {
  const code = typeof reply === "string" ? undefined : asInt(reply.code);
  return code !== undefined && code !== 0 && textOfError(code) === undefined;
}

/** For codes that tell of a stumble, not of a decision: another time the same request may do. */
function textOfError(code: unknown): string | undefined {
  const digits = String(code);
  if (digits.startsWith("5")) return serverFailed;
  return digits.startsWith("4") ? requestRefused : undefined;
}

/** The service's own words for its failures are not for learners. */
function envelopeOf(body: string): JsonMap {
  const envelope = parseJson(body);
  if (!isMap(envelope)) throw new TypeError("The reply is no object");
  const text = textOfError(envelope.code);
  return text === undefined ? envelope : { ...envelope, msg: text };
}

function queryOf(params: [key: string, value: unknown][]): string {
  const entries = params.map(([key, value]) => {
    const text = isMap(value) ? JSON.stringify(value) : textOf(value);
    return `${encodeURIComponent(key)}=${encodeURIComponent(text)}`;
  });
  return entries.join("&");
}

function logError(message: string): void {
  void Alog.error("http_util", maskSecrets(message));
}
