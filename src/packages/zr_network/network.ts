/*
 * Sends HTTP requests through the host's network channel and gives the replies one common shape.
 * Plain requests pass through send, which bounds the wait, fills in a content type and replaces
 * status codes below 100. Multipart uploads use a channel method of their own and throw on such a
 * code, while downloads turn a failure into null. Request bodies become bytes before they leave,
 * and forms go out a second time as parsed fields.
 */
import {
  type HttpHeaders,
  type HttpPart,
  type HttpReply,
  networkChannel,
} from "@/channels/network";
import { asBytes, jsonOrNull } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";
import { within } from "@/toolkit/timer";

interface HttpResponse {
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
/**
 * What send reports for a status code below 100: a reply with 0 comes out as 600, so callers get a
 * response and no exception.
 */
const noAnswer = 600;
const patience = 30_000;
const uploadPatience = 120_000;

export async function get(
  url: string,
  options: { headers?: HttpHeaders } = {},
): Promise<HttpResponse> {
  // The URL constructor needs an absolute address; a relative one rejects the promise before the
  // host is asked.
  return send({ method: "GET", url: new URL(url).href, ...headersOf(options.headers) });
}

/** A map goes out as JSON where the headers say so, otherwise as the fields of a form. */
export async function post(
  url: string,
  options: { headers?: HttpHeaders; body?: Record<string, unknown> | string | Uint8Array } = {},
): Promise<HttpResponse> {
  const { headers = {}, body } = options;
  const args = { method: "POST", url: new URL(url).href };
  if (body === undefined || body instanceof Uint8Array) {
    // Bytes go out as they are, with no content type added. An empty array has length 0, which
    // spreads to nothing, so no body is sent.
    return send({ ...args, ...headersOf(headers), ...(body?.length && { body }) });
  }
  // The caller's own spelling of the key is reused, otherwise "Content-Type" and "content-type"
  // would both be in the headers.
  const key = contentTypeKey(headers) ?? "content-type";
  const type = headers[key] || (typeof body === "string" ? "text/plain" : formType);
  return send({
    ...args,
    headers: { ...headers, [key]: withCharset(type, "; ") },
    ...encoded(textBody(body, type), type),
  });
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
  // The channel takes the parts in three lists, so order is kept only among parts of the same
  // type.
  const ofType = (type: Part["type"]) => parts.filter((part) => part.type === type).map(toWire);
  const upload = networkChannel.invoke("postMultiPart", {
    url,
    queryMap: queryMap ?? null,
    headers: headers ? withOwnBoundary(headers) : null,
    stringParts: ofType("string"),
    binaryParts: ofType("binary"),
    fileParts: ofType("file"),
    timeout: timeout ?? null,
  });
  const response = responseOf(await within(uploadPatience, upload));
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
  const reply = await within(patience, networkChannel.invoke("send", args));
  const response = responseOf(reply);
  return {
    ...response,
    headers: reply?.headers ? withTextType(reply.headers) : {},
    statusCode: response.statusCode < 100 ? noAnswer : response.statusCode,
  };
}

function textBody(body: Record<string, unknown> | string, type: string): string {
  // JSON comes first because it holds for maps and strings alike. A null from jsonOrNull becomes
  // empty text, for which no body is sent.
  if (type.includes("application/json")) return jsonOrNull(body) ?? "";
  if (typeof body === "string") return body;
  if (!type.includes(formType)) throw new Error(`A map cannot be sent as "${type}"`);
  const fields = Object.entries(body).map(([key, value]) => [key, textOf(value)]);
  return new URLSearchParams(fields).toString();
}

function encoded(text: string, type: string): Partial<SendArgs> {
  if (!text) return {};
  const body = new TextEncoder().encode(text);
  if (!type.includes(formType)) return { body };
  // The fields are parsed back from the text, so a repeated key keeps its last value: "a=1&a=2"
  // gives { a: "2" }, while the body still holds both.
  return { body, bodyFields: Object.fromEntries(new URLSearchParams(text)) };
}

function responseOf(reply: HttpReply | null): HttpResponse {
  // A null reply fails here too, since undefined is no integer. The fallback to 0 below only
  // satisfies the types.
  if (!Number.isInteger(reply?.status_code)) throw new Error("The host answered no status code");
  return {
    statusCode: reply?.status_code ?? 0,
    headers: reply?.headers ?? {},
    body: asBytes(reply?.body) ?? new Uint8Array(),
    reasonPhrase: reply?.error_message,
  };
}

const headersOf = (headers: HttpHeaders | undefined) =>
  headers && Object.keys(headers).length > 0 ? { headers } : {};

function contentTypeKey(headers: HttpHeaders): string | undefined {
  return Object.keys(headers).find((key) => key.toLowerCase() === "content-type");
}

/** A reply without a charset is read as UTF-8, one without a type as JSON. */
function withTextType(headers: Record<string, string>): Record<string, string> {
  const type = headers["content-type"] ?? "application/json";
  return { ...headers, "content-type": withCharset(type, ";") };
}

function withCharset(type: string, separator: string): string {
  return type.includes("charset") ? type : `${type}${separator}charset=utf-8`;
}

function withOwnBoundary(headers: HttpHeaders): HttpHeaders {
  const type = headers["Content-Type"] ?? "";
  // Only a multipart type that already names its boundary is kept. Any other, such as
  // "multipart/form-data" alone, is replaced by null, which leaves the choice to the host.
  return /^multipart\/.+; boundary=/.test(type) ? headers : { ...headers, "Content-Type": null };
}

function toWire({ type, key, data, fileName, mimeType }: Part): HttpPart {
  return { type, key, data, fileName: fileName ?? null, mimeType: mimeType ?? null };
}
