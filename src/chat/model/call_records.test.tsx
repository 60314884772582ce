import { expect, test } from "vitest";
import { EndGameResponse, SceneStatus } from "@/chat/model/call_records";

test("the stars of a topic tell how well it is known", () => {
  const statuses = [undefined, 1, 3, 4, 9].map(
    (stars) => EndGameResponse.fromJson({ topic_group_star: stars }).sceneStatus,
  );
  const { not_pass, pass, grasp, master } = SceneStatus;
  expect(statuses).toEqual([not_pass, not_pass, pass, grasp, master]);
});
