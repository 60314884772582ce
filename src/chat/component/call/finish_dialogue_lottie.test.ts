/*
 * Runs withStars on the real animation file and checks how many star layers remain and which
 * picture the stamp refers to.
 */
import { expect, test } from "vitest";
import { withStars } from "@/chat/component/call/finish_dialogue_lottie";
import text from "../../../../assets/lottie/end_chat_success.json?raw";

// The rows with 0 and 9 lie outside the range and show that it is clamped to 1 and 6.
test.for([
  [0, 1, undefined],
  [1, 1, undefined],
  [2, 2, "passzhang_2x.png"],
  [4, 4, "passzhang_2x.png"],
  [5, 5, "mastery_tag2_2x.png"],
  [9, 6, "mastery_tag3_2x.png"],
] as const)("%i stars show as %i with the stamp %s", ([wanted, stars, stamp]) => {
  const { layers, assets } = JSON.parse(withStars(text, wanted)) as {
    layers: { nm: string; refId?: string }[];
    assets: { id: string; p: string }[];
  };
  expect(layers.filter(({ nm }) => nm.startsWith("star "))).toHaveLength(stars);
  const picture = layers.find(({ refId }) => refId !== undefined);
  expect(assets.find(({ id }) => id === picture?.refId)?.p).toBe(stamp);
});
