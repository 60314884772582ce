import { expect, test } from "vitest";
import { deviceChannel } from "@/channels/device";
import { imChannel } from "@/channels/im";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { IMManager } from "@/im/manager/im_manager";
import { platform } from "@/toolkit/platform";
import { startPhone } from "../../../demo/phone/phone";

test("who is signed out does not get the session that the messenger has kept of another", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  await imChannel.invoke("login", { userId: "12000001", token: "im-12000001" });
  IMManager.instance.listenAccountState();
  // Whoever needs the messenger may ask before it is known who is here.
  void IMManager.instance.waitForLogin();
  UserAccountManager.instance.initUserAccount();
  await IMManager.instance.loginCompleter.promise;
  const changes = phone.calls.filter(({ method }) => method === "login" || method === "logout");
  expect(changes.slice(1)).toMatchObject([
    { method: "logout" },
    { method: "login", args: { userId: "90000001" } },
  ]);
});

test("an iPhone that cannot name itself at once has a messenger all the same", async () => {
  const phone = await startPhone({ frame: false });
  phone.platform = "ios";
  await platform.start(async () => false);
  const answerAgain = phone.answer(deviceChannel.name, "getDeviceInfo", () => {
    answerAgain();
    throw { code: "busy" };
  });
  Reflect.construct(IMManager, []);
  const options = () => {
    const call = phone.calls.find(({ method }) => method === "init");
    return JSON.parse((call?.args as { options: string } | undefined)?.options ?? "{}");
  };
  await expect.poll(options).toMatchObject({ deviceID: expect.any(String) });
});
