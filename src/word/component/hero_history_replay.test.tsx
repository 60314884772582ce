/*
 * Plays a small past event on the simulated phone and checks the text of each stage, from the
 * opening count-down to the prize. A second test takes the network away and expects a film to
 * report its end all the same. The steps of the first test build on each other, since each wait
 * starts where the last one stopped.
 */
import { expect, test, vi } from "vitest";
import { holdFrames, showApp } from "@/toolkit/testing";
import { HeroHistoryReplay } from "@/word/component/hero_history_replay";
import { HeroReplay } from "@/word/component/hero_replay";
import { HistoryEvent } from "@/word/model/hero_event";
import { startPhone } from "../../../demo/phone/phone";

const question = { id: 1, text: "apple", options: ["苹果", "香蕉"], answer: 0, duration: 1000 };
/**
 * The short extra_time lets the answer and the prize pass quickly, so both fit into the last
 * waits.
 */
const historyEvent = new HistoryEvent({
  event_name: "第一场",
  extra_time: 20,
  reward: 5000,
  passed_cnt: 12,
  questions: [question],
  question_statis: { 1: { options: [12, 3], revival_cnt: 2 } },
});

test(
  "a past event is played to its prize, and nobody can answer in it",
  { timeout: 30_000 },
  async () => {
    await startPhone({ frame: false });
    const onReplayComplete = vi.fn<() => void>();
    const { screen } = await showApp(
      <HeroHistoryReplay {...{ historyEvent, onReplayComplete }} width={350} height={400} />,
    );
    const pass = holdFrames();
    expect(screen.textContent).toContain("vuva即将开始");
    // Outlasts the opening count-down, after which the question must show.
    await pass(3100);
    expect(screen.textContent).toContain("第1题 · 共1题");
    screen.querySelector<HTMLElement>("[role=button]")?.click();
    await pass(100);
    expect(screen.textContent).toContain("回放中无法答题");
    // Together with the 100 before it, this exceeds the question's duration of 1000, so the
    // closing count-down has begun.
    await pass(1000);
    expect(screen.textContent).toContain("vuva即将揭晓");
    // The revivals would give the answer away, so they must not show before the count-down ends.
    expect(screen.textContent).not.toContain("2人复活");
    await pass(3100);
    await expect.poll(() => onReplayComplete.mock.calls.length).toBe(1);
    await pass(100);
    // The 12 comes from passed_cnt, and the reward of 5000 reads as 50.0.
    expect(screen.textContent).toContain("12人通关\n赢得￥50.0奖金");
  },
);

test("a film that cannot be played makes way for the next replay", async () => {
  const phone = await startPhone({ frame: false });
  // Must come before the film is shown, so that it finds no network from the start.
  phone.network("none");
  const onComplete = vi.fn<() => void>();
  await showApp(<HeroReplay vid="unknown" broadcasts={[]} onComplete={onComplete} />);
  await expect.poll(() => onComplete.mock.calls.length).toBe(1);
  phone.network("wifi");
});
