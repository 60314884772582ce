import type { ReactNode } from "react";
import { beforeEach, expect, test, vi } from "vitest";
import { CommonDialog } from "@/common/component/common_dialog";
import { CustomizedDialog } from "@/common/component/customized_dialog";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { buttonOf, showHome } from "@/main/testing_home";
import type { TestApp } from "@/toolkit/testing";
import { tapAt } from "@/toolkit/testing_touch";
import { wait } from "@/toolkit/timer";
import { startPhone } from "../../../demo/phone/phone";

let app: TestApp;

beforeEach(async () => {
  await startPhone({ frame: false });
  app = await showHome();
});

async function show(child: ReactNode): Promise<{ answer?: unknown }> {
  const result: { answer?: unknown } = {};
  const dialog = showCommonDialog({ context: homeKey.context, child });
  void dialog.then((answer) => (result.answer = answer));
  await expect.poll(() => app.screen.textContent).toContain("确定");
  // It has grown by then.
  await wait(400);
  return result;
}

const texts = ["取消", "确定"];

test.each([
  { kind: "branded", dialog: <CustomizedDialog left="取消" right="确定" />, closes: true },
  {
    kind: "modal branded",
    dialog: <CustomizedDialog modal left="取消" right="确定" />,
    closes: false,
  },
  {
    kind: "firm branded",
    dialog: <CustomizedDialog barrierDismissible={false} right="确定" />,
    closes: false,
  },
  { kind: "common", dialog: <CommonDialog buttonsText={texts} />, closes: true },
  {
    kind: "firm common",
    dialog: <CommonDialog barrierDismissible={false} buttonsText={texts} />,
    closes: false,
  },
])("a tap beside a $kind dialog closes it only where it may", async ({ dialog, closes }) => {
  const result = await show(dialog);
  await tapAt([195, 60]);
  await expect.poll(() => result.answer).toBe(closes ? null : undefined);
  if (closes) return;
  await wait(50);
  expect(result.answer).toBeUndefined();
  buttonOf(app.screen, "确定").click();
  await expect.poll(() => result.answer).toBe("确定");
});

test("a tap at the screen's edge does not close a modal dialog that still grows", async () => {
  const closed = vi.fn<() => void>();
  const child = <CustomizedDialog modal left="确定" />;
  void showCommonDialog({ context: homeKey.context, child }).then(closed);
  await expect.poll(() => app.screen.textContent).toContain("确定");
  const { left, top } = app.screen.getBoundingClientRect();
  (document.elementFromPoint(left + 5, top + 5) as HTMLElement).click();
  await wait(50);
  expect(closed).not.toHaveBeenCalled();
  buttonOf(app.screen, "确定").click();
  await expect.poll(() => closed).toHaveBeenCalled();
});

const long = "新增视频闪聊，修复已知问题。\n".repeat(60);

test.each([
  { kind: "branded", dialog: <CustomizedDialog subtext={long} splitContent /> },
  { kind: "common", dialog: <CommonDialog description={long} buttonsText={["确定"]} /> },
])("a $kind dialog with a long text can still be answered", async ({ dialog }) => {
  const result = await show(dialog);
  const { left, top } = buttonOf(app.screen, "确定").getBoundingClientRect();
  await tapAt([left + 20, top + 20]);
  await expect.poll(() => result.answer).toBe("确定");
});
