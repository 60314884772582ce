import { MethodChannel } from "@/toolkit/channel";

interface ApplogMethods {
  /** The parameters are JSON text. */
  onEventV3(args: { event: string; extJsonStr: string | null }): void;
}

/** The host's analytics. */
export const applogChannel = new MethodChannel<ApplogMethods>("kw_applog");
