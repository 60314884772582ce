/*
 * Answers the app's account channel: codes by text message, login by code or by the phone's own
 * number, and logout. Both logins end in `signIn`, which keeps the account's id in `localStorage`;
 * the other answers read the login state from there. The accounts themselves live in the demo's
 * store, which must be loaded before they are looked up.
 */
import { accountChannel, type AccountReply } from "@/channels/account";
import { accountOfPhone, accounts, ownPhoneNumber, takeGuestMoney } from "../service/accounts";
import { store } from "../service/store";
import type { Phone } from "./host";

const signedInKey = "phone/signed_in_account";
const smsCode = "1234";
const accepted: AccountReply = { code: 0 };

/** The id of the account that the phone is signed in with; it lasts over a restart. */
export function signedInAccount(): string | null {
  return localStorage.getItem(signedInKey);
}

/** Signs in with any mainland number and the code 1234, or with the phone's own card. */
export function serveAccount(phone: Phone): void {
  // The reply waits until the store is saved, so a restart right after the login still finds the
  // account.
  const signIn = async (phoneNum: string): Promise<AccountReply> => {
    await store.load();
    const { id } = accountOfPhone(phoneNum);
    takeGuestMoney(id);
    localStorage.setItem(signedInKey, id);
    await store.saved();
    return accepted;
  };
  const sendCode = ({ phoneNum }: { phoneNum: string }): AccountReply => {
    if (phone.connection === "none") return refused("网络不可用，请检查网络");
    // Tests only for 6 to 15 digits, not for a real prefix.
    return /^\d{6,15}$/.test(phoneNum) ? accepted : refused("手机号格式不正确");
  };
  const checkCode = ({ authCode }: { authCode: string }): AccountReply =>
    authCode === smsCode ? accepted : refused("验证码错误，请重新输入");

  phone.serve(accountChannel, {
    isLogin: () => signedInAccount() !== null,
    sendLoginAuthCode: sendCode,
    sendNormalAuthCode: sendCode,
    verifyNormalAuthCode: checkCode,
    // A wrong code returns its refusal before any account is touched.
    loginWithAuthCode: async (args) => {
      const reply = checkCode(args);
      return reply.code === 0 ? signIn(args.phoneNum) : reply;
    },
    // Hides the four digits after the first three: 12345678901 becomes 123****8901.
    getPhoneInfo: () => ({
      securityPhone: ownPhoneNumber.replace(/(\d{3})\d{4}/, "$1****"),
      netType: "mobile" as const,
    }),
    oneKeyLogin: () => signIn(ownPhoneNumber),
    updateOneKeyLoginSettings: () => {},
    logout: () => {
      localStorage.removeItem(signedInKey);
      return true;
    },
    // Gives an empty text when nobody is signed in or the account is unknown.
    getUserPhoneNum: async () => {
      await store.load();
      return accounts.get(signedInAccount() ?? "")?.phone ?? "";
    },
    releaseLoginCallback: () => {},
  });
}

function refused(errorMsg: string): AccountReply {
  return { code: 1, errorMsg };
}
