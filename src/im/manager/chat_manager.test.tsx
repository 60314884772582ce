import { expect, onTestFinished, test } from "vitest";
import { imChannel } from "@/channels/im";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { signIn } from "@/common/testing_learner";
import { ChatManager } from "@/im/manager/chat_manager";
import { IMManager } from "@/im/manager/im_manager";
import { IMClient } from "@/packages/zr_im/im_client";
import { startPhone } from "../../../demo/phone/phone";

const partner = "10001";

test("a text that the messenger did not take is sent again as it was typed", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  await signIn();
  await IMManager.instance.login();
  const chat = new ChatManager(
    (await IMClient.createSingleConversation(partner)) ?? "",
    async () => {},
  );
  onTestFinished(() => chat.dispose());
  const letSend = phone.answer(imChannel.name, "sendMessage", () => {
    throw new Error("refused");
  });
  await chat.sendMsg("  Hi!\n");
  letSend();
  await chat.resendMessage(chat.rows.value.at(-1)!.message);
  const sent = phone.calls.filter(({ method }) => method === "sendMessage");
  expect(sent.map(({ args }) => (args as { text: string }).text)).toEqual(["  Hi!\n", "  Hi!\n"]);
});

test("older messages that could not be had at once come later, and none is left out", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const account = UserAccountManager.instance;
  await signIn();
  await phone.im.fill(account.user?.userId ?? "", partner, 70);
  await IMManager.instance.login();

  const chat = new ChatManager(
    (await IMClient.createSingleConversation(partner)) ?? "",
    async () => {},
  );
  onTestFinished(() => chat.dispose());
  await chat.loadMessages(() => true);
  const { length } = chat.rows.value;
  const answerAgain = phone.answer(imChannel.name, "getOlderMessages", async (_, real) => {
    // The messenger has gone on, but cannot say so.
    await real();
    answerAgain();
    throw new Error("no network");
  });
  const load = chat.loadOlderMessages();
  await expect
    .poll(() => phone.calls.some(({ method }) => method === "getOlderMessages"))
    .toBe(true);
  expect([chat.hasOlder, chat.rows.value.length]).toEqual([true, length]);
  await load;
  while (chat.hasOlder) await chat.loadOlderMessages();
  // With the greeting.
  expect(chat.rows.value).toHaveLength(71);
});
