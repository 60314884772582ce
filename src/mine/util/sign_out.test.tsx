import { expect, onTestFinished, test, vi } from "vitest";
import { accountChannel } from "@/channels/account";
import { showHome } from "@/main/testing_home";
import { signOut } from "@/mine/util/sign_out";
import { startPhone } from "../../../demo/phone/phone";

test("a sign-out that the phone never answers does not cover the app for ever", async () => {
  const phone = await startPhone({ frame: false });
  const { screen } = await showHome();
  phone.answer(accountChannel.name, "logout", () => new Promise(() => {}));
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"], shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  const isDone = signOut("退出登录中");
  await vi.waitUntil(() => screen.textContent?.includes("退出登录中"));
  await vi.advanceTimersByTimeAsync(20_000);
  expect(await isDone).toBe(false);
  await vi.waitUntil(() => !screen.textContent?.includes("退出登录中"));
});
