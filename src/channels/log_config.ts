import { MethodChannel } from "@/toolkit/channel";

/** Where the host sends the analytics events. */
export const logConfigChannel = new MethodChannel<{
  setLogServerAddress(args: { serverAddress: string }): boolean;
  resetServerAddress(): boolean;
}>("com.edu.qz.mirelo/log_config_plugin");
