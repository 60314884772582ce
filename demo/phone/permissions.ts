/*
 * Translates the browser's permissions for camera and microphone into the app's terms. Looking up
 * a status never asks the learner; requesting one does so by opening the device.
 */
import type { Permission, PermissionStatus } from "@/toolkit/platform_channel";
import { hasDevice, openDevices } from "./devices";
import { stopStream } from "./stop_stream";

/** The browser guards camera and microphone; everything else is granted. */
export async function permissionStatus(permission: Permission): Promise<PermissionStatus> {
  if (permission !== "camera" && permission !== "microphone") return "granted";
  // Without such a device the browser's own state is not consulted.
  if (!(await hasDevice(permission === "camera" ? "videoinput" : "audioinput"))) return "granted";
  const name = permission as PermissionName;
  // A browser that cannot be queried for this name rejects, which counts as undetermined, like
  // "prompt".
  const status = await navigator.permissions.query({ name }).catch(() => undefined);
  return !status || status.state === "prompt" ? "undetermined" : status.state;
}

export async function requestPermission(permission: Permission): Promise<PermissionStatus> {
  if (permission !== "camera" && permission !== "microphone") return "granted";
  try {
    const wanted = permission === "camera" ? { video: true } : { audio: true };
    const stream = await openDevices(wanted);
    // The stream served only to make the browser ask, so the device is released at once.
    stopStream(stream);
    return "granted";
  } catch {
    return "denied";
  }
}
