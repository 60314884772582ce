import { expect, test } from "vitest";
import { store } from "./store";
import { finishTopic, progressIn, roleFor } from "./topic_progress";

test("three stars are earned in the first role, three more in the other", async () => {
  await store.load();
  const finish = (role: string, tips: number) => [
    finishTopic("1", "1101", role, tips),
    progressIn("1", "1101")?.star,
  ];
  expect(finish("B", 1)).toEqual([1, 1]);
  expect(finish("A", 2)).toEqual([2, 2]);
  expect(finish("B", 3)).toEqual([3, 3]);
  expect([3, 4].map((star) => roleFor("1", "1101", star))).toEqual(["B", "A"]);
  expect(finish("A", 1)).toEqual([4, 4]);
  expect(finish("B", 2)).toEqual([2, 4]);
});
