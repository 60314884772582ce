/*
 * Checks the analytics events by running the real reporting code against the demo phone and
 * reading back the calls it recorded. One partner is registered with the user manager first, one
 * is left unknown and one is a service account, so the type and user fields can be compared.
 */
import { expect, test } from "vitest";
import { UserType } from "@/common/model/user";
import { UserInfoManager } from "@/im/manager/user_info_manager";
import { FriendInfo } from "@/im/model/friend_info";
import { IMEventUtils } from "@/im/util/im_event_utils";
import { Conversation } from "@/packages/zr_im/model/im_conversation";
import { startPhone } from "../../../demo/phone/phone";

test("a conversation is reported with the host's count, and with the partner's type if it is known", async () => {
  const phone = await startPhone({ frame: false });
  const conversationOf = (partner: string) =>
    new Conversation({ conversationId: `0:1:7:${partner}`, conversationType: 1, unreadCount: 3 });
  const known = new FriendInfo("9");
  known.type = UserType.special;
  UserInfoManager.instance.addUserInfo(known);
  IMEventUtils.onEnterMessageItem({ conversation: conversationOf("9") });
  IMEventUtils.onDeleteMessageItem({ conversation: conversationOf("8"), action: "click" });
  IMEventUtils.onEnterMessageItem({ conversation: conversationOf("111055423425") });
  // Calls without an extJsonStr are dropped and the order is kept, so index 1 below is the
  // deletion.
  const events = phone.calls
    .map(({ args }) => args as { extJsonStr?: string } | null)
    .flatMap((args) => (args?.extJsonStr ? [JSON.parse(args.extJsonStr)] : []));
  expect(events).toMatchObject([
    { type: "message_person", badge: 3, user_type: "special" },
    { type: "message_person", badge: 3, action: "click" },
    { type: "message_system" },
  ]);
  // toMatchObject ignores extra properties, so the absence needs its own check.
  expect(events[1]).not.toHaveProperty("user_type");
});
