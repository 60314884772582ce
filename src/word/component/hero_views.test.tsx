/*
 * Checks the count-down with frames driven by hand, and the bar of players with frames that run
 * freely. The first test can therefore name exact moments, while the second polls until the bar
 * has come to rest. Both run on a freshly started phone.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { SoundPlayer } from "@/toolkit/sound";
import { State, ViewKey } from "@/toolkit/state";
import { holdFrames, showApp } from "@/toolkit/testing";
import { HeroCountDown } from "@/word/component/hero_count_down";
import { HeroPercentBar } from "@/word/component/hero_percent_bar";
import { startPhone } from "../../../demo/phone/phone";

/**
 * Replaces playback by a resolved promise, and lets the ticks be counted.
 */
const play = vi.spyOn(SoundPlayer.prototype, "play").mockResolvedValue();
beforeEach(async () => void (await startPhone({ frame: false })));

test("the count-down ticks for 3, 2 and 1, and is over after three seconds", async () => {
  const onCompleted = vi.fn<() => void>();
  // Taken before the view is shown, so that its very first frame is held as well.
  const pass = holdFrames();
  const shown = showApp(<HeroCountDown onCompleted={onCompleted} />);
  await pass(16);
  const { screen } = await shown;
  const digit = () => screen.querySelector("img")?.alt;
  const seen = [];
  // The looks fall at 916, 1816 and 2716 ms, each late in its own second, so every digit is seen
  // once.
  for (let count = 0; count < 3; count++) {
    await pass(900);
    seen.push(digit());
  }
  expect(seen).toEqual(["3", "2", "1"]);
  expect(play).toHaveBeenCalledTimes(3);
  expect(onCompleted).not.toHaveBeenCalled();
  // Brings the time to 3316 ms, past the three seconds. The last digit stays after the end.
  await pass(600);
  expect(onCompleted).toHaveBeenCalledTimes(1);
  expect(digit()).toBe("1");
});

/**
 * A parent whose fields a test can change, so that the bar gets new props and isn't mounted again.
 */
class Counts extends State {
  heroes = 400;
  fails = 0;

  protected build() {
    return <HeroPercentBar heroCount={this.heroes} failCount={this.fails} />;
  }
}

test("the bar goes to the new counts, and keeps room for both words", async () => {
  const key = new ViewKey<Counts>();
  const { screen } = await showApp(<Counts viewKey={key} />);
  const widths = () =>
    ["red", "blue"].map((name) => {
      const slice = screen.querySelector<HTMLElement>(`img[src*="hero_${name}_slice"]`);
      return Math.round(slice?.getBoundingClientRect().width ?? 0);
    });
  expect(screen.textContent).toBe("淘汰0英雄400");
  const [least = 0] = widths();
  // With no fails at all the red slice still has a width, because the share is held at the room
  // its label needs.
  expect(least).toBeGreaterThan(30);
  // Both counts change inside one setState, so the bar sees one change and makes one move.
  key.state?.setState(() => Object.assign(key.state!, { heroes: 200, fails: 200 }));
  await expect.poll(() => screen.textContent).toBe("淘汰200英雄200");
  // Equal counts give a share of 0.5. The widths are polled apart from the text, because rounded
  // counts can reach their end shortly before the edge does.
  await expect.poll(() => widths()[0]! - widths()[1]!).toBeLessThan(2);
  key.state?.setState(() => Object.assign(key.state!, { heroes: 0, fails: 400 }));
  await expect.poll(() => screen.textContent).toBe("淘汰400英雄0");
  // The same limit from the other side: with no heroes left the blue slice keeps the room for its
  // label.
  await expect.poll(() => widths()[1]).toBeGreaterThan(30);
});
