/*
 * Changes the name given to a mounted animation and checks by the svg's viewBox that the drawing
 * follows and that the old one does not stay beside it.
 */
import { expect, test } from "vitest";
import { Lottie } from "@/toolkit/lottie";
import { State, ViewKey } from "@/toolkit/state";
import { showApp } from "@/toolkit/testing";

class Owner extends State {
  name = "assets/lottie/voice_ripple.json";

  protected build() {
    return <Lottie name={this.name} />;
  }
}

test("another name plays another animation in the same place", async () => {
  const key = new ViewKey<Owner>();
  const { screen } = await showApp(<Owner viewKey={key} />);
  const shown = () => [...screen.querySelectorAll("svg")].map((svg) => svg.getAttribute("viewBox"));
  await expect.poll(shown).toHaveLength(1);
  const [first] = shown();
  key.state?.setState(() => {
    if (key.state) key.state.name = "assets/lottie/sprinkle_flower.json";
  });
  await expect.poll(shown).toEqual(["0 0 375 667"]);
  // Without this difference the poll above would pass even if nothing had changed.
  expect(first).not.toBe("0 0 375 667");
});
