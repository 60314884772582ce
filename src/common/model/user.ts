/*
 * Holds a user's record and converts it from and to the service's json. `fromJson` replaces
 * damaged details with defaults and gives up only when there is no id; `toJson` writes the forms
 * that `fromJson` accepts, so a stored record can be read again. Changes are made through
 * `copyWith`, which builds a new user, and `equals` tells whether two records differ. The getters
 * derive answers about age, audits and blocks from the fields at the moment they are asked.
 */
import type { UserCard } from "@/channels/service/im";
import type { OwnPicture, Profile } from "@/channels/service/profile";
import { hosts } from "@/common/constant/hosts";
import type { CourseInfo } from "@/common/model/course_info";
import { timeOf } from "@/common/util/date_text";
import { asBool, asInt, asList, asText, fieldsOf, type JsonMap } from "@/toolkit/json";

/**
 * The numbers are those in the json, so the order must stay. `fromJson` passes the last member to
 * `memberOf` as the upper limit; a member added after it would be cut back to girl until that
 * argument changes too.
 */
export enum Gender {
  uncertain,
  boy,
  girl,
}

/**
 * `pictureOf` uses fail as the upper limit, so a status above 2 counts as failed.
 */
export enum AuditStatus {
  init,
  pass,
  fail,
}

/**
 * As with the gender, the order is the json's numbering and fake is the limit used in reading.
 */
export enum UserType {
  normal,
  special,
  fake,
}

/** One picture of the album. */
interface UserPicture {
  url: string;
  auditStatus: AuditStatus;
}

/**
 * Kept apart from the host because `isDefaultAvatar` compares the path alone and so recognises the
 * picture on another host as well.
 */
const defaultAvatarPath = "/avatar/default.svg";
export const defaultAvatarUrl = hosts.web + defaultAvatarPath;
export const defaultNickname = "Mirelo同学";

/**
 * All fields are optional, so the same type serves as the constructor's argument and as the set of
 * changes for `copyWith`.
 */
class UserFields {
  userId?: string | undefined;
  nickname?: string | undefined;
  avatar?: string | undefined;
  paidUser?: boolean | undefined;
  balance?: number | undefined;
  scholarship?: number | undefined;
  boughtCourses?: CourseInfo[] | undefined;
  gender?: Gender | undefined;
  age?: number | undefined;
  constellation?: number | undefined;
  signature?: string | undefined;
  pictures?: UserPicture[] | undefined;
  birthday?: Date | undefined;
  preferGender?: Gender | undefined;
  newUser?: boolean | undefined;
  needExtraInfo?: boolean | undefined;
  completeProfile?: boolean | undefined;
  /** What the service has taken back: "nick_name", "signature" or "avatar". */
  resetItems?: string[] | undefined;
  userType?: UserType | undefined;
  /** Why the account ("all") or one of its features is blocked. */
  blockedFeatures?: Record<string, string> | undefined;
  creditPoint?: number | undefined;
  internal?: boolean | undefined;
  underage?: boolean | undefined;
  remainCntToJudge?: number | undefined;
}

/** The record of the learner who is signed in. */
export class User extends UserFields {
  constructor(fields: UserFields = {}) {
    super();
    // The copy is shallow: lists, dates and the block reasons are shared with whatever object they
    // came from, also between a user and her copy. Changing one in place would change both.
    Object.assign(this, fields);
  }

  /** Undefined for a user who cannot be known by her id. */
  static fromJson(this: void, profile: unknown): User | undefined {
    const json = fieldsOf<Profile & Pick<UserCard, "user_type">>(profile);
    const userId = asText(json.user_id);
    if (!userId) return undefined;
    // Read before the others because the age below is kept only if the birthday could be read.
    const birthday = birthdayOf(json.birthday);
    // The flags come in different forms: `new_user` and `need_extra_info` must be true, while
    // `complete_profile`, `internal` and `underage` must be 1. A missing or null `underage` stays
    // undefined rather than false, so that `isUnderage` can turn to the birthday. The bought
    // courses are not part of this json.
    return new User({
      userId,
      nickname: asText(json.nick_name),
      avatar: asText(json.avatar),
      paidUser: asBool(json.paying) ?? false,
      balance: asInt(json.balance),
      scholarship: asInt(json.scholarship),
      gender: memberOf(json.gender, Gender.girl),
      age: birthday && asInt(json.age),
      constellation: asInt(json.constellation),
      signature: asText(json.signature),
      pictures: asList(json.pictures, pictureOf) ?? [],
      birthday,
      preferGender: memberOf(json.prefer_gender, Gender.girl),
      newUser: json.new_user === true,
      needExtraInfo: json.need_extra_info === true,
      completeProfile: json.complete_profile === 1,
      resetItems: asList(json.reset_items, asText) ?? [],
      userType: memberOf(json.user_type, UserType.fake),
      blockedFeatures: blockedOf(json.prohibition),
      creditPoint: asInt(json.bonus_point),
      internal: json.internal === 1,
      underage: json.underage == null ? undefined : json.underage === 1,
      remainCntToJudge: asInt(json.remain_cnt_to_judge) ?? 0,
    });
  }

