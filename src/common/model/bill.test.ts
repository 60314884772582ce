/*
 * Checks that Bill.fromJson drops a bill without a readable time or amount.
 */
import { expect, test } from "vitest";
import { Bill } from "@/common/model/bill";

test.each([{ amount: 100 }, { action_time: "soon", amount: 100 }, { action_time: "1600000000" }])(
  "the damaged bill %j is left out",
  (json) => expect(Bill.fromJson(json)).toBeUndefined(),
);

test("a bill shows the phone's own date and time", () => {
  // The month counts from 0, so 2 is March. Building the time from local parts keeps the expected
  // text right in whatever time zone the test runs.
  const time = new Date(2020, 2, 9, 8, 5, 3).getTime() / 1000;
  const bill = Bill.fromJson({
    action: 6,
    action_time: String(time),
    amount: -1999,
    course_id: 42,
  });
  expect(bill).toMatchObject({ actionTime: "2020-3-9  08:05:03", amount: -1999, courseId: "42" });
});
