import { showCustomizedDialog } from "@/common/component/customized_dialog";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { onQZEvent } from "@/common/util/applog";
import { Alog } from "@/packages/zr_alog/alog";
import { Completer } from "@/toolkit/completer";
import { platform } from "@/toolkit/platform";
import type { Permission } from "@/toolkit/platform_channel";

interface GuardOptions {
  executeCallback: () => void;
  errorCallback?: (() => void) | undefined;
  /** Says in the refusal dialog what the permission is for. */
  notGrantedHintText?: string | undefined;
  showDenyPermissionDialog?: boolean | undefined;
}

/** Settled once the question that is open has been answered. */
export let permissionQuestion: Completer | undefined;

/**
 * Runs the action once the learner has granted all permissions. A refusal is answered by a dialog,
 * then by `onRefuse` and `errorCallback`; without the dialog by `onRefuse` alone. One such flow runs
 * at a time: a second one is dropped.
 */
export async function executeWithPermissions(
  options: GuardOptions & { permissions: readonly Permission[]; onRefuse?: () => void },
): Promise<void> {
  const { permissions, executeCallback, onRefuse, errorCallback } = options;
  const { showDenyPermissionDialog = true, notGrantedHintText } = options;
  if (permissions.length === 0) {
    executeCallback();
    return;
  }
  if (permissionQuestion) {
    void Alog.error("Permissions", "Permissions requesting.");
    return;
  }
  const question = new Completer();
  permissionQuestion = question;
  try {
    const refused = await firstRefused(permissions);
    if (!refused) {
      executeCallback();
      return;
    }
    if (showDenyPermissionDialog) await explainRefusal(refused, notGrantedHintText);
    onRefuse?.();
    if (showDenyPermissionDialog) errorCallback?.();
  } finally {
    permissionQuestion = undefined;
    question.complete();
  }
}

export function executeWithPermission({
  permission,
  ...options
}: GuardOptions & { permission: Permission }): void {
  void executeWithPermissions({ ...options, permissions: [permission] });
}

/** A question that is not asked since another one is open counts as refused. */
export async function askPermissions(permissions: readonly Permission[]): Promise<boolean> {
  let isAllowed = false;
  await executeWithPermissions({ permissions, executeCallback: () => (isAllowed = true) });
  return isAllowed;
}

/** Asks the learner nothing. */
export async function checkPermissions(permissions: readonly Permission[]): Promise<boolean> {
  for (const permission of permissions) {
    if (!(await isGranted(permission))) return false;
  }
  return true;
}

function stringFromPermission(permission: Permission): string | undefined {
  switch (permission) {
    case "camera":
      return "相机";
    case "photos":
      // There the photos lie in the common storage.
      return platform.isIOS ? "相册" : "存储设备";
    case "microphone":
      return "麦克风";
    case "calendar":
      return "日历";
    case "location":
      return "定位";
    default:
      return undefined;
  }
}

/** Tells once per start what the learner has granted so far. */
export function reportPermissionTracker(): void {
  const events = {
    microphone: "permission_mic",
    camera: "permission_camera",
    photos: "permission_album",
    calendar: "permission_calendar",
  } as const;
  for (const [permission, event] of Object.entries(events)) {
    void isGranted(permission as Permission).then((granted) =>
      onQZEvent(event, { extMap: { result: yesOrNo(granted) } }),
    );
  }
  void DevicePlugin.instance
    .isNotificationEnabled()
    // The analytics know the key by this spelling.
    .then((enabled) => onQZEvent("permission_push", { extMap: { reuslt: yesOrNo(enabled) } }));
}

async function firstRefused(permissions: readonly Permission[]): Promise<Permission | undefined> {
  for (const permission of permissions) {
    if (await isGranted(permission)) continue;
    reportWindow("permission_window_show", permission);
    const status = await platform.requestPermission(permission);
    const isAllowed = status === "granted";
    reportWindow(isAllowed ? "permission_window_allow" : "permission_window_refuse", permission);
    if (!isAllowed) return permission;
  }
  return undefined;
}

async function explainRefusal(permission: Permission, hint: string | undefined): Promise<void> {
  const settings = "前往设置";
  const answer = await showCustomizedDialog({
    text: "缺少权限",
    subtext: hint ?? `该功能需要${stringFromPermission(permission)}权限，请在权限管理中设置`,
    left: "知道了",
    right: settings,
  });
  if (answer !== settings) return;
  reportWindow("permission_window_set", permission);
  await platform.openSettings();
}

function reportWindow(event: string, permission: Permission): void {
  const types: Partial<Record<Permission, string>> = {
    camera: "camera",
    photos: "album",
    microphone: "mic",
  };
  const type = types[permission];
  if (type) onQZEvent(event, { extMap: { type } });
}

async function isGranted(permission: Permission): Promise<boolean> {
  return (await platform.permissionStatus(permission)) === "granted";
}

function yesOrNo(value: boolean): string {
  return value ? "yes" : "no";
}
