import { beforeEach, expect, test, vi } from "vitest";
import { NotificationCenter } from "@/common/util/notification_center";
import { UserInfoManager } from "@/im/manager/user_info_manager";
import { FriendInfo, UserStatus } from "@/im/model/friend_info";
import { State } from "@/toolkit/state";
import { nextFrame, showApp } from "@/toolkit/testing";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const usersPath = "/qz_user/v1/users";
const statesPath = "/qz_user/v1/query_online";
const manager = UserInfoManager.instance;
let phone: Phone;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  for (const path of [usersPath, statesPath]) {
    phone.respond(`POST ${path}`, ({ body }) => {
      const ids = (body as { user_ids: number[] }).user_ids;
      const users = ids.map((id) => [
        id,
        { user_id: id, nick_name: `user ${id}`, online_status: 2 },
      ]);
      return { body: { code: 0, data: { profiles: Object.fromEntries(users) } } };
    });
  }
});

const asked = (path: string) =>
  phone.requests
    .filter((request) => request.path === path)
    .map(({ body }) => (body as { user_ids: number[] }).user_ids);

class Names extends State<{ ids: string[] }> {
  protected build() {
    return this.props.ids.map((id) => manager.userInfo(id)?.nickName ?? "?").join(", ");
  }
}

test("views show who is known and ask for the others in one request", async () => {
  const { screen } = await showApp(<Names ids={["5", "7", "5", "0"]} />);
  await expect.poll(() => screen.textContent).toBe("user 5, user 7, user 5, ?");
  expect(asked(usersPath)).toEqual([[5, 7]]);
  expect(manager.userStatus("7")).toBe(UserStatus.inChat);
  expect(asked(statesPath)).toEqual([]);
});

test("who could not be had from a service that stumbled shows a moment later", async () => {
  const answerAgain = phone.respond(`POST ${usersPath}`, { status: 502 });
  const { screen } = await showApp(<Names ids={["10001"]} />);
  await expect.poll(() => asked(usersPath)).not.toEqual([]);
  answerAgain();
  await expect.poll(() => screen.textContent).toBe("小鹿不迷路");
});

test("who could not be had for want of a network shows as soon as there is one", async () => {
  phone.network("none");
  const { screen } = await showApp(<Names ids={["31"]} />);
  await vi.waitUntil(() => phone.calls.some(({ channel }) => channel === "kw_network"));
  await nextFrame();
  expect(screen.textContent).toBe("?");
  phone.network("wifi");
  await expect.poll(() => screen.textContent).toBe("user 31");
});

test("the id by which a friend is called outlives a new profile", async () => {
  const friend = new FriendInfo("41");
  friend.targetUserId = "22:41";
  manager.addUserInfo(friend);
  await manager.fetchUserInfo("41");
  expect(manager.userInfo("41")).toMatchObject({ nickName: "user 41", targetUserId: "22:41" });
});

test("a state grows old, and is shown until the new one comes unless nobody may ask for it", async () => {
  vi.useFakeTimers({ toFake: ["performance"] });
  manager.addUserStatus("9", UserStatus.online);
  vi.advanceTimersByTime(29_999);
  expect(manager.userStatus("9", { asyncEnabled: false })).toBe(UserStatus.online);
  vi.advanceTimersByTime(1);
  expect(manager.userStatus("9", { asyncEnabled: false })).toBeUndefined();
  expect(manager.userStatus("9")).toBe(UserStatus.online);
  vi.useRealTimers();
  await expect.poll(() => manager.userStatus("9")).toBe(UserStatus.inChat);
  expect(asked(statesPath)).toEqual([[9]]);
});

test("nobody is taken for online by what was known before the phone slept", async () => {
  class Sign extends State {
    protected build() {
      return manager.userStatus("8", { asyncEnabled: false }) ?? "?";
    }
  }
  manager.addUserStatus("8", UserStatus.online);
  const { screen } = await showApp(<Sign />);
  expect(screen.textContent).toBe(String(UserStatus.online));
  NotificationCenter.instance.postNotificationWithName("appReturned");
  await expect.poll(() => screen.textContent).toBe(String(UserStatus.inChat));
});

test("a view still follows somebody who had to make room for others", async () => {
  const { screen } = await showApp(<Names ids={["5"]} />);
  await expect.poll(() => screen.textContent).toBe("user 5");
  for (let id = 1001; id <= 2000; id++) manager.addUserInfo(new FriendInfo(String(id)));
  await expect.poll(() => asked(usersPath)).toContainEqual([5]);
  await expect.poll(() => screen.textContent).toBe("user 5");
  const renamed = new FriendInfo("5");
  renamed.nickName = "another name";
  manager.addUserInfo(renamed);
  await nextFrame();
  expect(screen.textContent).toBe("another name");
});
