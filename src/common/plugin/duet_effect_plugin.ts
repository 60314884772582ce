/*
 * Forwards each command to the host and lets its reply through only if it is a map. Any other
 * reply rejects with a TypeError that names the method, so callers can read fields without
 * checking first.
 */
import { duetEffectChannel } from "@/channels/duet_effect";
import { isMap } from "@/toolkit/json";

/** Stickers, filters and beauty settings for the camera's picture. */
export class DuetEffectPlugin {
  static readonly instance = new DuetEffectPlugin();

  readonly callMethodWithParams: typeof duetEffectChannel.invoke = async (method, ...args) => {
    const reply = await duetEffectChannel.invoke(method, ...args);
    if (!isMap(reply)) throw new TypeError(`The host answered no map to ${method}`);
    return reply;
  };

  private constructor() {}
}
