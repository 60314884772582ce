/*
 * Keeps in the browser's local storage whether notifications are allowed, and shows a system page
 * whose checkbox writes each change at once.
 */
import type { Phone } from "./host";
import { showSystemPage } from "./system_page";

const key = "phone/notifications";

/**
 * Allowed unless "off" is stored, so also before the first choice.
 */
export const areNotificationsAllowed = () => localStorage.getItem(key) !== "off";

export function showNotificationSetting(phone: Phone): void {
  const box = document.createElement("input");
  box.type = "checkbox";
  box.checked = areNotificationsAllowed();
  box.addEventListener("change", () => localStorage.setItem(key, box.checked ? "on" : "off"));
  const label = document.createElement("label");
  label.append("允许通知", box);
  showSystemPage(phone, "通知管理", label);
}
