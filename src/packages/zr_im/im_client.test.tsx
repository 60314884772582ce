import { expect, test } from "vitest";
import { imChannel } from "@/channels/im";
import { IMClient } from "@/packages/zr_im/im_client";
import { startPhone } from "../../../demo/phone/phone";

test("a refused call fails with the host's words", async () => {
  const phone = await startPhone({ frame: false });
  phone.answer(imChannel.name, "deleteConversation", () => {
    throw { code: "im", message: "no such chat" };
  });
  await expect(IMClient.deleteConversation("c")).rejects.toThrow(
    "Unable to deleteConversation: no such chat",
  );
  phone.answer(imChannel.name, "init", () => {
    throw { code: "im" };
  });
  const failure = IMClient.init({ options: "secret" });
  await expect(failure).rejects.toThrow("Unable to init: null");
  await expect(failure).rejects.not.toThrow("secret");
});

test("what is missing is sent as the host expects it, and an id is never rounded", async () => {
  const phone = await startPhone({ frame: false });
  for (const method of ["login", "sendMessage", "createSingleConversation"]) {
    phone.answer(imChannel.name, method, (args: unknown) => args);
  }
  expect(await IMClient.login({ userId: undefined })).toEqual({ userId: "", token: "" });
  expect(await IMClient.sendMessage("hi", "c")).toMatchObject({ type: 10001, ext: null });
  expect(await IMClient.createSingleConversation("10001")).toEqual({ singleId: 10001 });
  const long = "9007199254740993";
  expect(await IMClient.createSingleConversation(long)).toEqual({ singleId: long });
});
