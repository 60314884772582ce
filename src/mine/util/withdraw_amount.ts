import type { CreditConfig } from "@/mine/model/credit_config";

const minimum = 0.1;

/** What points are worth in cash, in fen. Undefined while that is not known. */
export function cashOf(points: number, config: CreditConfig | undefined): number | undefined {
  const ratio = config?.withdrawRatio;
  return ratio === undefined ? undefined : points * ratio;
}

/** Whether a typed amount in yuan can be withdrawn; else what is wrong with it, if that helps. */
export function checkWithdrawAmount(
  text: string,
  points: number,
  config: CreditConfig | undefined,
): { canWithdraw: boolean; error?: string } {
  if (!text) return { canWithdraw: false };
  const refuse = (error: string) => ({ canWithdraw: false, error });
  if (!/^(\d+\.?\d*|\.\d+)$/.test(text)) return refuse("请输入正确的数字");
  const most = cashOf(points, config);
  if (most === undefined) return { canWithdraw: false };
  const value = Number(text);
  if (value > most / 100) return refuse("输入金额超过积分余额");
  const least = Math.max((config?.withdrawThreshold ?? 80_000) / 100, minimum);
  if (value < least) return refuse(`最低只能提现${least.toFixed(2)}元哦`);
  if (/\.\d\d\d*[1-9]/.test(text)) return refuse("最低提现单位只能为分哦");
  return { canWithdraw: true };
}
