import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { type AppInstallInfo, AppInstallManager } from "@/common/manager/app_install_manager";
import { ViewKey } from "@/toolkit/state";
import { showApp } from "@/toolkit/testing";
import { MistakesNotebookButton } from "@/word/component/mistakes_notebook_button";
import { startWords } from "@/word/testing_word_feed";
import { hasWrongWords } from "@/word/util/word_record_http_utils";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await startWords(phone);
});

const isChecked = (call: object) => JSON.stringify(call).includes("false,1.10.0");

async function showButton(installVersion: string) {
  const info = { installVersion } as AppInstallInfo;
  vi.spyOn(AppInstallManager, "getAppInstallInfo").mockResolvedValue(info);
  onTestFinished(() => void vi.restoreAllMocks());
  hasWrongWords.value.complete(false);
  const key = new ViewKey<MistakesNotebookButton>();
  const { screen } = await showApp(<MistakesNotebookButton viewKey={key} />);
  return { key, button: () => screen.querySelector("[aria-label=错词本]") };
}

test("the notebook is offered after the first mistake, where there is a place for it", async () => {
  const { key, button } = await showButton("1.10.0");
  await expect.poll(() => phone.calls.some(isChecked)).toBe(true);
  expect(button()).toBeNull();
  key.state?.showMistakesButton();
  await expect.poll(button).toBeTruthy();
  key.state?.setVisibility(false);
  await expect.poll(button).toBeNull();
  key.state?.setVisibility(true);
  await expect.poll(button).toBeTruthy();
  key.state?.startOver();
  await expect.poll(button).toBeNull();
});

test("who began with an early version has the notebook from the start", async () => {
  const { button } = await showButton("1.2.3");
  await expect.poll(button).toBeTruthy();
});
