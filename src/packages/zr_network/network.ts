import {
  type HttpHeaders,
  type HttpPart,
  type HttpReply,
  networkChannel,
} from "@/channels/network";
import { isMap } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";

export interface HttpResponse {
  statusCode: number;
  headers: Record<string, string>;
  body: Uint8Array;
  reasonPhrase: string | undefined;
}

/** One part of a multipart upload: a text, bytes, or a file by its path. */
export interface Part {
  type: "string" | "binary" | "file";
  key: string;
  data: string | Uint8Array;
  fileName?: string;
  mimeType?: string;
}

const formType = "application/x-www-form-urlencoded";
const noAnswer = 600;

export function get(url: string, options: { headers?: HttpHeaders } = {}): Promise<HttpResponse> {
  return send({ method: "GET", url: new URL(url).href, ...headersOf(options.headers) });
}

/** A map goes out as JSON where the headers say so, otherwise as the fields of a form. */
export function post(
  url: string,
  options: { headers?: HttpHeaders; body?: Record<string, unknown> | string | Uint8Array } = {},
): Promise<HttpResponse> {
  const { headers = {}, body = "" } = options;
  const address = new URL(url).href;
  const type = headerOf(headers, "content-type");
  if (type?.includes("application/json")) {
    const bytes = new TextEncoder().encode(JSON.stringify(body));
    return send({ method: "POST", url: address, headers: withCharset(headers), body: bytes });
  }
  if (isMap(body)) {
    if (type !== undefined && !type.includes(formType)) {
      throw new Error(`A map cannot be sent as "${type}"`);
    }
    return postForm(address, headers, body);
  }
  const bytes = typeof body === "string" ? new TextEncoder().encode(body) : body;
  const args = { method: "POST", url: address, ...headersOf(headers) };
  return send(bytes.length > 0 ? { ...args, body: bytes } : args);
}

/** The host chooses the boundary, so `headers` need no content type. */
export async function postMultiPart(
  url: string,
  options: {
    parts: readonly Part[];
    headers?: HttpHeaders;
    queryMap?: Record<string, unknown>;
    timeout?: number;
  },
): Promise<HttpResponse> {
  const { parts, headers, queryMap, timeout } = options;
  const ofType = (type: Part["type"]) => parts.filter((part) => part.type === type).map(toWire);
  const reply = await networkChannel.invoke("postMultiPart", {
    url,
    queryMap: queryMap ?? null,
    headers: headers ? withOwnBoundary(headers) : null,
    stringParts: ofType("string"),
    binaryParts: ofType("binary"),
    fileParts: ofType("file"),
    timeout: timeout ?? null,
  });
  const response = responseOf(reply);
  if (response.statusCode < 100) throw new Error(`Invalid status code ${response.statusCode}`);
  return response;
}

/** Answers the path of the downloaded file, or null when there is none. */
export async function downloadFile(
  url: string,
  fileName: string,
  options: { path?: string; extraHeaders?: HttpHeaders } = {},
): Promise<string | null> {
  const { path = null, extraHeaders = null } = options;
  try {
    const args = { url, fileName, path, headers: extraHeaders };
    return (await networkChannel.invoke("downloadFile", args))?.tempFilePath ?? null;
  } catch {
    return null;
  }
}

type SendArgs = Parameters<typeof networkChannel.invoke<"send">>[1];

async function send(args: SendArgs): Promise<HttpResponse> {
  const response = responseOf(await networkChannel.invoke("send", args));
  const { headers, statusCode } = response;
  return {
    ...response,
    headers: Object.keys(headers).length > 0 ? withTextType(headers) : headers,
    statusCode: statusCode < 100 ? noAnswer : statusCode,
  };
}

function postForm(url: string, headers: HttpHeaders, body: Record<string, unknown>) {
  const entries = Object.entries(body).map(([key, value]) => [key, textOf(value)] as const);
  const typed = headerOf(headers, "content-type")
    ? headers
    : { ...headers, "content-type": formType };
  const args = { method: "POST", url, headers: withCharset(typed) };
  if (entries.length === 0) return send(args);
  const text = new URLSearchParams(entries.map(([key, value]) => [key, value])).toString();
  const bytes = new TextEncoder().encode(text);
  return send({ ...args, body: bytes, bodyFields: Object.fromEntries(entries) });
}

function responseOf(reply: HttpReply | null): HttpResponse {
  if (!Number.isInteger(reply?.status_code)) throw new Error("The host answered no status code");
  return {
    statusCode: reply?.status_code ?? 0,
    headers: reply?.headers ?? {},
    body: reply?.body ?? new Uint8Array(),
    reasonPhrase: reply?.error_message,
  };
}

const headersOf = (headers: HttpHeaders | undefined) =>
  headers && Object.keys(headers).length > 0 ? { headers } : {};

function headerOf(headers: HttpHeaders, name: string): string | undefined {
  const key = Object.keys(headers).find((each) => each.toLowerCase() === name);
  return (key && headers[key]) || undefined;
}

function withCharset(headers: HttpHeaders): HttpHeaders {
  return mapContentType(headers, (type) =>
    type.includes("charset") ? type : `${type}; charset=utf-8`,
  );
}

function mapContentType(headers: HttpHeaders, change: (type: string) => string): HttpHeaders {
  const changed = Object.entries(headers).map(([key, value]) =>
    value && key.toLowerCase() === "content-type" ? [key, change(value)] : [key, value],
  );
  return Object.fromEntries(changed);
}

/** A reply without a charset is read as UTF-8, one without a type as JSON. */
function withTextType(headers: Record<string, string>): Record<string, string> {
  const type = headers["content-type"] ?? "application/json";
  const typed = type.includes("charset") ? type : `${type};charset=utf-8`;
  return { ...headers, "content-type": typed };
}

function withOwnBoundary(headers: HttpHeaders): HttpHeaders {
  const type = headers["Content-Type"] ?? "";
  return /^multipart\/.+; boundary=/.test(type) ? headers : { ...headers, "Content-Type": null };
}

function toWire({ type, key, data, fileName, mimeType }: Part): HttpPart {
  return { type, key, data, fileName: fileName ?? null, mimeType: mimeType ?? null };
}
