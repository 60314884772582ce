/*
 * Runs the verification against the demo phone, first through its slider and its close button,
 * then with a forced null reply, and checks the boolean that callers get.
 */
import { beforeEach, expect, test } from "vitest";
import { page } from "vitest/browser";
import { secGuardChannel } from "@/channels/sec_guard";
import { SecGuardPlugin } from "@/common/plugin/sec_guard_plugin";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
});

const verify = (errorCode: unknown) =>
  SecGuardPlugin.instance.showVerificationViewWith({ enterFrom: "login", errorCode });

test("a learner passes the check by the slider, or closes it", async () => {
  const passed = verify(1104);
  await page.getByRole("slider").fill("100");
  expect(await passed).toBe(true);
  const closed = verify(1104);
  await page.getByText("关闭").click();
  expect(await closed).toBe(false);
});

test("nothing is shown for a code that is no number, yet the event is reported", async () => {
  // The string "1104" fails the integer check, so the channel is not called, but risk_msg has been
  // reported before that check.
  expect(await verify("1104")).toBe(false);
  expect(phone.calls.some(({ channel }) => channel === secGuardChannel.name)).toBe(false);
  expect(JSON.stringify(phone.calls)).toContain("risk_msg");

  // Only a reply of exactly true passes, so null counts as a failure.
  phone.answer(secGuardChannel.name, "showVerificationView", null);
  expect(await verify(1104)).toBe(false);
});
