/*
 * Mounts the bottom part of a challenge result against the demo phone, whose service can be made
 * to answer as a test needs. One test follows the share model through a failure and a later
 * success, the other checks the score panel when no advice has come.
 */
import { expect, test, vi } from "vitest";
import type { ShareItem, ShareModel } from "@/common/model/share_model";
import { ChallengeResultBottomWidget } from "@/course/component/duet_challenge/challenge_result_bottom_widget";
import { ChallengeResult } from "@/course/model/challenge_result";
import { buttonOf } from "@/main/testing_home";
import { showApp } from "@/toolkit/testing";
import { startPhone } from "../../../../demo/phone/phone";

type Share = (item: ShareItem, model: ShareModel | undefined) => Promise<void>;

const show = (challengeResult: ChallengeResult, onShare: Share = async () => {}) =>
  showApp(
    <ChallengeResultBottomWidget
      lessonId="1201"
      challengeResult={challengeResult}
      practice={false}
      isChallengeOnly={false}
      onAction={() => {}}
      onShare={onShare}
    />,
  );

test("quick taps share once, and what could not be had is asked for anew", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  let answer = () => {};
  // Holds back the first answer until both taps are made, so that the second one surely falls
  // while the first share is still waiting.
  const held = new Promise<void>((resolve) => (answer = resolve));
  const restore = phone.respond("GET /qz_course/v3/share_url", async () => {
    await held;
    return { status: 500 };
  });
  const onShare = vi.fn<Share>().mockResolvedValue();
  const { screen } = await show(new ChallengeResult(), onShare);
  const tap = () => buttonOf(screen, "复制链接").click();
  tap();
  tap();
  answer();
  // One single call, without a model, since each try was answered with 500.
  await expect.poll(() => onShare.mock.calls.map(([, model]) => model)).toEqual([undefined]);
  restore();
  // The failed share has already begun a new request, which may still meet the old answer. Tapping
  // again in each round covers both cases.
  await expect
    .poll(() => {
      tap();
      return onShare.mock.lastCall?.[1]?.targetUrl;
    })
    .toBeTruthy();
});

test("who has passed reads her score also when the service's advice is missing", async () => {
  await (await startPhone({ frame: false })).reset();
  // Only the score is set, which brings up the panel without a hint.
  const result = Object.assign(new ChallengeResult(), { score: 86 });
  const { screen } = await show(result);
  expect(screen.textContent).toContain("挑战得分86分");
  expect(buttonOf(screen, "重新挑战")).toBeTruthy();
});
