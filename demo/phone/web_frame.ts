import { service, serviceHosts } from "../service/service";

/** Links of such pages lead to the service too, so the phone follows them. */
const linkScript = `<script>
  addEventListener("click", (event) => {
    const link = event.target.closest("a[href]");
    if (!link) return;
    event.preventDefault();
    parent.postMessage({ openLink: link.getAttribute("href") }, "*");
  });
</script>`;

export function webFrame(): HTMLIFrameElement {
  const frame = document.createElement("iframe");
  frame.sandbox.add("allow-scripts", "allow-forms", "allow-popups");
  return frame;
}

/** Pages of the service come with a script of the phone's. */
export async function loadPage(frame: HTMLIFrameElement, url: string, script = ""): Promise<void> {
  if (serviceHosts.has(new URL(url).hostname)) {
    const reply = await service.fetch(new Request(url));
    frame.srcdoc = linkScript + script + (await reply.text());
  } else {
    frame.src = url;
  }
}
