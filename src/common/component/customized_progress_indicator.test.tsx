import { expect, test } from "vitest";
import { CustomizedProgressIndicator } from "@/common/component/customized_progress_indicator";
import { State, ViewKey } from "@/toolkit/state";
import { nextFrame, showApp } from "@/toolkit/testing";

class Owner extends State {
  value: number | undefined;

  show(value: number | undefined): void {
    this.setState(() => (this.value = value));
  }

  protected build() {
    const known = this.value === undefined ? {} : { value: this.value };
    return <CustomizedProgressIndicator {...known} />;
  }
}

test("the arcs turn while nothing is known, and rest in their first position otherwise", async () => {
  const owner = new ViewKey<Owner>();
  const { screen } = await showApp(<Owner viewKey={owner} />);
  const arcs = () => [...screen.querySelectorAll("path")].map((path) => path.getAttribute("d"));
  const frames = async () => {
    for (let frame = 0; frame < 5; frame++) await nextFrame();
    return arcs();
  };
  const turning = await frames();
  expect(await frames()).not.toEqual(turning);

  owner.state?.show(0.5);
  const resting = await frames();
  expect(await frames()).toEqual(resting);
  // From the lowest point of the outer arc, and from the highest of the inner one.
  expect(resting[0]).toMatch(/^M16\.5\d* 33 A16\.5 16\.5 /);
  expect(resting[1]).toMatch(/^M16\.4\d* 6 A10\.5 10\.5 /);
  expect(screen.querySelector("svg")?.getAttribute("aria-valuetext")).toBe("50%");

  owner.state?.show(undefined);
  expect(await frames()).not.toEqual(resting);
});
