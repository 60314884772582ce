/*
 * Tells the host which server address to use for logs, or to go back from it. Both methods answer
 * the host's boolean; a null reply counts as false, and a reply of another type rejects.
 */
import { logConfigChannel } from "@/channels/log_config";
import { booleanReply } from "@/common/plugin/host_reply";

/** Where the analytics events go. */
export class LogConfigPlugin {
  static readonly instance = new LogConfigPlugin();

  private constructor() {}

  async setLogServerAddressTo(serverAddress: string): Promise<boolean> {
    const reply = logConfigChannel.invoke("setLogServerAddress", { serverAddress });
    return booleanReply(reply);
  }

  async resetLogSerAddress(): Promise<boolean> {
    const reply = logConfigChannel.invoke("resetServerAddress");
    return booleanReply(reply);
  }
}
