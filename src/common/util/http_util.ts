import type { HttpHeaders } from "@/channels/network";
import { hosts } from "@/common/constant/hosts";
import { maskSecrets } from "@/common/util/mask_secrets";
import { Alog } from "@/packages/zr_alog/alog";
import * as network from "@/packages/zr_network/network";
import { asInt, asText, isMap, type JsonMap, parseJson } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";

const requestFailed = "网络请求错误";
const serverFailed = "网络异常，请重试";
const requestRefused = "出现错误，请重试";
export const badData = "返回数据异常";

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
  return code !== undefined && code !== 0 && !isServerError(code);
}

const isServerError = (code: unknown) => String(code).startsWith("5");

/** What the service answered, whatever its code. */
export interface Result<T> {
  code: number | null;
  msg: string;
  data: T | null;
}

export type Params = Record<string, unknown>;

interface RequestOptions {
  baseUrl?: string | undefined;
  headers?: HttpHeaders | undefined;
  /** Entries without a value are taken out of the map. */
  params?: Params | undefined;
}

interface PlainOptions extends RequestOptions {
  errorCallback?: ((message: string) => void) | undefined;
}

interface DetailOptions extends RequestOptions {
  onFailure?: ((message: string) => void) | undefined;
}

interface AdvancedOptions extends DetailOptions {
  /** Whether a reply without data is a success. */
  nullResultTolerance?: boolean | undefined;
}

type Callback = ((envelope: JsonMap) => void) | undefined;
type Builder<T> = (data: JsonMap) => T;
type Method = "get" | "post";

/**
 * The requests of the app. None of them throws or repeats itself: the outcome goes to the
 * callbacks, a failure with a text to show.
 */
export function get(path: string, callback?: Callback, options: PlainOptions = {}): Promise<void> {
  const { baseUrl = hosts.api, headers, errorCallback } = options;
  const query = queryOf(dropEmpty(options.params));
  const url = baseUrl + path + (query && `?${query}`);
  return request("get", url, callback, { headers, errorCallback });
}

export function post(path: string, callback?: Callback, options: PlainOptions = {}): Promise<void> {
  const { baseUrl = hosts.api, headers, errorCallback } = options;
  const params = dropEmpty(options.params);
  return request("post", baseUrl + path, callback, { headers, params, errorCallback });
}

/** Answers the service's reply, whatever its code; a text to show when there is none. */
export function ask(
  send: typeof get | typeof post,
  path: string,
  params?: Params,
  options: Pick<RequestOptions, "baseUrl" | "headers"> = {},
): Promise<JsonMap | string> {
  return new Promise(
    (resolve) => void send(path, resolve, { ...options, params, errorCallback: resolve }),
  );
}

/** Makes a result of a success's data; undefined when they lack what they should bring. */
type Reader<T> = (data: JsonMap, reply: JsonMap) => T | undefined;

/** Answers what the service brings, or a text to show. */
export async function askFor<T>(
  send: typeof get | typeof post,
  path: string,
  read: Reader<T>,
  params?: Params,
  options?: Pick<RequestOptions, "baseUrl" | "headers">,
): Promise<T | string> {
  const reply = await ask(send, path, params, options);
  const result = readReply(reply, read);
  if (typeof reply !== "string" && typeof result === "string") {
    logError(`${path}, params: ${textOf(params)}, reply: ${textOf(reply)}`);
  }
  return result;
}

/** As `askFor`, for a reply that is there. */
export function readReply<T>(reply: JsonMap | string, read: Reader<T>): T | string {
  if (typeof reply === "string") return reply;
  if (reply.code !== 0) return messageOf(reply);
  try {
    const result = read(isMap(reply.data) ? reply.data : {}, reply);
    return result === undefined ? badData : result;
  } catch {
    return badData;
  }
}

interface AdvancedRequest {
  <T>(
    path: string,
    resultBuilder: Builder<T>,
    onSuccess?: (data: T) => void,
    options?: AdvancedOptions & { nullResultTolerance?: false },
  ): Promise<void>;
  <T>(
    path: string,
    resultBuilder: Builder<T>,
    onSuccess: ((data: T | null) => void) | undefined,
    options: AdvancedOptions,
  ): Promise<void>;
}

/** Builds the reply's data; anything but a success with data goes to `onFailure`. */
export const advancedGet: AdvancedRequest = (path, resultBuilder, onSuccess, options) =>
  advanced("get", path, resultBuilder, onSuccess as (data: unknown) => void, options);

export const advancedPost: AdvancedRequest = (path, resultBuilder, onSuccess, options) =>
  advanced("post", path, resultBuilder, onSuccess as (data: unknown) => void, options);

