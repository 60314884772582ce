import { currentAccount } from "@/common/manager/account_state";
import { onEventV3 } from "@/packages/kw_applog/applog";

/** Reports what the learner does. Entries without a value are taken out of the map. */
export function onQZEvent(
  eventName: string,
  { extMap = {} }: { extMap?: Record<string, unknown> } = {},
): void {
  const { isLogin, isPaid, user, curUserTypeString } = currentAccount.state;
  for (const key of Object.keys(extMap)) {
    if (extMap[key] == null) delete extMap[key];
  }
  extMap.paidUser = String(isPaid);
  extMap.login = String(isLogin);
  if (isLogin) {
    extMap.user_id = integerOf(user?.userId ?? "0");
    extMap.username = user?.nickname ?? "";
    extMap.account_type = curUserTypeString;
  }
  onEventV3(eventName, { extMap });
}

/** Rounded, a long id would be somebody else's. */
function integerOf(id: string): number | bigint | string {
  if (Number.isSafeInteger(Number(id))) return Number(id);
  return /^\d+$/.test(id) ? BigInt(id) : id;
}
