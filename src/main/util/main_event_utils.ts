import { onQZEvent } from "@/common/util/applog";
import { ConversationListManager } from "@/im/manager/conversation_list_manager";

const unreadCount = () => ConversationListManager.instance.displayUnreadCount.value;

/** Reports how the tabs of the main page are used. */
export const MainEventUtils = {
  /** Where the learner comes from who enters the messages tab next. */
  enterMessageTabFrom: "tab",

  onEnterTabEvent({ tabName }: { tabName: string }): void {
    const extMap: Record<string, unknown> = { tab_name: tabName };
    if (tabName === "message") {
      extMap.badge = String(unreadCount());
      extMap.enter_from = MainEventUtils.enterMessageTabFrom;
      if (MainEventUtils.enterMessageTabFrom === "video_chat") {
        MainEventUtils.enterMessageTabFrom = "tab";
      }
    }
    onQZEvent("enter_tab", { extMap });
  },

  onLeaveTabEvent({ tabName, stayTime }: { tabName: string; stayTime: number }): void {
    const extMap: Record<string, unknown> = { tab_name: tabName, stay_time: stayTime };
    if (tabName === "message") extMap.badge = unreadCount();
    onQZEvent("leave_tab", { extMap });
  },
};
