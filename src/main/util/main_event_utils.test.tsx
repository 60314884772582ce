import { expect, test } from "vitest";
import { applogChannel } from "@/channels/applog";
import { ConversationListManager } from "@/im/manager/conversation_list_manager";
import { MainEventUtils } from "@/main/util/main_event_utils";
import { startPhone } from "../../../demo/phone/phone";

test("the messages tab reports its badge, and once that the learner comes from a call", async () => {
  const phone = await startPhone({ frame: false });
  ConversationListManager.instance.unreadCounts.value = new Map([["a chat", 3]]);
  MainEventUtils.enterMessageTabFrom = "video_chat";
  for (const tabName of ["feed", "message", "message"]) MainEventUtils.onEnterTabEvent({ tabName });
  MainEventUtils.onLeaveTabEvent({ tabName: "message", stayTime: 5 });
  const events = phone.calls
    .filter(({ channel }) => channel === applogChannel.name)
    .map(({ args }) => JSON.parse((args as { extJsonStr: string }).extJsonStr));
  expect(events).toMatchObject([
    { tab_name: "feed" },
    { tab_name: "message", badge: "3", enter_from: "video_chat" },
    { tab_name: "message", badge: "3", enter_from: "tab" },
    { tab_name: "message", badge: 3, stay_time: 5 },
  ]);
  expect(events[0]).not.toHaveProperty("badge");
});
