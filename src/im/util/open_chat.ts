/*
 * Opens chat pages and tells which chat is in front. The id of a chat travels in the name of its
 * route, so the navigator holds that state and nothing has to be kept here. A link or notification
 * first leads to the messages tab, then waits for the messenger's login, asks for the conversation
 * until it is known, checks whether it may be opened, and only then goes through `openChat`.
 */
import { currentSceneName } from "@/common/util/common_page_observer";
import { homeKey, messagesTab } from "@/common/util/home_key";
import { checkUserIsMinorWithDialog } from "@/common/util/login_guards";
import { openPage } from "@/common/util/push_page_route";
import { pageInFront, watchPlace } from "@/common/util/route_utils";
import { ConversationListManager } from "@/im/manager/conversation_list_manager";
import { FriendManager } from "@/im/manager/friend_manager";
import { IMManager } from "@/im/manager/im_manager";
import {
  conversationFunctionType,
  FunctionType,
  getSenderIdFromConversation,
  parseConversationList,
} from "@/im/util/im_utils";
import { Alog } from "@/packages/zr_alog/alog";
import { IMClient } from "@/packages/zr_im/im_client";
import type { Conversation } from "@/packages/zr_im/model/im_conversation";
import { pages } from "@/pages";
import { textOf } from "@/toolkit/text_of";
import { wait } from "@/toolkit/timer";

const askPause = 300;
/**
 * In milliseconds, counted from the end of the login. With a pause of 300 between them that is
 * room for some 33 questions at most.
 */
const patience = 10_000;
/**
 * Written by `openChat` and cut off by `currentConversationId`: "chat 0:1:7:42" gives "0:1:7:42".
 */
const routePrefix = "chat ";

const debug = (text: string) => void Alog.debug("push_route", text);

/** Every chat is opened by this, which makes `currentConversationId` know it. */
export async function openChat(
  conversation: Conversation,
  { enterFrom }: { enterFrom?: string } = {},
): Promise<void> {
  const routeName = routePrefix + conversation.conversationId;
  await openPage(pages.IMChatPage({ conversation, enterFrom }), { routeName });
}

/** That of the chat in front, if the page in front is one; a dialog over it does not count. */
export function currentConversationId(): string | undefined {
  const name = pageInFront()?.name;
  return name?.startsWith(routePrefix) ? name.slice(routePrefix.length) : undefined;
}

/** For links and notifications: the messenger may not know the chat yet, or not be signed in. */
export async function openIMChatPageByConversationId(
  conversationId: string | undefined,
  enterFrom: string,
): Promise<void> {
  if (!conversationId || conversationId === currentConversationId()) return;
  if (currentSceneName() === "MainPage") {
    await homeKey.state?.changeSelectedIndexByPush(messagesTab);
    // The change of tab may not have taken place; then the chat is given up, too.
    if (homeKey.state?.selectedIndex !== messagesTab) return;
  }
  // Noted only after the change of tab, which would otherwise lie between the noted place and the
  // present one.
  const isStillHere = watchPlace();
  await IMManager.instance.loginCompleter.promise;
  // The pause stands in the loop's last clause, so `continue` runs it as well and the time is
  // checked after it.
  for (const end = performance.now() + patience; performance.now() < end; await wait(askPause)) {
    if (!isStillHere()) return;
    const conversation = await find(conversationId);
    if (!conversation) continue;
    // The place is checked again after every wait, because the learner can leave during the
    // question as well as during the check of friendship.
    if (!isStillHere() || !(await mayOpen(conversation)) || !isStillHere()) return;
    // Not awaited, so that marking as read need not wait for the page. If the marking fails, that
    // is only logged and the chat stays open.
    void openChat(conversation, { enterFrom });
    const marked = ConversationListManager.instance.markConversationAsRead(conversationId);
    marked.catch((error: unknown) => debug(`标记会话已读失败 ${textOf(error)}`));
    return;
  }
}

/** The list of messages opens no other chats either. */
async function mayOpen(conversation: Conversation): Promise<boolean> {
  const kind = conversationFunctionType(conversation, IMClient.userId);
  // System notices are open to minors. The order matters: the check on the right can show its
  // dialog, which must not appear for notices.
  if (kind !== FunctionType.systemNotice && checkUserIsMinorWithDialog()) return false;
  if (kind !== FunctionType.chat) return true;
  const partner = getSenderIdFromConversation(conversation, IMClient.userId);
  const { instance: friends } = FriendManager;
  // The friends must be loaded first, or `isFriend` could miss one. `hasBecomeFriend` is asked
  // only about a partner whom the list lacks.
  await friends.areKnown();
  return friends.isFriend(partner) || (!!partner && friends.hasBecomeFriend(partner));
}

/**
 * An unknown chat, a damaged answer and a failed call all give undefined, upon which the caller's
 * loop asks again.
 */
async function find(conversationId: string): Promise<Conversation | undefined> {
  try {
    const found = parseConversationList(await IMClient.getConversations([conversationId]));
    debug(`查询会话数：${found.length}`);
    return found[0];
  } catch (error) {
    debug(`查询会话失败 ${textOf(error)}`);
    return undefined;
  }
}
