import type { HttpHeaders } from "@/channels/network";
import type { ChatOutcome, EndedChat } from "@/channels/service/dialogues";
import type { ArgsOf, DataFrom, Reply, ReplyOf } from "@/channels/service/route";
import { EndGameResponse } from "@/chat/model/call_records";
import { ChatPlanFinishRedPacket } from "@/chat/model/chat_plan_finish_red_packet";
import { ChatTopic, type Dialogue } from "@/chat/model/chat_topic";
import { TopicInfoResponse } from "@/chat/model/topic_info_response";
import {
  askWithJson,
  type Callbacks,
  chatGet,
  chatLog,
  chatPost,
  chatPostJson,
  logChatError,
  nothing,
} from "@/chat/util/chat_request";
import { LiveCoreParams } from "@/common/plugin/rtc_plugin";
import { onQZEvent } from "@/common/util/applog";
import { ask, post, readReply } from "@/common/util/http_util";
import { MatchModel, type TargetUser } from "@/im/model/call_records_match";
import { asInt, asList, asText, isMap } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";

const flag = (value: boolean) => (value ? 1 : 0);

// The search for a partner.

/** When the search began that is under way: the service knows it by that. */
let matchTimestamp: number | undefined;
let searches = 0;

interface Search {
  /** 0 for a new search, 1 after the service has found nobody. */
  scene?: number;
  /** Counts the requests of a search that found nobody. */
  sequence?: number;
  /** The field of a match condition. */
  condition?: string | undefined;
  tid?: string | undefined;
  /** Whether the learner is to be asked before she gets another topic. */
  reconfirm?: boolean;
  /** Whether this is her answer. */
  relay?: boolean;
}

export function randomMatch(wanted: Search, callbacks: Callbacks<void> = {}): void {
  const { scene = 0, sequence = 0, condition, tid, reconfirm = false, relay = false } = wanted;
  const params: ArgsOf<"POST", "/qz_rtc/v1/random_match"> = {
    scene,
    sequence,
    gender: "",
    reconfirm: flag(reconfirm),
    relay: flag(relay),
    topic_id: tid,
    ...(condition && condition !== "all" && { [condition]: 1 }),
  };
  const search = scene === 0 ? ++searches : undefined;
  const read = ({ timestamp }: DataFrom<"POST /qz_rtc/v1/random_match">) => {
    if (search === searches) matchTimestamp = asInt(timestamp);
  };
  chatPost("/qz_rtc/v1/random_match", { params, read, ...callbacks });
}

/** `onNobody` tells that there is no partner yet. */
export function queryMatch(
  onSuccess: (match: MatchModel) => void,
  onNobody: () => void = nothing,
): void {
  chatGet("/qz_rtc/v1/match/query", {
    params: { match_timestamp: matchTimestamp },
    // A partner is named only once.
    isRepeatable: false,
    read: (data) => (data.live_core_params ? MatchModel.fromJson(data) : undefined),
    onSuccess: (match) => (match ? onSuccess(match) : onNobody()),
  });
}

export function cancelMatch(): void {
  const params = { match_timestamp: matchTimestamp };
  chatPost("/qz_rtc/v1/cancel_match", { params, read: nothing });
}

// Calls to somebody.

/** Answers whether she is in another call. */
export function callSomeoneToChat(
  { uid, did, id }: TargetUser,
  topicId: string | undefined,
  callbacks: Callbacks<boolean>,
): void {
  chatPost("/qz_rtc/v1/video_chat", {
    params: { target_user_id: uid, target_device_id: did, topic_id: topicId, target_user: id },
    read: ({ in_chat }) => in_chat === 1,
    ...callbacks,
  });
}

interface Invitation {
  roomId: string | undefined;
  inviterId: string | undefined;
  scene: number | undefined;
  topicId: string | undefined;
}

export interface AcceptedInvitation {
  /** None when the inviter is no longer there. */
  room: LiveCoreParams | undefined;
  /** "<type>:<id>" */
  inviter: string | undefined;
  tid: string | undefined;
  inChat: boolean;
}

export function acceptInvite(
  { roomId, inviterId, scene, topicId }: Invitation,
  callbacks: Callbacks<AcceptedInvitation>,
): void {
  chatPost("/qz_rtc/v1/accept_invite", {
    params: { room_id: roomId, inviter: inviterId, scene, topic_id: topicId },
    read: ({ available, live_core_params, inviter, tid, in_chat }) => ({
      room: available === 1 ? LiveCoreParams.fromJsonString(asText(live_core_params)) : undefined,
      inviter: asText(inviter),
      tid: asText(tid),
      inChat: in_chat === 1,
    }),
    ...callbacks,
  });
}

