import { expect, test } from "vitest";
import { ChallengeDetail } from "@/course/model/challenge_detail";

const detailOf = (challenge_videos: object) =>
  new ChallengeDetail({ lesson_data: { challenge_root_id: "a", challenge_videos }, zip_url: "z" });

test.each([
  [
    "follows good readings",
    { a: { next_branch: "b" }, b: { good_branches: { "-1": ["c"] } }, c: {} },
    "abc",
  ],
  ["ends where it has been", { a: { next_branch: "b" }, b: { next_branch: "a" } }, "ab"],
  ["ends at a clip that is missing", { a: { next_branch: "x" } }, "a"],
  ["can be empty", {}, ""],
])("the way through a dialogue %s", (_, nodes, path) => {
  expect(
    detailOf(nodes)
      .path.map(({ key }) => key)
      .join(""),
  ).toBe(path);
});

test("a single archive counts as a list of one, an empty address as none", () => {
  expect(detailOf({}).archives).toEqual(["z"]);
  expect(new ChallengeDetail({ zip_urls: ["", "y"] }).archives).toEqual(["y"]);
  expect(new ChallengeDetail({ zip_url: "" }).archives).toEqual([]);
});
