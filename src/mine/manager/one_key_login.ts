import { hosts } from "@/common/constant/hosts";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { monitorStatusAndDuration } from "@/packages/zr_monitor/monitor";
import { textOf } from "@/toolkit/text_of";

const carriers = {
  mobile: { title: "中国移动", terms: "/resources/html/contract.html" },
  unicom: { title: "中国联通", terms: "/authz/resource/html/disclaimer.html?fromsdk=true" },
  telecom: { title: "中国电信", terms: "/sdk/agreement/detail.do?hidetop=true" },
};

let phone: string | undefined;
let carrier: keyof typeof carriers | undefined;

/** Whether the learner can sign in with the number of the phone's own card. */
export const oneKeyLogin = {
  /** Masked by the carrier. */
  get phone(): string {
    return phone ?? "";
  },

  get carrierTitle(): string | undefined {
    return carrier && carriers[carrier]?.title;
  },

  get termsUrl(): string | undefined {
    return carrier && hosts.carrier + carriers[carrier]?.terms;
  },

  get isEnabled(): boolean {
    return Boolean(phone) && this.carrierTitle !== undefined;
  },

  /** Until the phone is asked again. */
  disable(): void {
    phone = undefined;
  },
};

export async function updatePhoneInfo(): Promise<void> {
  try {
    const info = await UserAccountManager.instance.getPhoneInfo();
    phone = info?.securityPhone;
    carrier = info?.netType;
    const { isEnabled } = oneKeyLogin;
    monitorStatusAndDuration("get_phone_info", isEnabled ? 1 : 0, isEnabled ? {} : { ...info });
  } catch (error) {
    phone = undefined;
    carrier = undefined;
    monitorStatusAndDuration("get_phone_info", 0, { errMsg: textOf(error) });
  }
}
