/*
 * Reads cards through `FriendInfo.fromJson` and checks what becomes of missing, odd and oversized
 * values.
 */
import { expect, test } from "vitest";
import { Gender, UserType } from "@/common/model/user";
import { FriendInfo, UserStatus } from "@/im/model/friend_info";

/**
 * Supplies the id without which no card is read; fields given later in the object win.
 */
const read = (json: object) => FriendInfo.fromJson({ user_id: 9, ...json });

test("the avatar is among the pictures, in front unless the service has put it elsewhere", () => {
  const picturesOf = (...urls: string[]) => urls.map((url) => ({ url }));
  expect(read({})?.pictures).toEqual([]);
  expect(read({ avatar: "a", pictures: picturesOf("b") })?.pictures).toEqual(["a", "b"]);
  // The avatar is already in the list, so it is neither added again nor moved to the front.
  expect(read({ avatar: "a", pictures: picturesOf("b", "a") })?.pictures).toEqual(["b", "a"]);
});

test("odd values of a card read as the nearest sound ones", () => {
  const odd = { user_type: 7, online_status: 5, gender: 9, constellation: 13, pictures: "none" };
  expect(read({ ...odd, nick_name: null })).toMatchObject({
    nickName: "",
    type: UserType.fake,
    onlineStatus: UserStatus.inChat,
    gender: Gender.uncertain,
    constellation: undefined,
    pictures: [],
  });
  // Numbers that come as text count as well.
  const texts = read({ user_type: "2", online_status: "1" });
  expect(texts).toMatchObject({ type: UserType.normal, onlineStatus: UserStatus.offline });
});

test("a card needs an id, however long it is", () => {
  // This is 2^53 + 1, which a JavaScript number cannot hold exactly, so the id has to stay text
  // throughout.
  expect(FriendInfo.fromJson({ user_id: "9007199254740993" })?.userId).toBe("9007199254740993");
  for (const json of [null, {}, { user_id: "me" }, { user_id: 1.5 }]) {
    expect(FriendInfo.fromJson(json)).toBeUndefined();
  }
});
