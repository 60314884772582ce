import { ask, get, isRefusal, type Params, post, readReply } from "@/common/util/http_util";
import { maskSecrets } from "@/common/util/mask_secrets";
import { Alog } from "@/packages/zr_alog/alog";
import type { JsonMap } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";
import { Timer } from "@/toolkit/timer";

const tag = "chat_http_utils";

/** One of the two is called, once. */
export interface Callbacks<T> {
  onSuccess?: ((answer: T) => void) | undefined;
  /** With a text to show. Only a refusal would come again. */
  onFailure?: ((message: string, isRefused: boolean) => void) | undefined;
}

interface ChatRequest<T> extends Callbacks<T> {
  params?: Params | undefined;
  /** Makes the answer of the reply's data; throws when it cannot be read. */
  read: (data: JsonMap) => T;
}

export const chatLog = (text: string) => void Alog.info(tag, maskSecrets(text));
export const logChatError = (text: string) => void Alog.error(tag, maskSecrets(text));

export const chatGet = <T>(path: string, request: ChatRequest<T>) => void send(get, path, request);

export const chatPost = <T>(path: string, request: ChatRequest<T>) =>
  void send(post, path, request);

/** Sends the parameters as JSON. */
export const chatPostJson = <T>(path: string, request: ChatRequest<T>) =>
  void send(post, path, request, { "Content-Type": "application/json" });

/** For a reply that says nothing. */
export const nothing = (): void => {};

async function send<T>(
  method: typeof get,
  path: string,
  { params, read, onSuccess, onFailure }: ChatRequest<T>,
  headers?: Record<string, string>,
): Promise<void> {
  const reply = await ask(method, path, params, { headers });
  const result = readReply(reply, (data) => ({ answer: read(data) }));
  if (typeof result !== "string") return onSuccess?.(result.answer);
  logChatError(`${path} ${textOf(reply)}`);
  onFailure?.(result, isRefusal(reply));
}

const firstPause = 500;
const mostTries = 8;

/** Has a request sent again, after pauses that grow, until it is answered or not worth it. */
export function untilAnswered<T>(
  request: (callbacks: Callbacks<T>) => unknown,
  { onSuccess, onFailure }: Callbacks<T>,
  tries = 1,
): void {
  request({
    onSuccess,
    onFailure: (message, isRefused) => {
      if (isRefused || tries === mostTries) return onFailure?.(message, isRefused);
      const pause = firstPause * 2 ** (tries - 1);
      Timer.once(pause, () => untilAnswered(request, { onSuccess, onFailure }, tries + 1));
    },
  });
}
