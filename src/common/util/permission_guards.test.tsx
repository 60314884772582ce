import { beforeEach, expect, test } from "vitest";
import {
  checkPermissions,
  executeWithPermission,
  executeWithPermissions,
  reportPermissionTracker,
} from "@/common/util/permission_guards";
import { buttonOf, showHome } from "@/main/testing_home";
import type { Permission } from "@/toolkit/platform_channel";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
let screen: HTMLElement;
let log: string[];

/** The learner has granted these and refuses all others. */
function grant(...granted: Permission[]): void {
  const status = ({ permission }: { permission: Permission }) =>
    granted.includes(permission) ? "granted" : "denied";
  phone.answer("platform", "permissionStatus", status);
  phone.answer("platform", "requestPermission", status);
}

const callbacks = () => ({
  executeCallback: () => void log.push("execute"),
  onRefuse: () => void log.push("refuse"),
  errorCallback: () => void log.push("error"),
});

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  ({ screen } = await showHome());
  log = [];
  phone.answer("platform", "openSettings", () => log.push("settings") > 0);
  phone.answer("kw_applog", "onEventV3", (args: { event: string; extJsonStr: string }) => {
    const { type, result, reuslt } = JSON.parse(args.extJsonStr) as Record<string, string>;
    log.push(`${args.event} ${type ?? result ?? reuslt}`);
  });
});

test("the action runs once all permissions are granted", async () => {
  grant("camera");
  phone.answer("platform", "requestPermission", "granted");
  await executeWithPermissions({ permissions: ["camera", "microphone"], ...callbacks() });
  expect(log).toEqual(["permission_window_show mic", "permission_window_allow mic", "execute"]);
});

test("a refusal is explained, may lead to the settings, and ends the flow", async () => {
  grant("camera");
  const permissions: Permission[] = ["camera", "microphone", "calendar"];
  const asked = executeWithPermissions({ permissions, ...callbacks() });
  await expect.poll(() => screen.textContent).toContain("该功能需要麦克风权限，请在权限管理中设置");
  buttonOf(screen, "前往设置").click();
  await asked;
  expect(log).toEqual([
    "permission_window_show mic",
    "permission_window_refuse mic",
    "permission_window_set mic",
    "settings",
    "refuse",
    "error",
  ]);
});

test("a refusal without the dialog only runs onRefuse", async () => {
  grant();
  await executeWithPermissions({
    permissions: ["calendar"],
    showDenyPermissionDialog: false,
    ...callbacks(),
  });
  expect(log).toEqual(["refuse"]);
});

test("a second flow is dropped while one waits, and not after a failure", async () => {
  grant();
  const first = executeWithPermissions({ permissions: ["calendar"], ...callbacks() });
  await executeWithPermissions({ permissions: ["calendar"], ...callbacks() });
  await executeWithPermissions({ permissions: [], ...callbacks() });
  expect(log).toEqual(["execute"]);
  await expect.poll(() => screen.textContent).toContain("缺少权限");
  buttonOf(screen, "知道了").click();
  await first;

  phone.answer("platform", "permissionStatus", () => {
    throw { code: "broken" };
  });
  const failing = executeWithPermissions({ permissions: ["calendar"], ...callbacks() });
  await expect(failing).rejects.toMatchObject({ code: "broken" });
  grant("calendar");
  log.length = 0;
  executeWithPermission({ permission: "calendar", ...callbacks() });
  await expect.poll(() => log).toEqual(["execute"]);
});

test("the silent check asks nobody", async () => {
  grant("camera");
  expect(await checkPermissions([])).toBe(true);
  expect(await checkPermissions(["camera"])).toBe(true);
  expect(await checkPermissions(["camera", "photos"])).toBe(false);
  expect(phone.calls.some(({ method }) => method === "requestPermission")).toBe(false);
});

test("each start reports what is granted", async () => {
  grant("camera");
  reportPermissionTracker();
  await expect
    .poll(() => [...log].sort())
    .toEqual([
      "permission_album no",
      "permission_calendar no",
      "permission_camera yes",
      "permission_mic no",
      "permission_push yes",
    ]);
});
