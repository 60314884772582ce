/*
 * Checks in the page's real layout that a tinted picture given only a width gets its height from
 * its own proportions.
 */
import { expect, test } from "vitest";
import { Image } from "@/toolkit/image";
import { showApp } from "@/toolkit/testing";

test("a picture in one colour needs only one of its sides", async () => {
  // A `tint` of 0 is a colour as well; only `undefined` means none.
  const { screen } = await showApp(<Image name="images/ic_arrow_next.png" width={18} tint={0} />);
  await expect.poll(() => screen.querySelector("img")?.clientHeight).toBe(28);
});
