export enum DeductionLimitType {
  rate,
  minimum,
}

export interface DeductionRule {
  limitType?: DeductionLimitType | undefined;
  /** The share of the price that may be paid with scholarship. */
  rate?: number | undefined;
  /** The part of the price that is always paid from the balance. */
  amount?: number | undefined;
}

/** Answers how much scholarship goes towards a price. */
export interface DeductionStrategy {
  calculateDeductionScholarship(price: number, scholarship: number, balance: number): number;
}

export class RateDeduction implements DeductionStrategy {
  constructor(private readonly rate = 0.5) {}

  calculateDeductionScholarship(price: number, scholarship: number): number {
    return Math.min(Math.floor(price * this.rate), scholarship);
  }
}

class MinimumDeduction implements DeductionStrategy {
  constructor(private readonly amount = 1200) {}

  calculateDeductionScholarship(price: number, scholarship: number, balance: number): number {
    if (balance === 0) return Math.min(Math.max(price - this.amount, 0), scholarship);
    return Math.min(Math.max(price - balance, 0), scholarship);
  }
}

export function deductionStrategyFactory(rule: DeductionRule): DeductionStrategy {
  if (rule.limitType === DeductionLimitType.minimum) return new MinimumDeduction(rule.amount);
  const isRate = rule.limitType === DeductionLimitType.rate;
  return new RateDeduction(isRate ? rule.rate : undefined);
}
