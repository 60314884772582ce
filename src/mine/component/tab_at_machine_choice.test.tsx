/*
 * Checks that picking an entry stores the tester's choice, tells the owner and shows the toast,
 * and that the first entry takes the choice away again.
 */
import { expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { QZToast } from "@/common/component/toast";
import { ClientAbTestHelper } from "@/common/util/client_ab_test_helper";
import { TabAtMachineChoice } from "@/mine/component/tab_at_machine_choice";
import { Preferences } from "@/toolkit/preferences";
import { showApp } from "@/toolkit/testing";
import { startPhone } from "../../../demo/phone/phone";

test("a tester's choice is kept until the host may decide again", async () => {
  await startPhone({ frame: false });
  // The callback and the toast write to the same log, so their order is checked too.
  const log: string[] = [];
  vi.spyOn(QZToast, "showToast").mockImplementation((text) => void log.push(text));
  await showApp(<TabAtMachineChoice isShown onChanged={() => log.push("changed")} />);
  const choice = page.getByRole("combobox");
  const stored = async () => (await Preferences.open()).getString("at_machine");

  await choice.selectOptions("启动App默认在「真人闪聊」");
  expect(log).toEqual(["changed", "修改成功，重启生效"]);
  // Polled because the component starts the write without waiting for it.
  await expect.poll(stored).toBe("no");

  await choice.selectOptions("启动App默认在哪个Tab由AB决定");
  await expect.poll(stored).toBeUndefined();
  expect(ClientAbTestHelper.instance.tabAtMachine).toBeUndefined();
});
