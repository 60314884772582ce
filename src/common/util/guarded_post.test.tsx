/*
 * Pins down that postGuarded drops a stopped request once another learner has signed in. Signing
 * in as the second learner happens inside one of the two faked answers, so the change falls
 * exactly into the moment under test.
 */
import { expect, test } from "vitest";
import { secGuardChannel } from "@/channels/sec_guard";
import { signIn } from "@/common/testing_learner";
import { postGuarded } from "@/common/util/guarded_post";
import { startPhone } from "../../../demo/phone/phone";

test.each(["the answer", "the check"])(
  "a request of somebody who leaves before %s has come is not sent as the next one's",
  async (moment) => {
    const phone = await startPhone({ frame: false });
    await phone.reset();
    await signIn();
    // The first request gets 11105 and counts as stopped. The 0 is there for a second request,
    // which must not come: it would end the exchange and show up as two paths.
    const codes = [11105, 0];
    let checks = 0;
    phone.answer(secGuardChannel.name, "showVerificationView", async () => {
      checks++;
      if (moment === "the check") await signIn("13900139000");
      return true;
    });
    phone.respond("POST /qz_pay/v1/exchange", async () => {
      if (moment === "the answer") await signIn("13900139000");
      return { body: { code: codes.shift() } };
    });
    const params = { course_id: "13", amount: 12800 };
    await postGuarded("/qz_pay/v1/exchange", { params, enterFrom: "test" });
    expect(checks).toBe(moment === "the check" ? 1 : 0);
    const paths = phone.requests.map(({ path }) => path);
    expect(paths.filter((path) => path === "/qz_pay/v1/exchange")).toHaveLength(1);
  },
);
