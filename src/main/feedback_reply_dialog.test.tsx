/*
 * Drives the check for an answered feedback on a demo phone that shows a bare home view. The
 * request itself is replaced by a spy that says yes, so what differs between the tests is how the
 * app was opened, who is signed in and what is tapped. The result is read from the screen's text,
 * the routes and the calls that reached the log channel.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { alogChannel } from "@/channels/alog";
import { deviceChannel } from "@/channels/device";
import { currentSceneName } from "@/common/util/common_page_observer";
import { setLearner } from "@/common/util/learner";
import {
  checkFeedbackReply,
  closeFeedbackReplayDialogIfNeeded,
} from "@/main/feedback_reply_dialog";
import { buttonOf, showHome } from "@/main/testing_home";
import { FeedbackManager } from "@/mine/manager/feedback_manager";
import type { TestApp } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../demo/phone/phone";

const notice = "您反馈的问题，已经被Mirelo君回复";
let phone: Phone;
let app: TestApp;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  app = await showHome();
  vi.spyOn(FeedbackManager, "checkHasFeedbackReply").mockResolvedValue(true);
});

test("a new answer is told of, and opens by a tap", async () => {
  await checkFeedbackReply();
  await expect.poll(() => app.screen.textContent).toContain(notice);
  buttonOf(app.screen, "查看").click();
  await expect.poll(currentSceneName).toBe("FeedbackHistoryPage");
  // Two routes are the home view and the history, so the dialog has left the stack by then.
  expect(app.navigator.routes).toHaveLength(2);
});

test("who finds the way to the answer alone is not told any more", async () => {
  await checkFeedbackReply();
  await expect.poll(() => app.screen.textContent).toContain(notice);
  closeFeedbackReplayDialogIfNeeded();
  await expect.poll(() => app.screen.textContent).toBe("home");
});

test("an answer to somebody who has gone meanwhile is told to nobody else", async () => {
  setLearner("anna");
  // The learner changes while the request is still running, so the yes that it returns belongs to
  // anna and no longer to bella.
  vi.mocked(FeedbackManager.checkHasFeedbackReply).mockImplementation(async () => {
    setLearner("bella");
    return true;
  });
  await checkFeedbackReply();
  // A dialog that must not come cannot be polled for, so the test gives it 50 ms to appear.
  await wait(50);
  expect(app.screen.textContent).toBe("home");
});

// Both cases end without a notice but by different ways: true returns early and logs nothing, null
// throws inside the check and leaves one line in the log.
test.each([
  ["a notification of the answer that opened the app", true, 0],
  ["a phone that gives no answer", null, 1],
])("%s brings no notice", async (_, launched, errors) => {
  phone.answer(deviceChannel.name, "isLaunchedByFeedbackNotification", launched);
  await checkFeedbackReply();
  await wait(50);
  expect(app.screen.textContent).toBe("home");
  const lines = phone.calls
    .filter(({ channel, method }) => channel === alogChannel.name && method === "alog_error")
    .map(({ args }) => (args as { message: string }).message);
  expect(lines.filter((line) => line.startsWith("check feedback reply error: "))).toHaveLength(
    errors,
  );
});
