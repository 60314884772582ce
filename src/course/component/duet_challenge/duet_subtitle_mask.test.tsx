import { expect, test, vi } from "vitest";
import { DuetSubtitleMask } from "@/course/component/duet_challenge/duet_subtitle_mask";
import { ViewKey } from "@/toolkit/state";
import { nextFrame, showApp } from "@/toolkit/testing";
import { startPhone } from "../../../../demo/phone/phone";

async function showMask() {
  await startPhone({ frame: false });
  const key = new ViewKey<DuetSubtitleMask>();
  const onEnglishShow = vi.fn<() => void>();
  const { screen } = await showApp(
    <DuetSubtitleMask viewKey={key} onEnglishShow={onEnglishShow} />,
  );
  const mask = key.state;
  if (!mask) throw new Error("The mask is not there");
  const textAfter = async (change: () => void) => {
    change();
    await nextFrame();
    return screen.textContent;
  };
  return { mask, screen, onEnglishShow, textAfter };
}

test("without texts the mask is empty, in both types", async () => {
  const { mask, screen, onEnglishShow, textAfter } = await showMask();
  expect(screen.textContent).toBe("");
  expect(await textAfter(() => mask.switchDisplayType())).toBe("");
  mask.resetType(false);
  expect(await textAfter(() => mask.setText(undefined, undefined, true))).toBe("");
  expect(await textAfter(() => mask.setText("", "", false))).toBe("");
  expect(onEnglishShow).not.toHaveBeenCalled();
});

test("a line shows who says it, and its English can be hidden", async () => {
  const { mask, onEnglishShow, textAfter } = await showMask();
  mask.initTeacherInfo("Emma", undefined);
  mask.initTeacherInfo("Tom", undefined);
  expect(await textAfter(() => mask.setText("Hi!", "嗨！", true))).toBe("EmmaHi!嗨！");
  expect(onEnglishShow).toHaveBeenCalled();
  const hide = () => mask.setEnglishSubtitleVisibility({ visible: false });
  expect(await textAfter(hide)).toBe("Emma嗨！");
  expect(await textAfter(hide)).toBe("Emma嗨！");
  expect(await textAfter(() => mask.setText("Hello!", "你好！", false))).toBe("Mirelo同学你好！");
  expect(await textAfter(() => mask.setEnglishSubtitleVisibility())).toBe("Mirelo同学Hello!你好！");
});

test("blanked words are gaps for their own line only", async () => {
  const { mask, screen, textAfter } = await showMask();
  const gaps = () =>
    [...screen.querySelectorAll("span")]
      .filter((span) => getComputedStyle(span).color === "rgba(0, 0, 0, 0)")
      .map((span) => span.textContent);
  await textAfter(() => mask.setText("How are you?", "你好吗？", true, { blankWords: [1] }));
  expect(gaps()).toEqual(["are"]);
  await textAfter(() => mask.setText("I am fine.", "我很好。", true));
  expect(gaps()).toEqual([]);
});
