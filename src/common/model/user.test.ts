/*
 * Pins how a user's record is read, stored, copied and compared. Nearly all records come from
 * `userFrom`, which supplies an id, because json without one yields no user to look at. Expected
 * birthdays are built from local date parts, as `birthdayOf` builds them, so that the cases hold
 * in whatever time zone they run.
 */
import { afterEach, expect, test, vi } from "vitest";
import { AuditStatus, defaultAvatarUrl, Gender, User, UserType } from "@/common/model/user";

// The age test freezes the clock; undoing it here works even when that test fails halfway.
afterEach(() => vi.useRealTimers());

/**
 * The given fields are spread last, so a case may also replace the id.
 */
const userFrom = (json: object) => User.fromJson({ user_id: 7, ...json })!;

// Numbers out of range go to the nearest member: gender 5 becomes girl (2), user type -1 becomes
// normal (0). The text "1" is no integer and falls to 0. An age counts only beside a readable
// birthday. Flags are strict about their form, so `complete_profile: true` and `new_user: 1` both
// read as false. An audit status of 7 ends at fail.
test.each([
  [
    { gender: 5, user_type: -1 },
    { gender: Gender.girl, userType: UserType.normal },
  ],
  [{ gender: "1" }, { gender: Gender.uncertain }],
  [
    { birthday: "?", age: 20 },
    { birthday: undefined, age: undefined },
  ],
  [
    { birthday: 0, age: "20" },
    { birthday: new Date(1970, 0, 1), age: 20 },
  ],
  [
    { complete_profile: true, new_user: 1 },
    { completeProfile: false, newUser: false },
  ],
  [{ underage: 0 }, { underage: false, isUnderage: false }],
  [{}, { underage: undefined, isUnderage: true, paidUser: false, remainCntToJudge: 0 }],
  [{ prohibition: [] }, { accountBlocked: false, videoChatFeatureBlocked: false }],
  [{ prohibition: { video_chat: "1" } }, { accountBlocked: false, videoChatFeatureBlocked: true }],
  [{ pictures: [{ url: "a", audit_status: 7 }] }, { picturesAuditPassed: false }],
  [{ reset_items: ["avatar"], avatar: defaultAvatarUrl }, { avatarAuditPassed: false }],
  [{ reset_items: ["avatar"], avatar: "https://a/b.png" }, { avatarAuditPassed: true }],
])("the service's %j reads as %j", (json, expected) => {
  // Only the listed fields are compared, so a case names just what it is about.
  expect(userFrom(json)).toMatchObject(expected);
});

test("a damaged detail costs only itself, a missing id the user", () => {
  // The null picture is dropped while its neighbour stays, with the status that a missing number
  // gives.
  const damaged = { nick_name: [], balance: {}, pictures: [null, { url: "a" }], reset_items: 1 };
  expect(userFrom(damaged)).toMatchObject({
    nickname: undefined,
    balance: undefined,
    pictures: [{ url: "a", auditStatus: AuditStatus.init }],
    resetItems: [],
  });
  expect(User.fromJson({ nick_name: "小米" })).toBeUndefined();
});

test("a stored record comes back as it was, but for the courses", () => {
  // The id is beyond 2^53, so it would lose digits if it ever became a number on the way.
  const user = userFrom({}).copyWith({
    userId: "7312345678901234567",
    nickname: "小米",
    gender: Gender.girl,
    birthday: new Date(1997, 10, 9),
    age: 28,
    pictures: [{ url: "https://a/1", auditStatus: AuditStatus.pass }],
    completeProfile: true,
    blockedFeatures: { all: "违规" },
    underage: false,
    boughtCourses: [],
  });
  const { boughtCourses, ...kept } = user;
  expect(boughtCourses).toEqual([]);
  // Going through real JSON text drops undefined members and would expose a Date written as it is.
  const restored = User.fromJson(JSON.parse(JSON.stringify(user.toJson())))!;
  expect(restored).toMatchObject(kept);
  expect(restored.boughtCourses).toBeUndefined();
});

// China had summer time in 1988: its phones tell the service another hour of the same night.
test.each([
  ["1988-08-07T15:00:00Z", new Date(1988, 7, 8)],
  ["1988-08-07T16:00:00Z", new Date(1988, 7, 8)],
  ["1998-08-07T16:00:00Z", new Date(1998, 7, 8)],
])("a birthday that begins in China at %s is the same date on every phone", (midnight, date) => {
  // In the summer of 1988 midnight of 8 August was 15:00 UTC by a clock with summer time and 16:00
  // UTC without it; both must give the 8th.
  const birthday = Date.parse(midnight) / 1000;
  const user = userFrom({ birthday });
  expect(user.birthday).toEqual(date);
  // The number written may differ from the one read, here by an hour for the first case, but its
  // date may not.
  expect(userFrom({ birthday: user.toJson().birthday }).birthday).toEqual(date);
});

test("a copy equals its original until something is changed", () => {
  const user = userFrom({ nick_name: "小米", balance: 1, pictures: [{ url: "a" }] });
  // An undefined change is ignored, so the nickname survives.
  expect(user.copyWith({ nickname: undefined }).equals(user)).toBe(true);
  expect(user.copyWith({ balance: 2 }).equals(user)).toBe(false);
  // An empty list is not the same as no list: their lengths are 0 and undefined.
  expect(user.copyWith({ boughtCourses: [] }).equals(user)).toBe(false);
});

test("two records with the same contents are equal", () => {
  const json = { nick_name: "小米", prohibition: { video_chat: "1" } };
  expect(userFrom(json).equals(userFrom(json))).toBe(true);
  expect(userFrom(json).equals(userFrom({ ...json, prohibition: {} }))).toBe(false);
});

test("somebody is of age from the sixteenth birthday on", () => {
  // Today is 20 May 2026. Someone born on 20 May 2010 at 23:00 is already sixteen at 9:00, since
  // only the dates count; someone born a day later is not.
  vi.useFakeTimers({ now: new Date(2026, 4, 20, 9) });
  expect(new User({ birthday: new Date(2010, 4, 20, 23) }).isUnderage).toBe(false);
  expect(new User({ birthday: new Date(2010, 4, 21) }).isUnderage).toBe(true);
});

// The pattern may stand anywhere in the name but needs at least one digit after it.
test.each([
  [undefined, true],
  ["我是用户12", true],
  ["用户", false],
  ["user12", false],
])("the nickname %s still has to be chosen: %s", (nickname, expected) => {
  expect(new User({ nickname }).needNewNickname).toBe(expected);
});
