import { CreditConfig } from "@/common/model/credit_config";

const minimum = 0.1;

/** What points are worth in cash. */
export const cashOf = (points: number, { withdrawRatio } = new CreditConfig()) =>
  points * withdrawRatio;

/** Whether a typed amount in yuan can be withdrawn; else what is wrong with it, if that helps. */
export function checkWithdrawAmount(
  text: string,
  points: number,
  config?: CreditConfig,
): { canWithdraw: boolean; error?: string } {
  if (!text) return { canWithdraw: false };
  const refuse = (error: string) => ({ canWithdraw: false, error });
  if (!/^(\d+\.?\d*|\.\d+)$/.test(text)) return refuse("请输入正确的数字");
  const value = Number(text);
  if (value > cashOf(points, config) / 100) return refuse("输入金额超过积分余额");
  const { withdrawThreshold } = config ?? new CreditConfig();
  const least = Math.max(withdrawThreshold / 100, minimum);
  if (value < least) return refuse(`最低只能提现${least.toFixed(2)}元哦`);
  if (/\.\d\d\d*[1-9]/.test(text)) return refuse("最低提现单位只能为分哦");
  return { canWithdraw: true };
}
