/*
 * Walks the testers' pages from end to end on a simulated phone: sends a message from the form,
 * opens the list of conversations and finds the text in the conversation itself.
 */
import { expect, test } from "vitest";
import { homeKey } from "@/common/util/home_key";
import { openPage } from "@/common/util/push_page_route";
import { showMessages } from "@/im/testing_messages";
import { buttonOf } from "@/main/testing_home";
import { pages } from "@/pages";
import { startPhone } from "../../../demo/phone/phone";

test("a tester writes to a user by hand, and sees it in the raw conversation", async () => {
  const phone = await startPhone({ frame: false });
  const { screen } = await showMessages(phone, () => ({ 10002: {} }));
  void openPage(pages.IMMockPage({}));
  const fieldOf = (label: string) =>
    screen.querySelector<HTMLInputElement>(`[aria-label=${label}]`);
  await expect.poll(() => fieldOf("请输入接收者ID")).not.toBeNull();
  // The spaces show that the page trims the id: untrimmed, it would fail the digits check and
  // nothing would be sent.
  fieldOf("请输入接收者ID")!.value = " 10002 ";
  fieldOf("请输入发送内容")!.value = "Hello";
  buttonOf(screen, "发送消息").click();
  await expect.poll(() => screen.textContent).toContain("消息发送成功");

  buttonOf(screen, "会话列表").click();
  await expect.poll(() => screen.textContent).toContain("删除会话");
  // The row is found by its conversation id, which holds the receiver's id between colons.
  [...screen.querySelectorAll<HTMLElement>("[role=button]")]
    .findLast(({ textContent }) => textContent?.includes(":10002:"))
    ?.click();
  await expect.poll(() => screen.textContent).toContain("Hello");
  homeKey.context?.navigator.popUntil((route) => route.isFirst);
});
