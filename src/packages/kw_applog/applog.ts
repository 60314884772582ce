import { applogChannel } from "@/channels/applog";
import { jsonOrNull } from "@/toolkit/json";

export function onEventV3(event: string, options: { extMap?: Record<string, unknown> } = {}): void {
  const extJsonStr = jsonOrNull(options.extMap);
  // An event that the host does not take is lost.
  applogChannel.invoke("onEventV3", { event, extJsonStr }).catch(() => {});
}
