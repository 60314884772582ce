import type { Match, MatchedUser } from "@/channels/service/calls";
import type { ExtField } from "@/channels/service/messages";
import { memberOf, userTypeString, UserType } from "@/common/model/user";
import { LiveCoreParams } from "@/common/plugin/rtc_plugin";
import {
  authorOf,
  isFromService,
  messageExtAvatarValue,
  messageExtLiveCoreParamsValue,
  messageExtNickNameValue,
  messageExtRoomId,
  messageExtTargetUpdateVersionCode,
  messageExtTargetUserValue,
  messageExtTid,
  messageExtUuid,
  messageExtValue,
} from "@/im/util/im_utils";
import { Alog } from "@/packages/zr_alog/alog";
import type { Message } from "@/packages/zr_im/model/im_message";
import { asInt, asText, fieldsOf, type Unread } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";

const userIdTypes = new Set(["12", "22"]);
const matched = "匹配成功";

/** The partner of a call. */
export class TargetUser {
  uid: string | undefined;
  did: string | undefined;
  /** "<type>:<id>" */
  id: string | undefined;
  avatar: string | undefined;
  nickname: string | undefined = "";
  userType = UserType.normal;
  updateVersionCode: number | undefined;
  /** Only of the app's own: anybody can say that he is one. */
  isMachine = false;

  /** Who has written a message: what it says of her could name somebody else. */
  static fromMessage(this: void, message: Message): TargetUser {
    const user = new TargetUser();
    user.avatar = messageExtAvatarValue(message);
    user.nickname = messageExtNickNameValue(message);
    user.updateVersionCode = messageExtTargetUpdateVersionCode(message);
    user.parseTargetUserId(messageExtTargetUserValue(message) ?? "");
    const author = authorOf(message);
    if (!author || user.uid === author) return user;
    // Who has no account is called by her phone.
    if (user.did === "0") user.parseTargetUserId(`12:${author}`);
    user.uid = author;
    return user;
  }

  get userId(): string | undefined {
    const { uid = "0" } = this;
    return /^\d+$/.test(uid) ? uid : undefined;
  }

  get userTypeStr(): string {
    return userTypeString(this.userType);
  }

  parseTargetUserId(text: string | undefined): void {
    if (text === undefined) return;
    this.id = text;
    this.uid = "0";
    this.did = "0";
    const [type = "", id, ...rest] = text.split(":");
    if (id === undefined || rest.length > 0) return;
    if (userIdTypes.has(type)) this.uid = id;
    else this.did = id;
  }
}

/** A partner that was found, and the room to meet in. */
export class MatchModel {
  liveCoreParams: LiveCoreParams | undefined;
  tid: string | undefined;
  uuid: string | undefined;
  userRole: string | undefined;
  targetUserRole: string | undefined;
  targetUser = new TargetUser();
  engLevel: string | undefined;
  conversationId: string | undefined;
  matchToastText = matched;

  static fromJson(this: void, json: Unread<Match>): MatchModel {
    const match = new MatchModel();
    const user = fieldsOf<NonNullable<Match["user_info"]>>(json.user_info);
    const target = fieldsOf<MatchedUser>(json.target_user_info);
    const params = asText(json.live_core_params);
    if (params) match.liveCoreParams = LiveCoreParams.fromJsonString(params);
    match.tid = asText(json.tid);
    match.uuid = asText(json.uuid);
    match.userRole = asText(user.user_role);
    match.targetUser.parseTargetUserId(asText(target.user_key));
    match.targetUser.did = asText(target.device_id);
    match.targetUser.nickname = asText(target.nickname);
    match.targetUser.userType = userTypeOf(target.user_type);
    match.targetUser.updateVersionCode = asInt(target.update_version_code);
    match.targetUserRole = asText(target.user_role);
    match.engLevel = asText(target.eng_level);
    // The room's parameters hold the key to it.
    void Alog.info("video_chat", `match info:${textOf({ ...json, live_core_params: "***" })}`);
    return match;
  }

  static fromMessage(this: void, message: Message): MatchModel {
    const match = new MatchModel();
    const ext = (key: ExtField) => messageExtValue(message, key);
    match.conversationId = message.conversationId;
    match.uuid = messageExtUuid(message);
    match.tid = messageExtTid(message);
    match.userRole = ext("user_role");
    match.targetUserRole = ext("target_user_role");
    match.targetUser = TargetUser.fromMessage(message);
    match.targetUser.did = ext("target_did");
    match.targetUser.userType = userTypeOf(ext("user_type"));
    match.targetUser.nickname = ext("target_nickname");
    match.engLevel = ext("target_eng_level") ?? "0";
    void Alog.info("video chat", `对方英文头衔：${match.engLevel}`);
    if (ext("show_toast") === "1") {
      match.matchToastText = (isFromService(message) && ext("toast_text")) || "有人接受邀请";
    }
    const params = messageExtLiveCoreParamsValue(message);
    if (params === undefined) return match;
    match.liveCoreParams = LiveCoreParams.fromJsonString(params);
    match.liveCoreParams.channelId = messageExtRoomId(message);
    return match;
  }
}

const userTypeOf = (value: unknown): UserType => memberOf(asInt(value), UserType.fake);
