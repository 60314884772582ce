import { beforeEach, expect, test, vi } from "vitest";
import { accountChannel, type AccountReply } from "@/channels/account";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { learnerStore, setLearner } from "@/common/util/learner";
import { buttonOf, showHome } from "@/main/testing_home";
import { CustomSMSCodeDialog } from "@/mine/component/custom_sms_code_dialog";
import { Completer } from "@/toolkit/completer";
import { nextFrame } from "@/toolkit/testing";
import { tapAt } from "@/toolkit/testing_touch";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const wrong = "请输入正确验证码";
let phone: Phone;
let screen: HTMLElement;
let answer: unknown;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  setLearner("anna");
  (await learnerStore()).clear();
  ({ screen } = await showHome());
  answer = "none yet";
  const child = <CustomSMSCodeDialog mobile="13800138000" areaCode="+86" />;
  void showCommonDialog({ context: homeKey.context, child }).then((value) => (answer = value));
  await vi.waitUntil(() => screen.querySelector("input"));
});

const checkWith = (reply: unknown) =>
  phone.answer(accountChannel.name, "verifyNormalAuthCode", reply);

async function type(code: string): Promise<void> {
  const input = screen.querySelector("input");
  input?.focus();
  input?.select();
  document.execCommand("insertText", false, code);
  await nextFrame();
}

async function typeWrongly(code: string): Promise<void> {
  await type(code.slice(0, 3));
  expect(screen.textContent).not.toContain(wrong);
  await type(code);
  await expect.poll(() => screen.textContent).toContain(wrong);
}

test("the third wrong code of a day ends it, and a check without an answer is not counted", async () => {
  expect(screen.textContent).toContain("发送验证发至138xxxx8000");
  checkWith(null);
  await typeWrongly("0001");
  checkWith(() => {
    throw new Error("broken");
  });
  await typeWrongly("0002");
  checkWith({ code: 1, errorMsg: "验证码错误" });
  await typeWrongly("0003");
  await typeWrongly("0004");
  expect(answer).toBe("none yet");
  await type("0005");
  await expect.poll(() => answer).toBe(false);
});

test("a code typed during a check is checked after it", async () => {
  const first = new Completer<AccountReply>();
  checkWith(({ authCode }: { authCode: string }) =>
    authCode === "1234" ? { code: 0 } : first.promise,
  );
  await type("0000");
  await type("1234");
  await wait(30);
  expect(answer).toBe("none yet");
  first.complete({ code: 1, errorMsg: "验证码错误" });
  await expect.poll(() => answer).toBe(true);
});

test("the delete key takes the last digit, also after a tap among them, and the cross closes all", async () => {
  await type("124");
  const input = screen.querySelector("input")!;
  input.setSelectionRange(1, 1);
  await expect.poll(() => input.selectionStart).toBe(3);
  document.execCommand("delete");
  expect(input.value).toBe("12");

  const cross = () => screen.querySelector('.sms-code-card [aria-label="关闭"]');
  const { left, top, width, height } = cross()!.getBoundingClientRect();
  await tapAt([left + width / 2, top + height / 2]);
  await expect.poll(cross).toBeNull();
  await expect.poll(() => answer).toBeNull();
});

test("two quick taps send one code", async () => {
  const button = buttonOf(screen, "发送验证码");
  button.click();
  button.click();
  await expect.poll(() => screen.textContent).toContain("60后重新发送");
  const sent = phone.calls.filter(({ method }) => method === "sendNormalAuthCode");
  expect(sent).toHaveLength(1);
  await expect.poll(() => screen.textContent).toContain("59后重新发送");
});
