import { serveCamera } from "./camera";
import { serveFiles } from "./files";
import { serveNetwork } from "./network";
import type { Phone } from "./phone";
import { servePlatform } from "./platform";

/** What the phone can do: one file for each channel, which registers its answers on the phone. */
export const channels: ((phone: Phone) => void)[] = [
  servePlatform,
  serveFiles,
  serveNetwork,
  serveCamera,
];
