/*
 * Plays the system's part in the calendar permission: the question laid over the app, and the
 * settings page where the answer can be changed. Both write the same `localStorage` key, which
 * `calendarPermission` reads, so a change on one side shows on the other.
 */
import type { PermissionStatus } from "@/toolkit/platform_channel";
import type { Phone } from "./host";
import { showOverApp } from "./over_app";
import { part } from "./part";
import "./sec_guard.css";
import { showSystemPage } from "./system_page";

const key = "phone/calendar_permission";

export function calendarPermission(): PermissionStatus {
  // Nothing stored means that the question has not been answered.
  return (localStorage.getItem(key) as PermissionStatus | null) ?? "undetermined";
}

/** Asks once; after a refusal only the settings help. */
export function askForCalendar(phone: Phone): Promise<PermissionStatus> {
  if (calendarPermission() !== "undetermined") return Promise.resolve(calendarPermission());
  const title = part("phone-guard-title");
  title.textContent = "“Mirelo英语”想访问您的日历";
  // The app is told that it is inactive while the question covers it; either button makes it
  // resumed again.
  phone.lifecycle("inactive");
  return new Promise((resolve) => {
    const buttonOf = (text: string, status: PermissionStatus) => {
      const button = document.createElement("button");
      button.textContent = text;
      button.addEventListener("click", () => {
        // Stored before the promise resolves, so whoever waits for it already reads the new
        // status.
        localStorage.setItem(key, status);
        cover.remove();
        phone.lifecycle("resumed");
        resolve(status);
      });
      return button;
    };
    const refuse = buttonOf("不允许", "denied");
    const card = part("phone-guard-card", title, buttonOf("允许", "granted"), refuse);
    const cover = part("phone-guard", card);
    showOverApp(phone.screen, cover, refuse);
  });
}

/** The phone's page about the app. */
export function showAppSettings(phone: Phone): boolean {
  const box = document.createElement("input");
  box.type = "checkbox";
  box.checked = calendarPermission() === "granted";
  // Unticking stores "denied", not "undetermined", so the question does not come back.
  box.addEventListener("change", () =>
    localStorage.setItem(key, box.checked ? "granted" : "denied"),
  );
  const label = document.createElement("label");
  label.append("日历", box);
  showSystemPage(phone, "应用权限", label);
  return true;
}
