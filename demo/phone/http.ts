import type { HttpPart, HttpReply } from "@/channels/network";
import { parseJson } from "@/toolkit/json";
import { readFile } from "./file_store";

/** A request of the app as a tester sees it. */
export interface AppRequest {
  method: string;
  path: string;
  query: Record<string, string>;
  headers: Record<string, string>;
  /** Read where it is JSON, a form or an upload; else its text, or null without one. */
  body: unknown;
}

export interface ScriptedReply {
  status?: number;
  headers?: Record<string, string>;
  /** Bytes and texts go as they are, all else as JSON. */
  body?: unknown;
}

/** `real` asks the service; what is JSON in its reply has been read. */
export type Responder = (
  request: AppRequest,
  real: () => Promise<ScriptedReply>,
) => ScriptedReply | Promise<ScriptedReply>;

export function readBody(bytes: Uint8Array | undefined, type: string): unknown {
  if (!bytes?.length) return null;
  const text = new TextDecoder().decode(bytes);
  if (type.includes("x-www-form-urlencoded")) return Object.fromEntries(new URLSearchParams(text));
  if (!type.includes("json")) return text;
  try {
    return parseJson(text);
  } catch {
    return text;
  }
}

export async function replyOf(response: Response): Promise<HttpReply> {
  return {
    status_code: response.status,
    headers: Object.fromEntries(response.headers),
    body: new Uint8Array(await response.arrayBuffer()),
    error_message: response.statusText,
  };
}

export function scriptedReply({ status = 200, headers, body = null }: ScriptedReply): HttpReply {
  const isText = typeof body === "string";
  return {
    status_code: status,
    headers: headers ?? { "content-type": isText ? "text/plain" : "application/json" },
    body:
      body instanceof Uint8Array
        ? body
        : new TextEncoder().encode(isText ? body : JSON.stringify(body)),
  };
}

export function readReply({ status_code = 0, headers = {}, body }: HttpReply): ScriptedReply {
  const type = headers["content-type"] ?? "";
  return {
    status: status_code,
    headers,
    body: type.includes("json") ? readBody(body, type) : body,
  };
}

export async function uploadOf(parts: HttpPart[]): Promise<FormData> {
  const form = new FormData();
  for (const { key, type, data, fileName, mimeType } of parts) {
    if (type === "string") {
      form.append(key, String(data));
      continue;
    }
    const bytes = typeof data === "string" ? await readFile(data) : data;
    const file = new Blob([new Uint8Array(bytes)], { type: mimeType ?? "" });
    form.append(key, file, fileName ?? key);
  }
  return form;
}
