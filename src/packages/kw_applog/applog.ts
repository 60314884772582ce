import { applogChannel } from "@/channels/applog";

export function onEventV3(event: string, options: { extMap?: Record<string, unknown> } = {}): void {
  const extJsonStr = encode(options.extMap);
  // An event that the host does not take is lost.
  applogChannel.invoke("onEventV3", { event, extJsonStr }).catch(() => {});
}

function encode(map: Record<string, unknown> | undefined): string | null {
  try {
    return JSON.stringify(map) ?? null;
  } catch {
    return null;
  }
}
