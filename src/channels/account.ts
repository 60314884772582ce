import { EventChannel, MethodChannel } from "@/toolkit/channel";

export interface AccountReply {
  /** 0 for success, 1 for a failure. */
  code: number;
  errorMsg?: string;
  errorCode?: number;
}

interface Phone {
  areaCode: string;
  phoneNum: string;
}

interface AccountMethods {
  isLogin(): boolean;
  sendLoginAuthCode(args: Phone & { isFirstTimeSendCode: boolean | null }): AccountReply;
  sendNormalAuthCode(args: Phone): AccountReply;
  verifyNormalAuthCode(args: { authCode: string }): AccountReply;
  /** A code has four digits. */
  loginWithAuthCode(args: Phone & { authCode: string }): AccountReply;
  /** The masked number of the phone's own card, and its carrier. */
  getPhoneInfo(): { securityPhone: string; netType: "mobile" | "unicom" | "telecom" };
  oneKeyLogin(): { code: number };
  updateOneKeyLoginSettings(args: { settings: string }): void;
  logout(): boolean;
  getUserPhoneNum(): string;
  releaseLoginCallback(): void;
}

export interface AccountEvent {
  method: "session_expired_event";
  args?: boolean;
}

/** The host's account service. */
export const accountChannel = new MethodChannel<AccountMethods>(
  "com.qz.mirelo/account_plugin_method",
);
export const accountEvents = new EventChannel<AccountEvent>("com.qz.mirelo/account_plugin_event");
