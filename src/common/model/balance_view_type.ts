/** The pages of the wallet, in their order. */
export enum BalanceViewType {
  balance,
  scholarship,
}
