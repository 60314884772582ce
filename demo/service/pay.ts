import { type Account, accounts } from "./accounts";

/** Credits a top-up that has been paid. */
export function topUp(account: Account, amount: number): void {
  const bill = { action: 1, time: Math.floor(Date.now() / 1000), desc: "充值", amount };
  accounts.put({
    ...account,
    paying: true,
    balance: account.balance + amount,
    balanceBills: [...account.balanceBills, bill],
  });
}