/** Answers whether somebody waits on her call page. */
export function getChatStatus(uid: string, callbacks: Callbacks<boolean>): void {
  chatPost("/qz_rtc/v1/get_in_chat_status", {
    params: { target_user_id: uid },
    read: ({ in_video_chat_page: onPage, in_chat: inChat }) => {
      const isKnown = typeof onPage === "boolean" && (!onPage || typeof inChat === "boolean");
      if (!isKnown) throw new TypeError("The reply does not tell where she is");
      chatLog(`inChatPage:${onPage}, chatting:${textOf(inChat)}`);
      return onPage && !inChat;
    },
    ...callbacks,
  });
}

/** While an invitation pops up, the service sends no other. */
export function reportPopupWindowEvent(isShown: boolean): void {
  const action = isShown ? "show" : "close";
  chatPost(`/qz_rtc/v1/${action}_popup_window`, { read: nothing });
}

/** Sends the partner of a call something. `ext` holds texts. Answers as `ask`. */
export const sendMessage = (
  message: ArgsOf<"POST", "/qz_rtc/v1/send_message">,
  headers: HttpHeaders,
) => askWithJson("/qz_rtc/v1/send_message", message, headers);

// The dialogue.

/** Answers whether it can earn points. */
export function startChat(
  chat: { topicId: string | undefined; firstConversation: boolean; isMachine: boolean },
  callbacks: Callbacks<boolean>,
): void {
  chatPost("/qz_rtc/v1/start_conversation", {
    params: {
      topic_id: chat.topicId,
      not_first_conversation: flag(!chat.firstConversation),
      with_robot: flag(chat.isMachine),
    },
    read: ({ can_acquire_bonus_point }) => can_acquire_bonus_point === true,
    ...callbacks,
  });
}

interface DialogueOfTopic {
  topic: ChatTopic;
  /** The learner's role and the partner's; none when the service leaves them as they are. */
  roles: [string, string] | undefined;
}

/** Without `tid` the service chooses the topic. */
export function getDialogue(
  wanted: {
    tid: string | undefined;
    targetUser: TargetUser | undefined;
    isMachine: boolean;
    star: number | undefined;
  },
  callbacks: Callbacks<DialogueOfTopic>,
): void {
  const { tid, targetUser, isMachine, star } = wanted;
  chatLog(`getDialogue tid:${tid} isMachine:${isMachine}`);
  chatGet("/qz_rtc/v1/dialogue", {
    params: {
      tid,
      target_user: targetUser?.id,
      target_did: targetUser?.did,
      target_is_robot: flag(isMachine),
      star,
    },
    read: ({ Topics, Role, TargetUserRole }) => {
      const [topic] = asList(Topics, ChatTopic.fromJson) ?? [];
      const [role, targetRole] = [asText(Role)?.trim(), asText(TargetUserRole)?.trim()];
      const isHers = ({ role: speaker }: Dialogue) => (role ? speaker === role : !!speaker);
      if (!topic?.dialogue?.some(isHers)) throw new TypeError("There is nothing for her to read");
      if (!role || !targetRole) return { topic, roles: undefined };
      chatLog(`拉主题更新角色,myRole:${role},targetRole:${targetRole}`);
      return { topic, roles: [role, targetRole] as [string, string] };
    },
    ...callbacks,
  });
}

/** Answers the game's id, under which the lines are scored. */
export function startGame(
  game: { topicId: string | undefined; isMachine: boolean; role: string | undefined },
  callbacks: Callbacks<string | undefined>,
): void {
  const { topicId, isMachine, role } = game;
  const dialogueType = isMachine ? 2 : 1;
  chatPostJson("/api/v1/game/start", {
    params: { topic_id: topicId, dialogue_type: dialogueType, dialogue_role: role },
    read: ({ id }) => asText(id),
    ...callbacks,
  });
}

/** Answers as `ask`, for `readEndOfGame`. */
export const endGame = (gameId: string, headers: HttpHeaders) =>
  askWithJson("/api/v1/game/end", { game_id: gameId }, headers);

/** Answers a text to show when the service has refused to score the dialogue. */
export const readEndOfGame = (reply: Reply<unknown>): EndGameResponse | string =>
  readReply(reply, (data) => {
    chatLog(`end game:${textOf(data)}`);
    return EndGameResponse.fromJson(data);
  });

