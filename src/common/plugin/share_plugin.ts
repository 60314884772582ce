/*
 * Hands share requests to the host and checks what comes back. shareWithModel goes through share,
 * so a request built from a model gets the same check.
 */
import { shareChannel, type ShareRequest } from "@/channels/share";
import type { ShareModel } from "@/common/model/share_model";
import { ShareResult, type ShareType } from "@/common/model/share_type";

/** Shares through the apps that the phone has. */
export class SharePlugin {
  static readonly instance = new SharePlugin();

  private constructor() {}

  async share(request: ShareRequest): Promise<ShareResult> {
    const result = await shareChannel.invoke("share", request);
    // A null reply, or one that ShareResult does not list, throws here instead of reaching the
    // caller as a result.
    if (result === null || ShareResult[result] === undefined) {
      throw new RangeError(`${result} is no result of sharing`);
    }
    return result;
  }

  async shareWithModel(model: ShareModel, type: ShareType): Promise<ShareResult> {
    return this.share(model.toMap(type));
  }

  /**
   * A null reply counts as not installed.
   */
  async checkIfAppInstalled(name: "wechat" | "qq"): Promise<boolean> {
    return (await shareChannel.invoke("checkIfAppInstalled", { name })) === true;
  }
}
