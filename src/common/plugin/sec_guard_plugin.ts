import { secGuardChannel } from "@/channels/sec_guard";
import { onQZEvent } from "@/common/util/applog";
import { Alog } from "@/packages/zr_alog/alog";

const tag = "sec_guard";

/** The check that a learner passes when risk control has stopped a request. */
export class SecGuardPlugin {
  static readonly instance = new SecGuardPlugin();

  private constructor() {}

  /** `errorCode` is the service's, as it came. Answers whether the learner has passed. */
  async showVerificationViewWith(options: {
    enterFrom: string;
    errorCode: unknown;
  }): Promise<boolean> {
    const { enterFrom, errorCode } = options;
    void Alog.info(tag, "显示风控验证窗口");
    onQZEvent("risk_msg", { extMap: { enter_from: enterFrom } });
    if (typeof errorCode !== "number" || !Number.isInteger(errorCode)) {
      void Alog.error(tag, "风控错误码参数错误");
      return false;
    }
    const passed = (await secGuardChannel.invoke("showVerificationView", { errorCode })) === true;
    if (passed) void Alog.info(tag, "风控验证成功");
    else void Alog.error(tag, "风控验证失败");
    return passed;
  }
}
