/*
 * Gives a friend a name of 24 characters and an online status, shows the card variant of the
 * widget in the demo phone and compares the boxes as they are laid out.
 */
import { expect, test } from "vitest";
import { FriendInfoWidget } from "@/chat/component/partner/friend_info_widget";
import { UserInfoManager } from "@/im/manager/user_info_manager";
import { FriendInfo, UserStatus } from "@/im/model/friend_info";
import { showApp } from "@/toolkit/testing";
import { startPhone } from "../../../../demo/phone/phone";

test("a long name leaves the sign behind it its room", async () => {
  await (await startPhone({ frame: false })).reset();
  const friendInfo = FriendInfo.fromJson({ user_id: "900", nick_name: "小米粒".repeat(8) });
  if (!friendInfo) throw new Error("There is nobody");
  UserInfoManager.instance.addUserStatus("900", UserStatus.online);
  const { screen } = await showApp(<FriendInfoWidget friendInfo={friendInfo} inMatchCard />);
  const sign = screen.querySelector("img[src*=status_online]")!.getBoundingClientRect();
  const name = screen.querySelector(".text")!.getBoundingClientRect();
  expect(name.right).toBeLessThan(sign.left);
  // A sign pushed past the right edge would pass the check above, so its left edge has to be
  // inside the screen too.
  expect(sign.left).toBeLessThan(screen.getBoundingClientRect().right);
});
