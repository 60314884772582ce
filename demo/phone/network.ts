/*
 * Carries the app's HTTP calls. Each handler turns its arguments into one exchange, which is noted
 * first and then answered by a tester's script, by the service inside the page or by a real fetch.
 * A failure while asking comes back as a reply with status_code 0 instead of a rejection, and the
 * handlers make of it what their own callers get. Only replies for the service's hosts are
 * counted, delayed or lost.
 */
import { type HttpHeaders, type HttpReply, networkChannel } from "@/channels/network";
import { HostError } from "@/toolkit/channel";
import { accountHeader } from "../service/accounts";
import { service, serviceHosts } from "../service/service";
import { signedInAccount } from "./account";
import { writeFile } from "./file_store";
import { temporary } from "./files";
import type { Phone } from "./host";
import { type AppRequest, readBody, readReply, replyOf, scriptedReply, uploadOf } from "./http";
import { note } from "./journal";

interface Exchange {
  method: string;
  url: URL;
  headers: Record<string, string>;
  payload?: Uint8Array | FormData | undefined;
  /** The payload as a tester reads it. */
  body: unknown;
}

/** Of the service, since the page was loaded. */
let replies = 0;

export function serveNetwork(phone: Phone): void {
  phone.serve(networkChannel, {
    send: ({ method, url, headers, body }) => {
      const texts = textsOf(headers);
      // Headers finds the type however the app spells the key's case.
      const type = new Headers(texts).get("content-type") ?? "";
      return exchange(phone, {
        method,
        url: new URL(url),
        headers: texts,
        payload: body,
        body: readBody(body, type),
      });
    },

    postMultiPart: async (args) => {
      const url = new URL(args.url);
      for (const [key, value] of Object.entries(args.queryMap ?? {})) {
        // A parameter of the same name already in the address is replaced.
        url.searchParams.set(key, String(value));
      }
      const parts = [...args.stringParts, ...args.binaryParts, ...args.fileParts];
      // Not awaited, so that the timeout can race it. The payload is awaited before, so building
      // it does not count against the timeout.
      const reply = exchange(phone, {
        method: "POST",
        url,
        headers: withoutType(textsOf(args.headers)),
        payload: await uploadOf(parts),
        body: Object.fromEntries(
          parts.map(({ key, type, data, fileName, mimeType }) => [
            key,
            type === "string" ? data : { fileName, mimeType, data },
          ]),
        ),
      });
      // The timeout comes in seconds: 0.01 waits 10 ms, null waits without limit. Losing the race
      // does not cancel the request, its reply is merely ignored.
      const first =
        args.timeout === null ? reply : Promise.race([reply, timeOut(args.timeout * 1000)]);
      // A status_code of 0, be it from a timeout, a missing network or a failed fetch, becomes 600
      // here; the error message stays.
      return first.then((answer) =>
        answer.status_code ? answer : { ...answer, status_code: 600 },
      );
    },

    downloadFile: async ({ url, fileName, path, headers }) => {
      const address = new URL(url);
      // Without a file name the last piece of the address serves: /avatar/10001.svg gives
      // 10001.svg.
      const name = fileName ?? address.pathname.split("/").at(-1);
      const reply = await exchange(phone, {
        method: "GET",
        url: address,
        headers: textsOf(headers),
        body: null,
      });
      if (reply.status_code !== 200 || !reply.body) {
        throw new HostError({ code: "download", message: `${url}: ${reply.status_code}` });
      }
      // A missing path drops out instead of leaving an empty piece between two slashes.
      const tempFilePath = [temporary, path, name].filter(Boolean).join("/");
      await writeFile(tempFilePath, reply.body);
      return { tempFilePath };
    },
  });
}

async function exchange(phone: Phone, sent: Exchange): Promise<HttpReply> {
  const { method, url, headers, payload, body } = sent;
  const account = signedInAccount();
  const request: AppRequest = {
    method,
    path: url.pathname,
    query: Object.fromEntries(url.searchParams),
    headers,
    body,
  };
  // Noted before the connection is looked at, so a tester also sees requests that never got out.
  note(phone.requests, request);
  if (phone.connection === "none") return { status_code: 0, error_message: "No network" };

  const isOurs = serviceHosts.has(url.hostname);
  if (isOurs && phone.frame) await latency();
  // A function, so that a script decides whether the real answer is fetched at all. Each call
  // builds its own Request, because a body can be read only once.
  const ask = async (): Promise<HttpReply> => {
    try {
      const message = new Request(url, {
        method,
        headers: isOurs && account ? { ...headers, [accountHeader]: account } : headers,
        body: payload as BodyInit | undefined,
      });
      if (!isOurs) return await replyOf(await fetch(message));
      return await phone.line.replyFirst(askService(message, payload));
    } catch (error) {
      return { status_code: 0, error_message: String(error) };
    }
  };
  // The key holds neither host nor query, as in "POST /words", so a script answers that path on
  // every host.
  const scripted = phone.responses.get(`${method} ${request.path}`);
  const answer = async () =>
    scripted ? scriptedReply(await scripted(request, async () => readReply(await ask()))) : ask();
  if (!isOurs) return answer();
  const reply = await phone.late(answer());
  replies++;
  // With a loss of 3 the replies 3, 6, 9 and so on never settle, though the request itself has
  // been carried out.
  return phone.loss > 0 && replies % phone.loss === 0 ? new Promise(() => {}) : reply;
}

async function askService(message: Request, payload: Exchange["payload"]): Promise<HttpReply> {
  // The form goes along beside the request, so that the service need not read the files back out
  // of its body.
  const form = payload instanceof FormData ? payload : undefined;
  return replyOf(await service.fetch(message, { form }));
}

function latency(): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, 30 + Math.random() * 90));
}

function textsOf(headers: HttpHeaders | null | undefined): Record<string, string> {
  const entries = Object.entries(headers ?? {});
  // A header whose value is null is left out: { "Content-Type": null } gives {}.
  return Object.fromEntries(entries.flatMap(([key, text]) => (text === null ? [] : [[key, text]])));
}

/** The type of an upload names its boundary, which the browser draws. */
function withoutType(headers: Record<string, string>): Record<string, string> {
  const entries = Object.entries(headers);
  return Object.fromEntries(entries.filter(([key]) => key.toLowerCase() !== "content-type"));
}

function timeOut(milliseconds: number): Promise<HttpReply> {
  // Resolves instead of rejecting, so that the race ends in an ordinary reply.
  const reply = { status_code: 0, error_message: "Timed out" };
  return new Promise((resolve) => setTimeout(() => resolve(reply), milliseconds));
}