/** Hands on every answer of the service; only a failed exchange goes to `onFailure`. */
export function advancedGetWithDetail<T>(
  path: string,
  resultBuilder: Builder<T>,
  onSuccess: (result: Result<T>) => void,
  options?: DetailOptions,
): Promise<void> {
  return detailed("get", path, resultBuilder, onSuccess, options);
}

export function advancedPostWithDetail<T>(
  path: string,
  resultBuilder: Builder<T>,
  onSuccess: (result: Result<T>) => void,
  options?: DetailOptions,
): Promise<void> {
  return detailed("post", path, resultBuilder, onSuccess, options);
}

function advanced<T>(
  method: Method,
  path: string,
  resultBuilder: Builder<T>,
  onSuccess: ((data: T | null) => void) | undefined,
  options: AdvancedOptions = {},
): Promise<void> {
  const { nullResultTolerance = false, onFailure, params } = options;
  const check = ({ code, msg, data }: Result<T>) => {
    if (code !== 0) {
      logError(`${path}, params: ${textOf(params)}, code: ${code}, msg: ${msg}`);
      onFailure?.(msg);
    } else if (data === null && !nullResultTolerance) {
      logError(`${path}, params: ${textOf(params)}, msg: data is null`);
      onFailure?.(badData);
    } else {
      onSuccess?.(data);
    }
  };
  return detailed(method, path, resultBuilder, check, options);
}

function detailed<T>(
  method: Method,
  path: string,
  resultBuilder: Builder<T>,
  onSuccess: (result: Result<T>) => void,
  options: DetailOptions = {},
): Promise<void> {
  const { onFailure, ...rest } = options;
  const build = (envelope: JsonMap) => onSuccess(resultOf(envelope, resultBuilder));
  const send = method === "get" ? get : post;
  return send(path, build, { ...rest, errorCallback: onFailure });
}

function resultOf<T>({ code, msg, data }: JsonMap, resultBuilder: Builder<T>): Result<T> {
  if (code != null && !Number.isInteger(code)) throw new TypeError("code is no whole number");
  if (msg != null && typeof msg !== "string") throw new TypeError("msg is no text");
  if (data != null && !isMap(data)) throw new TypeError("data is no object");
  const hasData = data != null && Object.keys(data).length > 0;
  return {
    code: (code as number | null | undefined) ?? null,
    msg: msg ?? badData,
    data: hasData ? resultBuilder(data) : null,
  };
}

async function request(
  method: Method,
  url: string,
  callback: Callback,
  options: Omit<PlainOptions, "baseUrl">,
): Promise<void> {
  const { headers = {}, params, errorCallback } = options;
  let text: string | null = null;
  try {
    const response =
      method === "post"
        ? await network.post(url, { headers, body: params ?? {} })
        : await network.get(url, { headers });
    if (response.statusCode !== 200) {
      const { statusCode, reasonPhrase } = response;
      const logId = textOf(response.headers["x-kw-logid"]);
      logError(
        `${url}, params: ${textOf(params)}, statusCode: ${statusCode}, logId: ${logId}, reasonPhrase: ${textOf(reasonPhrase)}`,
      );
      errorCallback?.(requestFailed);
      return;
    }
    text = new TextDecoder("utf-8", { fatal: true }).decode(response.body);
    callback?.(envelopeOf(text));
  } catch (error) {
    logError(
      `${url}, params: ${textOf(params)}, exception: ${textOf(error)}, response: ${textOf(text)}`,
    );
    errorCallback?.(requestFailed);
  }
}

/** The service's own words for its failures are not for learners. */
function envelopeOf(text: string): JsonMap {
  const envelope = parseJson(text);
  if (!isMap(envelope)) throw new TypeError("The reply is no object");
  const { code } = envelope;
  if (isServerError(code)) envelope.msg = serverFailed;
  if (String(code).startsWith("4")) envelope.msg = requestRefused;
  return envelope;
}

function dropEmpty(params: Params | undefined): Params | undefined {
  for (const key of Object.keys(params ?? {})) {
    if (params?.[key] == null) delete params?.[key];
  }
  return params;
}

function queryOf(params: Params = {}): string {
  const entries = Object.entries(params).map(([key, value]) => {
    const text = isMap(value) ? JSON.stringify(value) : textOf(value);
    return `${encodeURIComponent(key)}=${encodeURIComponent(text)}`;
  });
  return entries.join("&");
}

function logError(message: string): void {
  void Alog.error("http_util", maskSecrets(message));
}
