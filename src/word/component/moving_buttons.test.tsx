import { expect, test } from "vitest";
import { ScaleAniButton } from "@/common/component/scale_ani_button";
import { ViewKey } from "@/toolkit/state";
import { holdFrames, showApp } from "@/toolkit/testing";
import { tapAt } from "@/toolkit/testing_touch";
import { CourseButtons } from "@/word/component/course_buttons";
import { SpringWidget } from "@/word/component/spring_widget";
import { VideoFeed } from "@/word/model/video_feed";

const widthOf = (view: Element | null) => view?.getBoundingClientRect().width;

test("a spring lets its content overshoot, and fades it out when asked to", async () => {
  const key = new ViewKey<SpringWidget>();
  let ends = 0;
  const { screen } = await showApp(
    <SpringWidget viewKey={key} reverseWhenDone onAnimationEnd={() => ends++}>
      <div id="heart" style={{ width: 100, height: 100 }} />
    </SpringWidget>,
  );
  const heart = () => screen.querySelector("#heart");
  expect(heart()).toBeNull();
  const pass = holdFrames();
  const widthLater = async () => {
    await pass(16);
    return widthOf(heart()) ?? 0;
  };
  void key.state?.startAnimation();
  let widest = 0;
  while (ends === 0) widest = Math.max(widest, await widthLater());
  expect(widest).toBeGreaterThan(102);
  await expect.poll(widthLater).toBe(0);
  void key.state?.startAnimation();
  await expect.poll(widthLater).toBeGreaterThan(90);
});

test("content that is there from the start shows at its size", async () => {
  let ends = 0;
  const { screen } = await showApp(
    <SpringWidget visibleWhenBuilt onAnimationEnd={() => ends++}>
      <div id="heart" style={{ width: 100, height: 100 }} />
    </SpringWidget>,
  );
  expect(widthOf(screen.querySelector("#heart"))).toBeCloseTo(100, 0);
  expect(ends).toBe(1);
});

test("content that is made visible shows at its size, also after it has faded", async () => {
  const key = new ViewKey<SpringWidget>();
  const { screen } = await showApp(
    <SpringWidget viewKey={key}>
      <div id="heart" style={{ width: 100, height: 100 }} />
    </SpringWidget>,
  );
  const width = () => widthOf(screen.querySelector("#heart"));
  key.state?.refreshRedHeartVisible(true);
  await expect.poll(width).toBeCloseTo(100, 0);
  key.state?.reverse();
  await expect.poll(width).toBe(0);
  key.state?.refreshRedHeartVisible(true);
  expect(width()).toBeCloseTo(100, 0);
});

test("a short tap shows the whole press", async () => {
  let taps = 0;
  const { screen } = await showApp(
    <ScaleAniButton scaleRate={0.5} duration={150} onTap={() => taps++}>
      <div id="face" style={{ width: 100, height: 100 }} />
    </ScaleAniButton>,
  );
  const face = screen.querySelector("#face");
  const { left, top } = face!.getBoundingClientRect();
  const pass = holdFrames();
  await tapAt([left + 50, top + 50]);
  const widths: number[] = [];
  for (let time = 0; time < 400; time += 16) {
    await pass(16);
    widths.push(widthOf(face) ?? 0);
  }
  expect(taps).toBe(1);
  expect(Math.min(...widths)).toBeLessThan(55);
  expect(widths.at(-1)).toBe(100);
});

test("only videos of a course lead to one", async () => {
  const textFor = async (feed: VideoFeed) =>
    (await showApp(<CourseButtons feed={feed} />)).screen.textContent;
  const lesson = Object.assign(new VideoFeed(), { lessonId: "5", courseId: "2" });
  expect(await textFor(lesson)).toBe("试听本课查看课程");
  expect(await textFor(new VideoFeed())).toBe("");
});