  toJson(): JsonMap {
    const { birthday, pictures, underage } = this;
    // Flags that `fromJson` compares with 1 are written as 1 or 0, not as booleans, or they would
    // read back as false. An unknown `underage` is left out, since a 0 would come back as a
    // definite "no". The bought courses are not written, so a restored user has none until they
    // are set again.
    return {
      user_id: this.userId,
      nick_name: this.nickname,
      avatar: this.avatar,
      paying: this.paidUser,
      balance: this.balance,
      scholarship: this.scholarship,
      gender: this.gender,
      age: this.age,
      constellation: this.constellation,
      signature: this.signature,
      pictures: pictures?.map(({ url, auditStatus }) => ({ url, audit_status: auditStatus })),
      birthday: birthday && secondsOfBirthday(birthday),
      prefer_gender: this.preferGender,
      new_user: this.newUser,
      need_extra_info: this.needExtraInfo,
      complete_profile: this.completeProfile ? 1 : 0,
      reset_items: this.resetItems,
      user_type: this.userType,
      prohibition: this.blockedFeatures,
      bonus_point: this.creditPoint,
      internal: this.internal ? 1 : 0,
      ...(underage !== undefined && { underage: underage ? 1 : 0 }),
      remain_cnt_to_judge: this.remainCntToJudge ?? 0,
    };
  }

  /** What is not given stays as it is. */
  copyWith(changes: UserFields): User {
    // Undefined means "not given" here, so a field cannot be cleared this way: { nickname:
    // undefined, balance: 2 } changes the balance alone.
    const given = Object.entries(changes).filter(([, value]) => value !== undefined);
    return new User({ ...this, ...Object.fromEntries(given) });
  }

  equals(other: User | null | undefined): boolean {
    if (!other) return false;
    // These five hold objects, for which === would tell two equal records apart. Taking them out
    // of `plain` is not enough, as the keys of `other` bring them back; hence the filter with
    // `compared`.
    const { boughtCourses, pictures, birthday, resetItems, blockedFeatures, ...plain } = this;
    // The keys of both sides are joined, so a field that only one side has is noticed too. Bought
    // courses are compared by their number, dates by their time, and the rest as JSON text, for
    // which the order of the entries matters.
    return (
      Object.keys({ ...plain, ...other })
        .filter((key) => !compared.has(key))
        .every((key) => this[key as keyof UserFields] === other[key as keyof UserFields]) &&
      boughtCourses?.length === other.boughtCourses?.length &&
      JSON.stringify(pictures) === JSON.stringify(other.pictures) &&
      birthday?.getTime() === other.birthday?.getTime() &&
      JSON.stringify(resetItems) === JSON.stringify(other.resetItems) &&
      JSON.stringify(blockedFeatures) === JSON.stringify(other.blockedFeatures)
    );
  }

  get isUnderage(): boolean {
    // The service's own word comes first, even against the birthday. Without either, the user
    // counts as underage.
    return this.underage ?? (!this.birthday || isYoungerThan16(this.birthday));
  }

  /** Whether the name is still one that the service gave. */
  get needNewNickname(): boolean {
    // The pattern is not tied to the start or end, so "我是用户12" still counts as given, while "用户"
    // without a digit does not.
    return this.nickname === undefined || /用户[0-9]+/.test(this.nickname);
  }

  get needNewGender(): boolean {
    // Uncertain is 0, so it counts as not chosen, just like undefined.
    return !this.gender;
  }

  get nicknameAuditPassed(): boolean {
    return !this.resetItems?.includes("nick_name");
  }

  get signatureAuditPassed(): boolean {
    return !this.resetItems?.includes("signature");
  }

  get avatarAuditPassed(): boolean {
    // A reset avatar fails only while the default picture is in its place. Once another one is set
    // it passes, although "avatar" may still be among the reset items.
    return !this.resetItems?.includes("avatar") || !this.isDefaultAvatar;
  }

  get picturesAuditPassed(): boolean {
    // Only a failed picture counts against the album; one still in its initial state does not, and
    // neither does a missing list.
    return !this.pictures?.some((picture) => picture.auditStatus === AuditStatus.fail);
  }

