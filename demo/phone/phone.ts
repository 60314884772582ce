import { connectLine } from "../service/push";
import { appLine } from "./app_line";
import { followBrowser } from "./browser";
import { channels } from "./channels";
import { Frame } from "./frame";
import { Phone } from "./host";
import { finishReset } from "./storage";

export type { Phone };

declare global {
  interface Window {
    phone?: Phone;
    /** Runs before the app starts. */
    phoneSetup?: (phone: Phone) => unknown;
  }
}

export async function startPhone({ frame = true } = {}): Promise<Phone> {
  if (frame) await finishReset();
  const phone = new Phone(frame ? new Frame() : undefined);
  for (const serve of channels) serve(phone);
  appLine.connect(phone);
  connectLine(phone.line);
  if (frame) followBrowser(phone);
  window.phone = phone;
  await window.phoneSetup?.(phone);
  return phone;
}
