/*
 * Answers the messenger's requests for tokens, cards, online states and friends. Requests that
 * alter the learner's circle run through change, which settles the sign-in, parses the form and
 * turns a returned text into a failure. Lookups by id run through answerAbout. Tokens are not
 * stored: they are built from the user's id and a stored count, so raising the count is enough to
 * end the old one.
 */
import type { Context } from "hono";
import type { ImRoutes } from "@/channels/service/im";
import { MessageType } from "@/channels/service/messages";
import { parseJson } from "@/toolkit/json";
import { accountOf } from "./accounts";
import { cardOf, decodeId, stateOf } from "./cards";
import { failure, notSignedIn, success } from "./envelope";
import { welcome } from "./first_chats";
import { block, circleOf, unblock } from "./friends";
import { letAccept, letAnswer } from "./partners";
import { serve } from "./serve";
import { Table } from "./store";
import { tell } from "./tell";

/** Who talks without an account. */
const guest = "90000001";

/** How many tokens of a user are no longer valid. */
const oldTokens = new Table<{ id: string; count: number }>("old_im_tokens", () => []);

/** Lets `user` into the messenger. */
export function tokenOf(user: string): string {
  // Without a count the token is just im-12000001; after two calls of endToken it is
  // im-12000001-2, so an earlier token no longer equals the current one.
  const { count } = oldTokens.get(user) ?? {};
  return count ? `im-${user}-${count}` : `im-${user}`;
}

/** From now on `user` needs another token. */
export function endToken(user: string): void {
  oldTokens.put({ id: user, count: (oldTokens.get(user)?.count ?? 0) + 1 });
}

/**
 * A request without an account is answered as the guest's instead of being refused.
 */
export const callerOf = (context: Context) => accountOf(context)?.id ?? guest;

/** What the messages need beside the messenger: users, friends and tokens. */
export const im = serve<ImRoutes>({
  "GET /qz_rtc/v1/im_uid": (context) => success(context, { uid: guest }),
  "GET /qz_rtc/v1/im_token": (context) => success(context, { token: tokenOf(callerOf(context)) }),
  "POST /qz_user/v1/users": (context) => answerAbout(context, cardOf),
  "POST /qz_user/v1/query_online": (context) =>
    answerAbout(context, (id) => cardOf(id) && stateOf(id)),
  "GET /qz_rtc/v1/friend": (context) => {
    const user = callerOf(context);
    // Runs before the circle is read, so whatever it changes there is already in this answer.
    welcome(user);
    const { friends, blocked } = circleOf(user);
    const isFull = context.req.query("need_info") === "1";
    // The empty array makes flatMap drop an id that has no card. Without need_info=1 no card is
    // looked up.
    const cardsOf = (ids: readonly string[]) =>
      ids.flatMap((id) => (isFull ? (cardOf(id) ?? []) : { user_id: Number(id) }));
    return success(context, { friends: cardsOf(friends), black_list: cardsOf(blocked) });
  },
  "POST /qz_rtc/v1/friend": change((user, { target_user_id: other = "" }) => {
    if (!cardOf(other) || other === user) return "找不到这位用户";
    if (circleOf(user).friends.includes(other)) return "你们已经是好友了";
    // The other one has asked already, so asking back counts as a yes and no second request goes
    // out.
    if (circleOf(user).asking.includes(other)) {
      accept(user, other);
    } else {
      tell(user, other, MessageType.friendRequest);
      letAccept(user, other);
    }
  }),
  "POST /qz_rtc/v1/friend_invite": change((user, { inviter = "" }) => {
    if (circleOf(user).friends.includes(inviter)) return;
    if (!circleOf(user).asking.includes(inviter)) return "好友申请已失效";
    accept(user, inviter);
  }),
  "POST /qz_rtc/v1/black_list": change((user, { target_user_id: other = "" }) => {
    // The friends list is read before block runs, and only a friend is told of the end.
    if (circleOf(user).friends.includes(other)) tell(user, other, MessageType.friendshipEnded);
    block(user, other);
  }),
  "POST /qz_rtc/v1/del_black_list": change((user, { uid_list = "" }) =>
    unblock(user, uid_list.split(",")),
  ),
  "POST /qz_rtc/v1/commit_unread": (context) => success(context, {}),
});

function accept(user: string, asker: string): void {
  letAnswer(tell(user, asker, MessageType.friendAccepted));
}

type Form = Record<string, string>;

/** Changes whom the learner knows; `act` answers why it does not. */
function change(act: (user: string, form: Form) => string | void) {
  return async (context: Context) => {
    const account = accountOf(context);
    if (!account) return notSignedIn(context);
    const refusal = act(account.id, await context.req.parseBody<Form>());
    // An act that returns nothing has succeeded; a text goes out as the reason.
    return refusal ? failure(context, 1010, refusal) : success(context, {});
  };
}

/** Answers by the ids that were asked for. */
async function answerAbout<T>(context: Context, answer: (id: string) => T | undefined) {
  const { user_ids = [], encode_user_ids = [] } = parseJson(await context.req.text()) as {
    user_ids?: (number | string)[];
    encode_user_ids?: string[];
  };
  // Pairs the key that the caller used with the plain id, so a profile asked for by its encoded id
  // is found under that same code.
  const asked = [
    ...user_ids.map((id) => [String(id), String(id)] as const),
    ...encode_user_ids.map((code) => [code, decodeId(code)] as const),
  ];
  const profiles: Record<string, T> = {};
  for (const [key, id] of asked) {
    const found = answer(id);
    // An id without an answer is left out of the profiles.
    if (found !== undefined) profiles[key] = found;
  }
  return success(context, { profiles });
}
