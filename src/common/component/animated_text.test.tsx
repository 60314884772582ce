import { expect, test } from "vitest";
import { AnimatedText } from "@/common/component/animated_text";
import { Column } from "@/toolkit/layout";
import { rectOf } from "@/toolkit/measure";
import { State, ViewKey } from "@/toolkit/state";
import { nextFrame, showApp } from "@/toolkit/testing";

class Owner extends State {
  text = "first";

  protected build() {
    return (
      <Column>
        <AnimatedText text={this.text} direction="up" style={{ size: 16 }} duration={200} />
      </Column>
    );
  }
}

test("a new text comes from below while the one before it leaves upwards", async () => {
  const key = new ViewKey<Owner>();
  const { screen } = await showApp(<Owner viewKey={key} />);
  const placeOf = (text: string) => {
    const line = [...screen.querySelectorAll(".text")].find((each) => each.textContent === text);
    return line && rectOf(line);
  };
  const topOf = (text: string) => placeOf(text)?.top;
  const change = async (text: string) => {
    key.state?.setState(() => (key.state ? (key.state.text = text) : ""));
    await nextFrame();
  };
  expect(topOf("first")).toBe(0);
  await change("second");
  expect(topOf("second")).toBeGreaterThan(0);
  const width = placeOf("second")?.width;
  await change("3");
  expect(placeOf("second")?.width).toBe(width);
  expect(topOf("first")).toBeUndefined();
  await expect.poll(() => topOf("3")).toBe(0);
  await expect.poll(() => topOf("second")).toBeLessThan(-20);
});
