import { currentAccount } from "@/common/manager/account_state";
import { IMClient } from "@/packages/zr_im/im_client";

/** Whose data is kept on this phone just now; undefined when that is not known yet. */
export function cacheOwner(): string | undefined {
  const { user, isLogin } = currentAccount.state;
  if (isLogin) return user?.userId;
  // After a sign-out the messenger has the former account for a while.
  return IMClient.userId?.startsWith("22") ? IMClient.userId : undefined;
}
