import { beforeEach, expect, test, vi } from "vitest";
import { OnlineStatusWidget } from "@/im/component/online_status_widget";
import { UserInfoManager } from "@/im/manager/user_info_manager";
import { State, ViewKey } from "@/toolkit/state";
import { nextFrame, showApp } from "@/toolkit/testing";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
/** By user: 1 online, 2 in a call. */
let states: Record<string, number> = {};

class Title extends State {
  userId = "1";

  protected build() {
    return <OnlineStatusWidget userId={this.userId}>name</OnlineStatusWidget>;
  }
}

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  phone.respond("POST /qz_user/v1/query_online", ({ body }) => {
    const [id = ""] = (body as { user_ids: string[] }).user_ids;
    return { body: { code: 0, data: { profiles: { [id]: { online_status: states[id] } } } } };
  });
});

test("the sign behind a name follows the user's state, and another user's is not shown", async () => {
  vi.useFakeTimers({ toFake: ["Date", "setTimeout", "clearTimeout"], shouldAdvanceTime: true });
  states = { 1: 1, 2: 0 };
  const title = new ViewKey<Title>();
  const { screen } = await showApp(<Title viewKey={title} />);
  const sign = () => /ic_user_status_(\w+)/.exec(screen.querySelector("img")?.src ?? "")?.[1];
  await expect.poll(sign).toBe("online");
  // The same state is asked for again once it is outdated.
  const { length } = phone.requests;
  await vi.advanceTimersByTimeAsync(60_000);
  await expect.poll(() => phone.requests.length).toBeGreaterThan(length);
  await expect.poll(sign).toBe("online");
  states = { 1: 2, 2: 0 };
  await vi.advanceTimersByTimeAsync(30_000);
  await expect.poll(sign).toBe("chatting");

  title.state?.setState(() => title.state && (title.state.userId = "2"));
  await nextFrame();
  expect(sign()).toBeUndefined();
  await UserInfoManager.instance.fetchUserStatus("1");
  expect(sign()).toBeUndefined();
  vi.useRealTimers();
});
