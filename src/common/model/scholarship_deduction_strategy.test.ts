/*
 * Checks how much scholarship each deduction rule allows for a price, a scholarship and a balance.
 */
import { expect, test } from "vitest";
import {
  DeductionLimitType,
  deductionStrategyFactory,
} from "@/common/model/scholarship_deduction_strategy";

const { rate, minimum } = DeductionLimitType;

// 30% of 999 is 299.7, rounded down to 299. Without a limitType the rate of 0.3 is ignored and
// half of 1200 counts. The minimum rule leaves 1200 to pay when the balance is 0: 2000 - 1200 =
// 800.
test.each([
  [{ limitType: rate, rate: 0.3 }, [999, 500, 0], 299],
  [{ limitType: rate, rate: 0.3 }, [999, 100, 0], 100],
  [{ rate: 0.3 }, [1200, 1000, 0], 600],
  [{ limitType: rate }, [1200, 1000, 0], 600],
  [{ limitType: minimum }, [2000, 1000, 0], 800],
  [{ limitType: minimum }, [1000, 1000, 0], 0],
  [{ limitType: minimum }, [3000, 1000, 3500], 0],
  [{ limitType: minimum }, [3000, 1000, 1500], 1000],
  [{ limitType: minimum }, [3000, 1000, 2500], 500],
])("%o deducts from %o: %i", (rule, amounts, deducted) => {
  const [price, scholarship, balance] = amounts as [number, number, number];
  const strategy = deductionStrategyFactory(rule);
  expect(strategy.calculateDeductionScholarship(price, scholarship, balance)).toBe(deducted);
});
