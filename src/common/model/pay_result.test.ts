/*
 * Checks how numbers from the host become names of payment results and states, and what happens to
 * values that are not valid numbers.
 */
import { expect, test } from "vitest";
import {
  iapPayResultOf,
  iapPayStateOf,
  payResultOf,
  payResultStringFrom,
} from "@/common/model/pay_result";

test("a payment counts as paid only when the host says just that", () => {
  expect([0, 2].map(payResultOf)).toEqual(["success", "cancel"]);
  // A plain payment throws on anything odd, so that no caller can go on with a guessed result.
  for (const odd of [10, -1, "0", null]) expect(() => payResultOf(odd)).toThrow(TypeError);

  expect([0, 8, 12].map(iapPayResultOf)).toEqual(["success", "in_verify", "cancel"]);
  // A store purchase does not throw but ends as a failure; "0" must not be read as the 0 of
  // success.
  for (const odd of [-3, "0", null]) expect(iapPayResultOf(odd)).toBe("fetch_product_error");
});

test("a state that nobody knows is called unknown", () => {
  // -1 is raised to 0 and gives the first state, while the text "4" is not read as 4.
  const states = [-1, 4, 9, "4", null].map(iapPayStateOf);
  expect(states).toEqual(["request_products", "show_auth_view", "unknown", "unknown", "unknown"]);
});

test("the statistics know the results of the payment platforms only", () => {
  const results = ["exchange_fail", "in_verify", undefined] as const;
  expect(results.map(payResultStringFrom)).toEqual(["exchange_fail", "unknown", "unknown"]);
});
