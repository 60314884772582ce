import { QZToast } from "@/common/component/toast";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { within } from "@/toolkit/timer";

const patience = 15_000;

/** Shows `notice` meanwhile. Answers whether the learner is signed out. */
export async function signOut(notice: string): Promise<boolean> {
  const hideHud = QZToast.showProgressHud(notice);
  const isDone = await within(patience, UserAccountManager.instance.logout()).catch(() => false);
  hideHud();
  return isDone;
}