  get albumAuditPassed(): boolean {
    return this.avatarAuditPassed && this.picturesAuditPassed;
  }

  get isDefaultAvatar(): boolean {
    // No avatar at all counts as the default one.
    return !this.avatar || this.avatar.endsWith(defaultAvatarPath);
  }

  get accountBlocked(): boolean {
    // The key alone decides, whatever the reason says.
    return "all" in (this.blockedFeatures ?? {});
  }

  get videoChatFeatureBlocked(): boolean {
    return "video_chat" in (this.blockedFeatures ?? {});
  }

  isPreferGender(gender: Gender): boolean {
    // A preference of uncertain matches nobody, not even `Gender.uncertain` itself.
    return this.preferGender !== Gender.uncertain && this.preferGender === gender;
  }
}

/** The members that `equals` compares in their own way. */
const compared = new Set([
  "boughtCourses",
  "pictures",
  "birthday",
  "resetItems",
  "blockedFeatures",
]);

/** A number beyond the members counts as the nearest one. */
export function memberOf(value: unknown, last: number): number {
  // With a last member of 2, 5 gives 2 and -1 gives 0. Anything that is not an integer, such as
  // "1", 1.5 or undefined, gives 0, so the member at 0 must be the neutral one.
  return Number.isInteger(value) ? Math.min(Math.max(Number(value), 0), last) : 0;
}

/**
 * A picture without a url yields undefined, which drops it from the album in `fromJson`.
 */
function pictureOf(json: unknown): UserPicture | undefined {
  const picture = fieldsOf<OwnPicture>(json);
  const url = asText(picture.url);
  return url ? { url, auditStatus: memberOf(picture.audit_status, AuditStatus.fail) } : undefined;
}

function blockedOf(json: unknown): Record<string, string> {
  const reasons = Object.entries(fieldsOf(json));
  // A reason that cannot be read as text still keeps its feature in the record, because the
  // getters look for the key.
  return Object.fromEntries(reasons.map(([feature, reason]) => [feature, asText(reason) ?? ""]));
}

function isYoungerThan16(birthday: Date): boolean {
  const now = new Date();
  // The time of day is cut off on both sides, so the sixteenth birthday itself already counts as
  // sixteen: born 20 May 2010, the two dates are equal on 20 May 2026 and the answer is false.
  const today = new Date(now.getFullYear(), now.getMonth(), now.getDate());
  return new Date(birthday.getFullYear() + 16, birthday.getMonth(), birthday.getDate()) > today;
}

/**
 * In seconds, like the service's times.
 */
const chinaAhead = 8 * 3600;
/** China had summer time until 1991. Also outside it this hour more leaves a midnight on its day. */
const chinaAheadInSummer = chinaAhead + 3600;

/** A birthday is the same date wherever the phone is. The service has its midnight in China. */
export function birthdayOf(seconds: unknown): Date | undefined {
  const time = timeOf(seconds);
  if (!time) return undefined;
  // Shifted first and then read with the UTC getters, so the phone's own zone has no part in it.
  // 1988-08-07T15:00Z plus nine hours is midnight of the 8th; with eight it would still be the
  // 7th. 1998-08-07T16:00Z becomes 01:00 on the 8th, the same day as without the extra hour.
  const inChina = new Date(time.getTime() + 1000 * chinaAheadInSummer);
  // The result is midnight in the phone's zone, so code that uses it must read it with the local
  // getters.
  return new Date(inChina.getUTCFullYear(), inChina.getUTCMonth(), inChina.getUTCDate());
}

export function secondsOfBirthday(day: Date): number {
  // Takes the local date parts, the counterpart of `birthdayOf`, and goes back eight hours in
  // summer and winter alike: 8 August 1988 becomes 16:00 UTC on the 7th, which `birthdayOf` reads
  // as the 8th again.
  return Date.UTC(day.getFullYear(), day.getMonth(), day.getDate()) / 1000 - chinaAhead;
}

export function genderString(gender: Gender | undefined): string {
  if (gender === Gender.uncertain) return "";
  return gender === Gender.boy ? "男" : "女";
}

/**
 * An uncertain and an undefined gender share one answer, which depends on the use: "unlimited" for
 * a preference, "unfilled" for the user's own gender.
 */
export function genderEnglishString(
  gender: Gender | undefined,
  { forPrefer = false } = {},
): string {
  if (gender === Gender.boy) return "male";
  if (gender === Gender.girl) return "female";
  return forPrefer ? "unlimited" : "unfilled";
}

export function userTypeString(userType: UserType | undefined): string {
  if (userType === UserType.normal) return "normal";
  return userType === UserType.special ? "special" : "fake";
}
