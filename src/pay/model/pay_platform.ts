/** The host is told the member's number. */
export enum PayPlatform {
  aliPay,
  wx,
}
