import { afterEach, beforeEach, expect, onTestFinished, test } from "vitest";
import { LevelDialog } from "@/chat/component/topic/level_dialog";
import { StarWidget } from "@/chat/component/topic/star_widget";
import { TopicStarLabel } from "@/chat/component/topic/topic_star_label";
import { showCommonDialog, showPopup } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { buttonOf, showHome } from "@/main/testing_home";
import { PageRoute } from "@/toolkit/route";
import { State, ViewKey } from "@/toolkit/state";
import { nextFrame, type TestApp } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";
import { startPhone } from "../../../../demo/phone/phone";

const picture = "images/chat/ic_like.png";
let app: TestApp;

beforeEach(async () => {
  await startPhone({ frame: false });
  app = await showHome();
});

afterEach(async () => {
  while (app.navigator.pop()) await wait(0);
});

interface StarsProps {
  animate: boolean;
  first: number;
}

class Stars extends State<StarsProps> {
  count = this.props.first;

  protected build() {
    const { animate } = this.props;
    return <StarWidget filledCount={this.count} animate={animate} starAssetPath={picture} />;
  }
}

async function showStars(props: StarsProps): Promise<(count: number) => Promise<void>> {
  const key = new ViewKey<Stars>();
  const builder = () => <Stars {...props} viewKey={key as never} />;
  void homeKey.context?.navigator.push(new PageRoute({ builder }));
  await expect.poll(() => key.state).toBeDefined();
  return async (count) => {
    key.state?.setState(() => {
      if (key.state) key.state.count = count;
    });
    await nextFrame();
  };
}

const filled = () => app.screen.querySelectorAll('img[src$="ic_like.svg"]').length;

test("stars fill one by one when there are more, and are at once as many when there are fewer", async () => {
  const change = await showStars({ animate: true, first: 2 });
  const counts = new Set([filled()]);
  const observer = new MutationObserver(() => counts.add(filled()));
  observer.observe(app.screen, { attributes: true, childList: true, subtree: true });
  onTestFinished(() => observer.disconnect());
  await expect.poll(() => [...counts]).toEqual([0, 1, 2]);
  await change(6);
  expect(filled()).toBe(2);
  await expect.poll(() => [...counts].slice(0, 4)).toEqual([0, 1, 2, 3]);
  await change(1);
  expect(filled()).toBe(1);
  await wait(600);
  expect(filled()).toBe(1);
});

test("stars that are not animated follow their count at once", async () => {
  const change = await showStars({ animate: false, first: 2 });
  expect(filled()).toBe(2);
  await change(5);
  expect(filled()).toBe(5);
});

test("stars wait with filling until the dialog over them has closed", async () => {
  const change = await showStars({ animate: true, first: 0 });
  void showCommonDialog({ context: homeKey.context, child: "dialog" });
  await change(1);
  await wait(700);
  expect(filled()).toBe(0);
  const start = performance.now();
  app.navigator.pop();
  await expect.poll(filled).toBe(1);
  expect(performance.now() - start).toBeGreaterThan(300);
});

test.each([
  [null, false, undefined],
  [1, false, undefined],
  [2, false, "mastery_tag1.svg"],
  [4, true, "mastery_tag1_dark.svg"],
  [5, false, "mastery_tag2.svg"],
  [6, true, "mastery_tag3_dark.svg"],
])("a topic with %s stars, dark: %s, bears the tag %s", async (star, dark, file) => {
  const builder = () => <TopicStarLabel star={star} dark={dark} />;
  void homeKey.context?.navigator.push(new PageRoute({ builder }));
  await nextFrame();
  await expect.poll(() => app.screen.querySelector("img")?.src.split("/").at(-1)).toBe(file);
});

test("the scale highlights the step of the topic and closes by its button", async () => {
  const closed = showPopup({
    context: homeKey.context,
    builder: () => <LevelDialog level={2} />,
  });
  await wait(400);
  const texts = [...app.screen.querySelectorAll<HTMLElement>(".route.popup .text")];
  const yellow = texts.filter((text) => getComputedStyle(text).color === "rgb(253, 189, 52)");
  expect(yellow.map((text) => text.textContent)).toEqual(["「过关」：开提示完成对话"]);
  expect(texts[1]?.textContent).toBe("「精通」：另一角色关字幕完成对话");
  buttonOf(app.screen, "知道了").click();
  await closed;
});
