import { UserAccountManager } from "@/common/manager/user_account_manager";
import { ask, askFor, get, post } from "@/common/util/http_util";
import { moveMoney } from "@/common/util/move_money";
import { CreditDetail, CreditWithdrawDetail } from "@/mine/model/credit_detail";
import { CreditInfo } from "@/mine/model/credit_info";
import { asInt, asList } from "@/toolkit/json";

// All answer a text to show where they fail.

const path = "/qz_rtc/v1/my_bonus_point";

export const getCreditInfo = () => askFor(get, path, CreditInfo.fromJson);

export function getCreditDetail(from: Date, to: Date): Promise<CreditDetail[] | string> {
  return askFor(
    get,
    `${path}/detail`,
    ({ details }) => asList(details ?? [], CreditDetail.fromJson),
    { from: secondsOf(from), to: secondsOf(to) },
  );
}

export const getCreditWithdrawDetail = () =>
  askFor(get, `${path}/withdraw_detail`, CreditWithdrawDetail.fromJson);

/** Exchanges all points; answers the scholarship they gave. */
export async function creditExchangeScholarship(): Promise<number | string> {
  const account = UserAccountManager.instance;
  const { creditPoint = 0, scholarship = 0 } = account.user ?? {};
  const { result } = await moveMoney({
    name: `${creditPoint} points`,
    send: () => ask(post, "/qz_pay/v1/exchange_scholarship", { use_all_bonus_point: 1 }),
    read: (data) => asInt(data.scholarship),
    look: async () => {
      const money = await account.getUserBalance();
      if (typeof money === "string" || money.creditPoint >= creditPoint) return undefined;
      return money.scholarship > scholarship ? money.scholarship - scholarship : undefined;
    },
  });
  return result;
}

function secondsOf(date: Date): number {
  return Math.trunc(date.getTime() / 1000);
}
