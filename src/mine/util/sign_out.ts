import { QZToast } from "@/common/component/toast";
import { UserAccountManager } from "@/common/manager/user_account_manager";

/** Shows `notice` meanwhile. Answers whether the learner is signed out. */
export async function signOut(notice: string): Promise<boolean> {
  QZToast.showProgressHud(notice);
  const isDone = await UserAccountManager.instance.logout().catch(() => false);
  QZToast.dismissHud();
  return isDone;
}
