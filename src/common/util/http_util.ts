import type { HttpHeaders } from "@/channels/network";
import { hosts } from "@/common/constant/hosts";
import { maskSecrets, safeTextOf } from "@/common/util/mask_secrets";
import { Retries } from "@/common/util/retries";
import { Alog } from "@/packages/zr_alog/alog";
import * as network from "@/packages/zr_network/network";
import { asInt, asText, isMap, type JsonMap, parseJson } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";
import { insist } from "@/toolkit/timer";

/** Before a request is sent again beside one without a reply: a lost one would cost half a minute. */
export const lossPauses: readonly number[] = [5000, 8000];
const longestPause = 60_000;

const requestFailed = "网络请求错误";
const serverFailed = "网络异常，请重试";
const requestRefused = "出现错误，请重试";
export const badData = "返回数据异常";

export type Params = Record<string, unknown>;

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

type Method = "get" | "post";
export const get: Method = "get";
export const post: Method = "post";

/**
 * Answers the service's reply, whatever its code; a text to show when there is none. Parameters
 * without a value are not sent.
 */
export async function ask(
  method: Method,
  path: string,
  params: Params = {},
  { baseUrl = hosts.api, headers = {}, isRepeatable = method === get }: RequestOptions = {},
): Promise<JsonMap | string> {
  const given = Object.entries(params).filter(([, value]) => value != null);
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
    return envelopeOf(text);
  } catch (error) {
    log(`exception: ${textOf(error)}, response: ${textOf(text)}`);
    return requestFailed;
  }
}

/** A text would be taken for a failure. */
type Answer = object | number | boolean | null;

/** Makes a result of a success's data; undefined when they lack what they should bring. */
type Reader<T> = (data: JsonMap, reply: JsonMap) => T | undefined;

/** Answers what the service brings, or a text to show. */
export async function askFor<T extends Answer>(
  method: Method,
  path: string,
  read: Reader<T>,
  params?: Params,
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
export function readReply<T extends Answer>(reply: JsonMap | string, read: Reader<T>): T | string {
  if (typeof reply === "string") return reply;
  if (reply.code !== 0) return messageOf(reply);
  try {
    const result = read(isMap(reply.data) ? reply.data : {}, reply);
    return result === undefined ? badData : result;
  } catch {
    return badData;
  }
}

/** The service's own text for a reply. */
export function messageOf({ msg }: JsonMap): string {
  const text = asText(msg);
  return text && text !== "success" ? text : badData;
}

/**
 * Whether the service has said no, and would say so again. Anything else but a success is no
 * answer: what the learner did is kept, and sent again later.
 */
export function isRefusal(reply: JsonMap | string): reply is JsonMap {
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
