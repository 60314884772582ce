import { expect, onTestFinished, test, vi } from "vitest";
import { BreathAnimation, CountdownCircleWidget } from "@/common/component/countdown_circle";
import { Box } from "@/toolkit/layout";
import { rectOf } from "@/toolkit/measure";
import { showApp } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";

test("the circle counts every started second down to 0 and then says so once", async () => {
  const onCompleted = vi.fn<() => void>();
  const { screen } = await showApp(
    <CountdownCircleWidget milliseconds={1200} autoCountdown onCompleted={onCompleted} />,
  );
  const number = screen.querySelector(".text");
  const shown = new Set([number?.textContent]);
  const observer = new MutationObserver(() => shown.add(number?.textContent));
  observer.observe(screen, { childList: true, characterData: true, subtree: true });
  onTestFinished(() => observer.disconnect());
  await expect.poll(() => onCompleted).toHaveBeenCalled();
  await wait(300);
  expect([...shown]).toEqual(["2", "1", "0"]);
  expect(onCompleted).toHaveBeenCalledOnce();
});

test("a circle with an end shows what is left until then", async () => {
  const endsAt = performance.now() + 4500;
  const { screen } = await showApp(<CountdownCircleWidget endsAt={endsAt} autoCountdown />);
  const error = () => Number(screen.textContent) - Math.ceil((endsAt - performance.now()) / 1000);
  await expect.poll(error).toBe(0);
});

test("a view breathes about its own middle", async () => {
  const { screen } = await showApp(
    <Box width={200}>
      <BreathAnimation>
        <Box width={40} height={40}>
          <span id="mark" />
        </Box>
      </BreathAnimation>
    </Box>,
  );
  const view = screen.querySelector("#mark")?.parentElement;
  const widths = new Set<number>();
  for (let step = 0; view && step < 10; step++) {
    const { left, width } = rectOf(view);
    widths.add(width);
    expect(left + width / 2).toBeCloseTo(20, 1);
    await wait(30);
  }
  expect(widths.size).toBeGreaterThan(1);
});
