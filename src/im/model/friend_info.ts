import type { Picture, UserCard } from "@/channels/service/im";
import { Gender, memberOf, userTypeString, UserType } from "@/common/model/user";
import { asEnum, asInt, asList, asText, fieldsOf } from "@/toolkit/json";

export enum UserStatus {
  offline,
  online,
  inChat,
}

/** Another user, as partner cards, friend lists and chats show them. */
export class FriendInfo {
  nickName = "";
  avatar: string | undefined;
  gender = Gender.uncertain;
  age: number | undefined;
  /** From 1 to 12. */
  constellation: number | undefined;
  signature: string | undefined;
  paying = false;
  /** The avatar is one of them. */
  pictures: string[] = [];
  /** The picture that is shown just now. */
  pictureIndex = 0;
  /** "<type>:<id>", the user as the target of a call; set when a like becomes mutual. */
  targetUserId: string | undefined;
  type = UserType.normal;
  onlineStatus = UserStatus.offline;
  /** 0 stands for none. */
  englishLevel = 0;

  constructor(readonly userId: string) {}

  /** Undefined for a card without a readable id. */
  static fromJson(this: void, card: unknown): FriendInfo | undefined {
    const json = fieldsOf<UserCard>(card);
    const userId = asText(json.user_id);
    if (!userId || !/^\d+$/.test(userId)) return undefined;
    const info = new FriendInfo(userId);
    const constellation = asInt(json.constellation) ?? 0;
    info.nickName = asText(json.nick_name) ?? "";
    info.avatar = asText(json.avatar) || undefined;
    info.gender = asEnum(json.gender, Gender, Gender.uncertain);
    info.age = asInt(json.age);
    info.constellation = constellation >= 1 && constellation <= 12 ? constellation : undefined;
    info.signature = asText(json.signature);
    info.paying = json.paying === true;
    info.pictures =
      asList(json.pictures, (picture) => asText(fieldsOf<Picture>(picture).url)) ?? [];
    if (info.avatar !== undefined && !info.pictures.includes(info.avatar)) {
      info.pictures.unshift(info.avatar);
    }
    info.type = memberOf(json.user_type, UserType.fake);
    info.onlineStatus = userStatusOf(json);
    info.englishLevel = asInt(json.eng_level) ?? 0;
    return info;
  }

  get userType(): string {
    return userTypeString(this.type);
  }

  get sexColor(): number {
    return this.gender === Gender.girl ? 0xffffa8db : 0xff68beff;
  }

  get sexIcon(): string {
    return `images/chat/ic_${this.gender === Gender.girl ? "girl" : "boy"}.png`;
  }
}

/** The state in a card, or in an answer that holds nothing else. */
export function userStatusOf(json: unknown): UserStatus {
  return memberOf(fieldsOf<UserCard>(json).online_status, UserStatus.inChat);
}
