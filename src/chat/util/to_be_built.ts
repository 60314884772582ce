import { Alog } from "@/packages/zr_alog/alog";

/** Holds the place of a function that is still to be written, and says so when it is called. */
export function toBeBuilt<F extends (...args: never[]) => void | Promise<void>>(name: string): F {
  const tell = async () => void Alog.warn("chat", `${name} is still to be built`);
  return tell as unknown as F;
}
