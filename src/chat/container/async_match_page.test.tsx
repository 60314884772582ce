import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { MessageType } from "@/channels/service/messages";
import { AsyncMatchPage } from "@/chat/container/async_match_page";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { Gender } from "@/common/model/user";
import { signIn } from "@/common/testing_learner";
import { FriendManager } from "@/im/manager/friend_manager";
import { IMManager } from "@/im/manager/im_manager";
import { buttonOf, openedPages, showHome } from "@/main/testing_home";
import { Message } from "@/packages/zr_im/model/im_message";
import { Completer } from "@/toolkit/completer";
import { PageRoute } from "@/toolkit/route";
import { nextFrame } from "@/toolkit/testing";
import { drag, lift } from "@/toolkit/testing_touch";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
let screen: HTMLElement;
let chosen: string[];
let listener: (messages: Message[]) => void;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  await signIn();
  const users = Array.from({ length: 8 }, (_, index) => ({
    user_id: 900 + index,
    nick_name: `user ${index}`,
    pictures: [{ url: "https://www.mirelo.example/avatar/10001.svg" }],
  }));
  phone.respond("GET /qz_rtc/v1/user_list", { body: { code: 0, data: { users } } });
  chosen = [];
  for (const choice of ["like", "dislike"]) {
    phone.respond(`POST /qz_rtc/v1/${choice}`, ({ body }) => {
      const { target_user_id: id } = body as { target_user_id: string };
      chosen.push(`${choice} ${id}`);
      return { body: { code: 0, data: { is_liked: id === "902" } } };
    });
  }
  const listen = vi.spyOn(IMManager.instance, "addMessageListener");
  const home = await showHome();
  ({ screen } = home);
  void home.navigator.push(new PageRoute({ builder: () => <AsyncMatchPage /> }));
  await vi.waitUntil(() => names().includes("user 0"));
  listener = listen.mock.lastCall![0];
  listen.mockRestore();
  await swungIn();
});

// Friends are kept for her, not for the test.
afterEach(() => FriendManager.instance.updateFriendship("900", false));

const names = () => screen.textContent ?? "";
/** The cards come swinging in, and can be thrown once they rest. */
async function swungIn(): Promise<void> {
  const turn = () => screen.querySelector<HTMLElement>("[style*='200%']")?.style.transform;
  let before: string | undefined;
  do {
    before = turn();
    for (let frame = 0; frame < 3; frame++) await nextFrame();
  } while (turn() !== before);
}

const settled = () => wait(700);

test("a card thrown to the right is liked, one to the left is not, and a short way is neither", async () => {
  await drag([200, 400], [240, 400], { duration: 400, rest: 100 });
  await settled();
  expect(chosen).toEqual([]);
  await drag([200, 400], [380, 420]);
  await expect.poll(() => names()).not.toContain("user 0");
  await drag([200, 400], [20, 420]);
  await expect.poll(() => names()).not.toContain("user 1");
  expect(chosen).toEqual(["like 900", "dislike 901"]);
});

test("the buttons choose once, however often they are tapped, and a mutual like opens its page", async () => {
  const dislike = () => buttonOf(screen, "不喜欢").click();
  for (const next of ["user 1", "user 2"]) {
    dislike();
    dislike();
    await expect.poll(() => names()).not.toContain(next === "user 1" ? "user 0" : "user 1");
  }
  expect(chosen).toEqual(["dislike 900", "dislike 901"]);
  buttonOf(screen, "喜欢").click();
  await expect.poll(() => names()).toContain("user 2 也喜欢了你");
  expect(chosen.at(-1)).toBe("like 902");

  buttonOf(screen, "发消息").click();
  await expect.poll(() => document.activeElement?.tagName).toBe("TEXTAREA");
});

test("a mutual like that is told once she has left the deck opens no page", async () => {
  const held = new Completer();
  phone.respond("POST /qz_rtc/v1/like", async () => {
    await held.promise;
    return { body: { code: 0, data: { is_liked: true } } };
  });
  buttonOf(screen, "喜欢").click();
  await expect.poll(() => names()).not.toContain("user 0");
  buttonOf(screen, "返回").click();
  await expect.poll(() => names()).not.toContain("user 1");
  held.complete();
  await expect.poll(() => names()).toContain("user 0 也喜欢了你");
  expect(openedPages()).toEqual([]);
});

test("when the card under the finger goes, the next one lies in its place and can be thrown", async () => {
  await drag([200, 400], [260, 400], { rest: 100, hold: true });
  const conversationId = "0:1:12000001:900";
  const accepted = new Message({ msgType: MessageType.friendAccepted, conversationId });
  listener([accepted]);
  await expect.poll(() => names()).not.toContain("user 0");
  await lift();
  await drag([200, 400], [20, 420]);
  await expect.poll(() => chosen).toEqual(["dislike 901"]);
});

test("who becomes a friend while her card flies out leaves the next one in its place", async () => {
  buttonOf(screen, "喜欢").click();
  await expect.poll(() => chosen).toEqual(["like 900"]);
  const next = [...screen.querySelectorAll(".text")].find((text) => text.textContent === "user 1");
  const places: number[] = [];
  const conversationId = "0:1:12000001:900";
  listener([new Message({ msgType: MessageType.friendAccepted, conversationId })]);
  while (names().includes("user 0") || places.length < 20) {
    await nextFrame();
    places.push(next!.getBoundingClientRect().left);
  }
  expect(Math.max(...places) - Math.min(...places)).toBeLessThan(40);
});

test("people chosen by the wishes from before do not come any more", async () => {
  const [held, { user }] = [new Completer(), UserAccountManager.instance];
  const cards = (nick_name: string) => ({
    body: { code: 0, data: { users: [{ user_id: 950, nick_name }] } },
  });
  let asked = 0;
  phone.respond("GET /qz_rtc/v1/user_list", async () => {
    if (++asked > 1) return cards("wanted");
    await held.promise;
    return cards("unwanted");
  });
  for (let index = 0; index < 4; index++) {
    buttonOf(screen, "不喜欢").click();
    await expect.poll(() => names()).not.toContain(`user ${index}`);
    await settled();
  }
  await expect.poll(() => asked).toBe(1);
  const preferGender = user?.preferGender === Gender.girl ? Gender.boy : Gender.girl;
  if (user) await UserAccountManager.instance.updateUser(user.copyWith({ preferGender }));
  await expect.poll(() => names()).toContain("wanted");
  held.complete();
  await settled();
  expect(names()).not.toContain("unwanted");
});

test("who signs in over the deck gets people of her own, and no friends", async () => {
  const account = UserAccountManager.instance;
  const friends = new Completer();
  phone.respond("GET /qz_rtc/v1/friend", async () => {
    await friends.promise;
    return { body: { code: 0, data: { friends: [{ user_id: 950 }] } } };
  });
  phone.respond("GET /qz_rtc/v1/user_list", { status: 500 });
  await account.logout();
  await expect.poll(names).toContain("暂无数据");
  const users = [950, 951].map((id) => ({ user_id: id, nick_name: `user ${id}` }));
  phone.respond("GET /qz_rtc/v1/user_list", { body: { code: 0, data: { users } } });
  await signIn("13900001111");
  await expect.poll(names).toContain("user 950");
  friends.complete();
  await expect.poll(names).not.toContain("user 950");
  expect(names()).toContain("user 951");
});
