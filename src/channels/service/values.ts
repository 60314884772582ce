/** Often too long for a number of the page: the app sends it digit for digit, and reads either. */
export type Id = string | number | bigint;
