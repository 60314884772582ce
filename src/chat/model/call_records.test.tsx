import { expect, test } from "vitest";
import { EndGameResponse, SceneStatus } from "@/chat/model/call_records";
import { UserType } from "@/common/model/user";
import { MatchModel, TargetUser } from "@/im/model/call_records_match";
import { Message } from "@/packages/zr_im/model/im_message";
import { startPhone } from "../../../demo/phone/phone";

test.each([
  ["12:34567", "34567", "0"],
  ["22:98", "98", "0"],
  ["31:abc", "0", "abc"],
  ["12:5:7", "0", "0"],
  ["", "0", "0"],
])("the full id '%s' names the user %s and the device %s", (id, uid, did) => {
  const user = new TargetUser();
  user.parseTargetUserId(id);
  expect(user).toMatchObject({ id, uid, did, userId: uid });
});

test("a match message tells the partner, the toast and the room", async () => {
  await startPhone({ frame: false });
  const ext = { "a:user_type": "7", show_toast: "1", room_id: "r2" };
  const match = MatchModel.fromMessage(new Message({ ext }));
  expect(match.targetUser.userType).toBe(UserType.fake);
  expect(match.matchToastText).toBe("有人接受邀请");
  expect(match.liveCoreParams).toBeUndefined();
  const withRoom = new Message({ ext: { ...ext, live_core_params: '{"ChannelId":"r1"}' } });
  expect(MatchModel.fromMessage(withRoom).liveCoreParams?.channelId).toBe("r2");
});

test("the stars of a topic tell how well it is known", () => {
  const statuses = [undefined, 1, 3, 4, 9].map(
    (stars) => EndGameResponse.fromJson({ topic_group_star: stars }).sceneStatus,
  );
  const { not_pass, pass, grasp, master } = SceneStatus;
  expect(statuses).toEqual([not_pass, not_pass, pass, grasp, master]);
});
