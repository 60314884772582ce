import { advancedGet, advancedPost } from "@/common/util/http_util";
import { CreditDetail, CreditWithdrawDetail } from "@/mine/model/credit_detail";
import { CreditInfo } from "@/mine/model/credit_info";
import { asList } from "@/toolkit/json";

interface Callbacks<T> {
  onSuccess: (result: T) => void;
  /** Gets a text to show. */
  onFailure: (message: string) => void;
}

const path = "/qz_rtc/v1/my_bonus_point";

export function getCreditInfo({ onSuccess, onFailure }: Callbacks<CreditInfo>): void {
  const build = (data: unknown) => CreditInfo.fromJson(data) ?? new CreditInfo();
  void advancedGet(path, build, onSuccess, { onFailure });
}

export function getCreditDetail(
  options: Callbacks<CreditDetail[]> & { from: Date; to: Date },
): void {
  const { from, to, onSuccess, onFailure } = options;
  const params = { from: secondsOf(from), to: secondsOf(to) };
  void advancedGet(
    `${path}/detail`,
    ({ details }) => asList(details, CreditDetail.fromJson) ?? [],
    onSuccess,
    { params, onFailure },
  );
}

export function getCreditWithdrawDetail(options: Callbacks<CreditWithdrawDetail>): void {
  const { onSuccess, onFailure } = options;
  void advancedGet(`${path}/withdraw_detail`, CreditWithdrawDetail.fromJson, onSuccess, {
    onFailure,
  });
}

/** Exchanges all points; hands on the scholarship they gave, in fen. */
export function creditExchangeScholarship({ onSuccess, onFailure }: Callbacks<number>): void {
  void advancedPost(
    "/qz_pay/v1/exchange_scholarship",
    ({ scholarship }) => (Number.isInteger(scholarship) ? (scholarship as number) : 0),
    onSuccess,
    { params: { use_all_bonus_point: 1 }, onFailure },
  );
}

function secondsOf(date: Date): number {
  return Math.trunc(date.getTime() / 1000);
}
