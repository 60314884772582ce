import type { Context } from "hono";
import type { CallsRoutes } from "@/channels/service/calls";
import { MessageType } from "@/channels/service/messages";
import { accountOf } from "./accounts";
import { hear, keyTo, matchOf, openCall, tellMatch } from "./call_rooms";
import { decodeId, stateOf } from "./cards";
import { failure, notSignedIn, success } from "./envelope";
import { circleOf } from "./friends";
import { nowMs } from "./now";
import { later } from "./partners";
import { people } from "./people";
import { serve } from "./serve";
import { tell } from "./tell";
import { categoryOf } from "./topic_progress";

interface Search {
  since: number;
  topic: string | undefined;
}

/** By learners. */
const searches = new Map<string, Search>();
/** The room of the latest call, by who calls and who is called. */
const called = new Map<string, string>();
const searchTime = 4000;
const answerTime = 4000;

const online = 1;
const inCall = 2;

/** Links have an encoded id in the place of "12:<id>". */
const idIn = (user: string): string => user.split(":")[1] ?? decodeId(user);

/** Somebody new who is there. */
function findPartner(learner: string): string {
  const { friends, blocked, asking } = circleOf(learner);
  const known = new Set([...friends, ...blocked, ...asking]);
  const others = people.all().filter(({ id }) => !known.has(id));
  const there = others.filter(({ id }) => stateOf(id).online_status === online);
  return there[Math.floor(Math.random() * there.length)]?.id ?? "";
}

type Form = Record<string, string>;

const forLearner =
  <Reply extends Response>(answer: (context: Context, learner: string, form: Form) => Reply) =>
  async (context: Context) => {
    const account = accountOf(context);
    if (!account) return notSignedIn(context);
    return answer(context, account.id, await context.req.parseBody<Form>());
  };

const nothing = (context: Context) => success(context, {});

/** How learners find each other. */
export const calls = serve<CallsRoutes>({
  "POST /qz_rtc/v1/random_match": forLearner((context, learner, { scene, topic_id: topic }) => {
    const search = scene === "1" ? searches.get(learner) : undefined;
    const since = search?.since ?? Math.trunc(nowMs());
    searches.set(learner, { since, topic });
    return success(context, { timestamp: since });
  }),
  "GET /qz_rtc/v1/match/query": forLearner((context, learner) => {
    const search = searches.get(learner);
    const isFound = search && nowMs() - search.since >= searchTime;
    const partner = isFound ? findPartner(learner) : "";
    if (!partner) return nothing(context);
    searches.delete(learner);
    return success(context, matchOf(openCall(learner, partner, { topic: search?.topic })));
  }),
  "POST /qz_rtc/v1/cancel_match": forLearner((context, learner) => {
    // It can overtake the search that it ends, so its time says nothing.
    searches.delete(learner);
    return nothing(context);
  }),
  "POST /qz_rtc/v1/video_chat": forLearner(
    (context, learner, { target_user_id: person = "", topic_id: topic = "" }) => {
      const state = stateOf(person).online_status;
      const room = `${person}-${crypto.randomUUID()}`;
      tell(learner, person, MessageType.chatInvitation, {
        ext: { room_id: room, scene: "1", tid: topic },
      });
      const pair = `${learner} ${person}`;
      called.set(pair, room);
      // Who is called again at once answers once: a second room would take her out of the first.
      const answer = () =>
        called.get(pair) === room && tellMatch(openCall(learner, person, { topic, room }));
      if (state === online) later(answerTime, answer);
      return success(context, { in_chat: state === inCall ? 1 : 0 });
    },
  ),
  "POST /qz_rtc/v1/accept_invite": forLearner(
    (context, learner, { inviter = "", room_id: room, topic_id: topic }) => {
      const person = idIn(inviter);
      if (person === learner) return failure(context, 1014, "不能邀请自己");
      const state = stateOf(person).online_status;
      const reply = { inviter: `12:${person}`, in_chat: state === inCall ? 1 : 0 };
      if (!room || state !== online) return success(context, { ...reply, available: 0 });
      const call = openCall(learner, person, { topic, room });
      const { topic: tid } = call;
      const key = { live_core_params: keyTo(call), tid, cid: categoryOf(tid)?.id };
      return success(context, { ...reply, available: 1, ...key });
    },
  ),
  "POST /qz_rtc/v1/get_in_chat_status": forLearner(
    (context, _, { target_user_id: person = "" }) => {
      // Who is there waits on her call page for whom she has invited.
      const state = stateOf(person).online_status;
      const isThere = state === online || state === inCall;
      return success(context, { in_video_chat_page: isThere, in_chat: state === inCall });
    },
  ),
  "POST /qz_rtc/v1/send_message": async (context) => {
    const account = accountOf(context);
    if (!account) return notSignedIn(context);
    const { target_user, message_type, ext } = await context.req.json<{
      target_user: string;
      message_type: number;
      ext: Record<string, string>;
    }>();
    hear(account.id, idIn(target_user), message_type, ext);
    return nothing(context);
  },
  "POST /qz_rtc/v1/online_status": nothing,
  "POST /qz_rtc/v1/show_popup_window": nothing,
  "POST /qz_rtc/v1/close_popup_window": nothing,
  // Partners want to know whom they talk to, so nobody chats without an account.
  "POST /qz_rtc/v1/can_match": (context) => success(context, { can: false }),
  "GET /qz_rtc/v1/video_chat_entrance": (context) => {
    const avatars = people
      .all()
      .slice(0, 5)
      .map(({ avatar }) => avatar);
    return success(context, { avatars });
  },
});
