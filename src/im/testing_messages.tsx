/*
 * Sets up a signed-in learner on the main page with its messages tab open, for tests of
 * conversations and friends. The faked phone answers both the service's requests and the
 * messenger's calls from one function, which is asked anew each time, so a test can change its
 * conversations while the app runs. The answers must be in place before the login, which may
 * already ask for them.
 */
import { imChannel } from "@/channels/im";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { CommonPageObserver } from "@/common/util/common_page_observer";
import { homeKey, messagesTab } from "@/common/util/home_key";
import { phoneStore } from "@/common/util/learner";
import { ConversationListManager } from "@/im/manager/conversation_list_manager";
import { FriendManager } from "@/im/manager/friend_manager";
import { IMManager } from "@/im/manager/im_manager";
import { MainPage } from "@/main/container/main_tab_page";
import { offerUpperServices } from "@/main/upper_services";
import { showApp, type TestApp } from "@/toolkit/testing";

const account = UserAccountManager.instance;

export const accounts = {
  notices: "111055423425",
  requests: "1363021547705341",
  invitations: "4072220911212782",
};

/**
 * Reads the learner's id at the time of the call, so it gives a proper id only once somebody is
 * signed in.
 */
export const chatWith = (partner: string) => `0:1:${partner}:${account.user?.userId}`;

/** Signs in a learner who has these conversations, and all partners as friends, and shows them. */
export async function showMessages(
  phone: NonNullable<Window["phone"]>,
  conversations: () => Record<string, object>,
): Promise<TestApp> {
  await phone.reset();
  // Otherwise the settings wait for the phone's id, and the messenger for the settings.
  await (await phoneStore()).setBool("qz_settings_first_installation", false);
  phone.respond("POST /qz_user/v1/users", answerUsers);
  phone.respond("POST /qz_user/v1/query_online", answerUsers);
  phone.respond("GET /qz_rtc/v1/friend", () => {
    const friends = Object.keys(conversations()).map((user_id) => ({ user_id }));
    return { body: { code: 0, data: { friends } } };
  });
  // The partner's id is the key, and its fields come last, so that a test can override any
  // default, such as `unreadCount`.
  const records = () =>
    Object.entries(conversations()).map(([partner, fields]) => ({
      ...{ conversationId: chatWith(partner), conversationType: 1, unreadCount: 0, updatedTime: 1 },
      ...fields,
    }));
  phone.answer(imChannel.name, "getAllConversations", () => JSON.stringify(records()));
  phone.answer(imChannel.name, "getConversations", ({ conversationIds: [id] }) =>
    JSON.stringify(records().filter((each) => each.conversationId === id)),
  );
  // The managers are single instances that outlive a test, so they are made to listen just once,
  // before the account is first initialised. Listening again for each test could handle every
  // change twice.
  if (!account.loginStatusReady.isCompleted) {
    IMManager.instance.listenAccountState();
    FriendManager.instance.listenAccountState();
    ConversationListManager.instance.listenIMAccountState();
    account.initUserAccount();
  }
  await account.loginStatusReady.promise;
  await account.oneKeyLogin();
  const app = await showApp(<MainPage viewKey={homeKey} />, [new CommonPageObserver()]);
  offerUpperServices();
  await homeKey.state?.changeSelectedIndex(messagesTab);
  return app;
}

/** Everybody is online. The one with the id 404 is nobody. */
function answerUsers({ body }: { body: unknown }) {
  // Compares with the number 404; the text "404" would get a card like any other.
  const ids = (body as { user_ids: unknown[] }).user_ids.filter((id) => id !== 404);
  const cards = ids.map((id) => [id, { user_id: id, nick_name: `user ${id}`, online_status: 1 }]);
  return { body: { code: 0, data: { profiles: Object.fromEntries(cards) } } };
}
