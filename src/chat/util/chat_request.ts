import { get, messageOf, type Params, post } from "@/common/util/http_util";
import { maskSecrets } from "@/common/util/mask_secrets";
import { Alog } from "@/packages/zr_alog/alog";
import { guarded } from "@/toolkit/guarded";
import { isMap, type JsonMap } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";

const tag = "chat_http_utils";

/** One of the two is called, once. A failure comes with a text to show, and is in the log. */
export interface Callbacks<T> {
  onSuccess?: ((answer: T) => void) | undefined;
  onFailure?: ((message: string) => void) | undefined;
}

interface ChatRequest<T> extends Callbacks<T> {
  params?: Params | undefined;
  /** Makes the answer of the reply's data. */
  read: (data: JsonMap) => T;
}

export const chatLog = (text: string) => void Alog.info(tag, maskSecrets(text));
export const logChatError = (text: string) => void Alog.error(tag, maskSecrets(text));

export const chatGet = <T>(path: string, request: ChatRequest<T>) => send(get, path, request);

export const chatPost = <T>(path: string, request: ChatRequest<T>) => send(post, path, request);

/** Sends the parameters as JSON. */
export const chatPostJson = <T>(path: string, request: ChatRequest<T>) =>
  send(post, path, request, { "Content-Type": "application/json" });

/** For a reply that says nothing. */
export const nothing = (): void => {};

function send<T>(
  method: typeof get,
  path: string,
  { params, read, onSuccess, onFailure }: ChatRequest<T>,
  headers?: Record<string, string>,
): void {
  const fail = (reason: string, message = reason) => {
    logChatError(`${path} ${reason}`);
    onFailure?.(message);
  };
  const take = (envelope: JsonMap) => {
    const { code, data } = envelope;
    if (code !== 0) {
      return fail(`errCode:${textOf(code)}, ${textOf(envelope)}`, messageOf(envelope));
    }
    if (data != null && !isMap(data)) throw new TypeError("data is no object");
    const answer = read(data ?? {});
    // An error of the caller's is no failure of the request.
    guarded(() => onSuccess?.(answer));
  };
  void method(path, take, { params, headers, errorCallback: fail });
}
