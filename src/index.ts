/*
 * Starts the app in the host's own element or, without a native host, on a demo phone's screen.
 */
import { main } from "@/main";

async function findScreen(): Promise<HTMLElement> {
  if (window.nativeHost) return document.getElementById("app") ?? document.body;
  const { startPhone } = await import("../demo/phone/phone");
  const phone = await startPhone();
  await phone.appOpened;
  return phone.screen;
}

void findScreen().then(main);
