import { service, serviceHosts } from "../service/service";

export function webFrame(): HTMLIFrameElement {
  const frame = document.createElement("iframe");
  frame.sandbox.add("allow-scripts", "allow-forms", "allow-popups");
  return frame;
}

/** Pages of the service come with a script of the phone's. */
export async function loadPage(
  frame: HTMLIFrameElement,
  url: string,
  script: string,
): Promise<void> {
  if (serviceHosts.has(new URL(url).hostname)) {
    const reply = await service.fetch(new Request(url));
    frame.srcdoc = script + (await reply.text());
  } else {
    frame.src = url;
  }
}
