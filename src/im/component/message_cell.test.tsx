import { expect, test } from "vitest";
import { MessageCell } from "@/im/component/message_cell";
import { Message } from "@/packages/zr_im/model/im_message";
import { showApp } from "@/toolkit/testing";
import { drag } from "@/toolkit/testing_touch";
import { startPhone } from "../../../demo/phone/phone";

test("of a text that would stop the page the beginning is shown, and all of it is copied", async () => {
  const phone = await startPhone({ frame: false });
  const text = "字".repeat(60_000);
  const props = { nearPreMessage: false, nearNextMessage: false, needShowTime: false };
  const { screen } = await showApp(
    <MessageCell
      {...props}
      id="1"
      message={new Message({ sender: "9", msgType: 10001, content: JSON.stringify({ text }) })}
      userId="7"
      userInfo={undefined}
      resendMessage={() => {}}
      startVideoChat={() => {}}
      openUserDetail={() => {}}
    />,
  );
  expect(screen.textContent).toBe(`${text.slice(0, 3000)}…`);
  const isCopied = () => phone.calls.some(({ method }) => method === "writeClipboard");
  await drag([150, 300], [150, 300], { press: () => expect.poll(isCopied).toBe(true) });
  expect(phone.calls.find(({ method }) => method === "writeClipboard")?.args).toMatchObject({
    text,
  });
});
