import { type Browser, chromium, type Page } from "playwright";
import { afterAll, inject, onTestFinished } from "vitest";
import type { Phone } from "../demo/phone/phone";
import { chromiumPath, quietFlags } from "../tools/chromium.js";

declare module "vitest" {
  interface ProvidedContext {
    appAddress: string;
  }
}

interface AppOptions {
  /** Runs in the page before the app starts, so it can use nothing from outside itself. */
  phoneSetup?: (phone: Phone) => unknown;
}

/** By how many milliseconds replies are late: no phone has them at once. */
const delay = 700;

let browser: Promise<Browser> | undefined;

afterAll(async () => (await browser)?.close());

/** Opens the app on a new phone, until the test has ended. */
export async function openApp({ phoneSetup = () => {} }: AppOptions = {}): Promise<Page> {
  browser ??= chromium.launch({
    executablePath: chromiumPath(),
    args: [...quietFlags, "--use-fake-device-for-media-stream", "--use-fake-ui-for-media-stream"],
  });
  const context = await (
    await browser
  ).newContext({
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    locale: "zh-CN",
    permissions: ["clipboard-read", "clipboard-write"],
  });
  context.setDefaultTimeout(20_000);
  const page = await context.newPage();
  const errors: Error[] = [];
  page.on("pageerror", (error) => errors.push(error));
  onTestFinished(async () => {
    await context.close();
    if (errors.length > 0) throw errors[0];
  });

  await page.addInitScript(`window.phoneSetup = (phone) => {
    phone.delay = ${delay};
    return (${phoneSetup})(phone);
  }`);
  await page.goto(inject("appAddress"));
  await page.locator(".app").waitFor();
  return page;
}
