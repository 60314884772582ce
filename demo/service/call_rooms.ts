import { MessageType } from "@/channels/service/messages";
import { CallPartner, otherRole } from "./call_partner";
import { cardOf, comeOnline } from "./cards";
import { people } from "./people";
import { tell, versionCode } from "./tell";
import { allTopics, findTopic, progressIn, roleFor } from "./topic_progress";

type Ext = Record<string, string>;

/** A learner and one of the people, in a room of their own. */
interface Call {
  room: string;
  learner: string;
  person: string;
  uuid: string;
  topic: string;
  partner: CallPartner;
}

const highestStar = 6;

/** By their learners. */
const calls = new Map<string, Call>();

export const callOf = (learner: string) => calls.get(learner);

/** The call whose partner waits in a room. */
export const callIn = (room: string | null) =>
  [...calls.values()].find((call) => call.room === room);

/** The role in which the learner earns her next star. */
export function roleOf(learner: string, topic: string): string {
  const star = Math.min((progressIn(learner, topic)?.star ?? 0) + 1, highestStar);
  return roleFor(learner, topic, star) ?? "B";
}

/** What the learner has not read yet, or else the first topic. */
export function nextTopicOf(learner: string): string {
  const next = allTopics.find(({ id }) => !progressIn(learner, id)) ?? allTopics[0];
  return next?.id ?? "";
}

/** Brings the two together. The partner enters the room after the learner. */
export function openCall(
  learner: string,
  person: string,
  { topic: wanted, room = `${person}-${crypto.randomUUID()}` }: { topic?: string; room?: string },
): Call {
  endCall(learner);
  comeOnline(person);
  const topic = findTopic(wanted)?.id ?? nextTopicOf(learner);
  const role = otherRole(roleOf(learner, topic));
  const send = (type: number, ext: Ext) => void tell(person, learner, type, { ext });
  const partner = new CallPartner({ topic, role, send });
  const call = { room, learner, person, uuid: crypto.randomUUID(), topic, partner };
  calls.set(learner, call);
  return call;
}

function endCall(learner: string): void {
  calls.get(learner)?.partner.leave();
  calls.delete(learner);
}

/** What lets the learner into the room. */
export const keyTo = ({ room, learner }: Call) =>
  JSON.stringify({ ChannelId: room, Token: `rtc-${room}`, UserId: learner });

/** What she is told when somebody has accepted her call. */
export function tellMatch(call: Call): void {
  const { learner, person, room, uuid, topic, partner } = call;
  const { nickname = "", level = 0 } = people.get(person) ?? {};
  tell(person, learner, MessageType.matchSuccess, {
    ext: {
      uuid,
      tid: topic,
      room_id: room,
      live_core_params: keyTo(call),
      target_did: "0",
      target_nickname: nickname,
      user_type: "0",
      user_role: otherRole(partner.role),
      target_user_role: partner.role,
      target_eng_level: String(level),
      show_toast: "1",
      toast_text: "对方接受了邀请",
    },
  });
}

/** The same as the answer to a search. */
export function matchOf(call: Call) {
  const { person, uuid, topic, partner } = call;
  return {
    live_core_params: keyTo(call),
    tid: topic,
    uuid,
    user_info: { user_role: otherRole(partner.role) },
    target_user_info: {
      user_key: `12:${person}`,
      device_id: "0",
      nickname: cardOf(person)?.nick_name,
      user_type: "0",
      update_version_code: versionCode,
      user_role: partner.role,
      eng_level: String(people.get(person)?.level ?? 0),
    },
  };
}

/** Passes on what the learner tells her partner. */
export function hear(learner: string, person: string, type: number, ext: Ext): void {
  const call = calls.get(learner);
  if (type === MessageType.chatEnded) {
    // Chats show how long it was.
    const { chat_time = "0", msg_id = "" } = ext;
    tell(person, learner, type, { ext: { chat_time, msg_id } });
  }
  if (call?.person !== person) return;
  if (type === MessageType.chatEnded || type === MessageType.partnerElsewhere) endCall(learner);
  else call.partner.hear(type, ext);
}
