import { expect, test } from "vitest";
import { UserType } from "@/common/model/user";
import { MatchModel, TargetUser } from "@/im/model/call_records_match";
import { FriendInfo } from "@/im/model/friend_info";
import { targetUserOf } from "@/im/util/target_user";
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

test.each([
  ["9", "12:9", "12:9"],
  ["9", "22:9", "22:9"],
  ["9", "12:10", "12:9"],
  ["9", undefined, "12:9"],
  // Who has no account.
  ["9", "31:abc", "31:abc"],
  // Requests come through an account of the service.
  ["1363021547705341", "12:10", "12:10"],
])("a message of %s that names %s stands for %s", async (sender, target_user, id) => {
  await startPhone({ frame: false });
  const message = new Message({ sender, ext: { target_user, from_user: "10" } });
  expect(TargetUser.fromMessage(message).id).toBe(id);
  expect(MatchModel.fromMessage(message).targetUser.id).toBe(id);
});

test("who names a phone is known by whom the message is from", async () => {
  await startPhone({ frame: false });
  const message = new Message({ sender: "9", ext: { target_user: "11:abc" } });
  const user = { id: "11:abc", uid: "9", userId: "9" };
  expect(TargetUser.fromMessage(message)).toMatchObject({ ...user, did: "abc" });
  expect(MatchModel.fromMessage(message).targetUser).toMatchObject(user);
});

test("a friend is called by the id that she was found with", () => {
  const info = new FriendInfo("9");
  expect(targetUserOf("9", info).id).toBe("12:9");
  info.targetUserId = "22:9";
  expect(targetUserOf("9", info).id).toBe("22:9");
});

test("a match message tells the partner, the toast and the room", async () => {
  await startPhone({ frame: false });
  const ext = { "a:user_type": "7", show_toast: "1", toast_text: "加我微信", room_id: "r2" };
  const match = MatchModel.fromMessage(new Message({ ext }));
  expect(match.targetUser.userType).toBe(UserType.fake);
  expect(match.matchToastText).toBe("有人接受邀请");
  expect(match.liveCoreParams).toBeUndefined();
  const withRoom = new Message({ ext: { ...ext, live_core_params: '{"ChannelId":"r1"}' } });
  expect(MatchModel.fromMessage(withRoom).liveCoreParams?.channelId).toBe("r2");
});
