import { urlLauncherChannel } from "@/channels/url_launcher";
import type { Phone } from "./host";
import { showSystemPage } from "./system_page";

const known = ["http:", "https:", "mailto:", "tel:"];

export function serveUrlLauncher(phone: Phone): void {
  phone.serve(urlLauncherChannel, {
    openURL: ({ url }) => canOpen(url) && openOutside(url),
    canOpenURL: ({ url }) => canOpen(url),
    openAppMarket: () => {
      const rating = document.createElement("p");
      rating.textContent = "Mirelo英语 ★★★★★";
      showSystemPage(phone, "应用市场", rating);
      return true;
    },
  });
}

function canOpen(url: string): boolean {
  return URL.canParse(url) && known.includes(new URL(url).protocol);
}

function openOutside(url: string): boolean {
  const page = open(url, "_blank");
  if (page) page.opener = null;
  return page !== null;
}
