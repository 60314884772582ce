import { UserAccountManager } from "@/common/manager/user_account_manager";

/**
 * Signs in the learner whose card is in the demo phone: she has money, courses and friends. With
 * another number a newcomer signs in.
 */
export async function signIn(phoneNumber = "13800138000"): Promise<void> {
  await UserAccountManager.instance.loginWithAuthCode("+86", phoneNumber, "1234", "test");
}