export function getTopicInfo(
  topicId: string,
  onSuccess: (info: TopicInfoResponse) => void,
  callbacks: Callbacks<TopicInfoResponse> = {},
): void {
  chatGet("/api/v1/game/topic/mget", {
    params: { topic_ids: topicId },
    read: (data) => {
      const info = TopicInfoResponse.fromJson(data[topicId]);
      onQZEvent("learning_mission", { extMap: { role_of_3star: info.roleOf3star } });
      return info;
    },
    ...callbacks,
    onSuccess,
  });
}

// The end of a call.

export enum ChatCategory {
  call,
  dialogue,
  freeChat,
}

export type EndOfChatReply = ReplyOf<"POST", "/qz_rtc/v1/end_chat">;

interface EndOfChat {
  roomId: string | undefined;
  scene: number | undefined;
  /** What of the call has ended. */
  category: ChatCategory;
  topic: ChatTopic | undefined;
  uuid: string | undefined;
  totalSentence: number;
  sentenceWithoutSubtitle: number;
  score: number | undefined;
  withoutSubtitle: boolean;
  role: string | undefined;
  /** Missing as long as the service has not said it. */
  canAcquireBonusPoint: boolean | undefined;
  /** Whether the learner has ended it herself. */
  initiative: boolean | undefined;
}

export interface EarnedByChat {
  bonusPoint: number | undefined;
  /** How far today's plan has come, and what the learner has now. */
  plan:
    | {
        totalDays: number;
        planCount: number;
        todayCount: number;
        scholarship: number | undefined;
        bonusPoint: number | undefined;
      }
    | undefined;
  /** For a plan that was finished by this chat. */
  redPackets: ChatPlanFinishRedPacket[];
}

/** The parameters of `endChat`. */
export const paramsOfEnd = ({ topic, initiative, ...end }: EndOfChat): EndedChat => ({
  room_id: end.roomId,
  scene: end.scene,
  category: end.category,
  score: end.score,
  without_subtitle: flag(end.withoutSubtitle),
  cid: topic?.categoryId,
  tid: topic?.id,
  topic: topic?.name,
  uuid: end.uuid,
  total_sentence: end.totalSentence,
  sentence_without_subtitle: end.sentenceWithoutSubtitle,
  role: end.role,
  ignore_bonus_point: flag(end.canAcquireBonusPoint === false),
  initiative: initiative === undefined ? undefined : flag(initiative),
});

/** Answers as `ask`, for `readEarned`. */
export async function endChat(params: EndedChat, headers: HttpHeaders) {
  const reply = await ask(post, "/qz_rtc/v1/end_chat", params, { headers });
  if (typeof reply === "string" || reply.code !== 0) {
    logChatError(`end chat error，params:${textOf(params)}`);
  }
  return reply;
}

/** Answers a text when the service has refused the end. */
export const readEarned = (reply: EndOfChatReply): EarnedByChat | string =>
  readReply(reply, (data) => {
    const { success_without_subtitle: own, success_without_subtitle_target: partners } = data;
    chatLog(`end chat, without_subtitle: ${textOf(own)}, ${textOf(partners)}`);
    return {
      bonusPoint: asInt(data.bonus_point),
      plan: planOf(data.pop_window_params),
      redPackets: asList(data.red_packets, ChatPlanFinishRedPacket.fromJson) ?? [],
    };
  });

function planOf(json: unknown): EarnedByChat["plan"] {
  if (!isMap<ChatOutcome>(json)) return undefined;
  const totalDays = asInt(json.total_days);
  const planCount = asInt(json.plan_chat_cnt);
  const todayCount = asInt(json.today_cnt);
  // What is missing is no plan of 0.
  if (totalDays === undefined || planCount === undefined || todayCount === undefined) return;
  const [scholarship, bonusPoint] = [asInt(json.scholarship), asInt(json.bonus_point)];
  return { totalDays, planCount, todayCount, scholarship, bonusPoint };
}

/** Answers the id of how the learner has read a line. */
export function getUserSentenceAudio(
  topicId: string,
  sentenceIndex: number,
  callbacks: Callbacks<string | undefined>,
): void {
  chatGet("/qz_rtc/v1/audio_id", {
    params: { topic_id: topicId, sentence_index: sentenceIndex },
    read: ({ audio_id }) => asText(audio_id),
    ...callbacks,
  });
}

/** What one can talk about in free chat. */
export function getDanMuList(onSuccess: (texts: string[]) => void): void {
  chatGet("/qz_rtc/v1/get_danmaku", {
    read: (data) => {
      chatLog(`get danmu: ${textOf(data)}`);
      return [asText(data.FirstDanmaku) ?? "", ...(asList(data.Danmaku, asText) ?? [])];
    },
    onSuccess,
  });
}
