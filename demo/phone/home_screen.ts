/*
 * Lays a home screen with the time, the date and the app's icon directly after the app's screen,
 * and resolves once the icon is clicked, having removed itself first.
 */
import { assetAddress } from "@/toolkit/assets";
import { showClock } from "./clock";
import { part } from "./part";

/** Covers the app's screen until the app's icon is tapped. */
export function showHomeScreen(screen: HTMLElement): Promise<void> {
  const time = part("phone-time");
  const date = part("phone-date");
  showClock(time, { hour: "2-digit", minute: "2-digit" });
  showClock(date, { month: "long", day: "numeric", weekday: "long" });

  const icon = document.createElement("button");
  icon.className = "phone-icon";
  const picture = document.createElement("img");
  picture.src = assetAddress("images/ic_circle_logo.png");
  picture.alt = "";
  icon.append(picture, "Mirelo英语");

  const home = part("phone-home", time, date, icon);
  // `after` inserts nothing for an element without a parent, so the screen must already be placed.
  screen.after(home);
  return new Promise((resolve) => {
    icon.addEventListener("click", () => {
      home.remove();
      resolve();
    });
  });
}
