import { urlLauncherChannel } from "@/channels/url_launcher";
import type { Phone } from "./host";
import { showSystemPage } from "./system_page";

const known = ["http:", "https:", "mailto:", "tel:"];
const storeScheme = "itms-apps:";

export function serveUrlLauncher(phone: Phone): void {
  const openStore = (name: string) => {
    const rating = document.createElement("p");
    rating.textContent = "Mirelo英语 ★★★★★";
    showSystemPage(phone, name, rating);
    return true;
  };
  const hasStore = (url: string) => phone.platform === "ios" && schemeOf(url) === storeScheme;
  const canOpen = (url: string) => hasStore(url) || known.includes(schemeOf(url));

  phone.serve(urlLauncherChannel, {
    openURL: ({ url }) => {
      if (hasStore(url)) return openStore("App Store");
      return canOpen(url) && openOutside(url);
    },
    canOpenURL: ({ url }) => canOpen(url),
    openAppMarket: () => openStore("应用市场"),
  });
}

/** Nothing where the address cannot be read. */
function schemeOf(url: string): string {
  try {
    return new URL(url).protocol;
  } catch {
    return "";
  }
}

function openOutside(url: string): boolean {
  const page = open(url, "_blank");
  if (page) page.opener = null;
  return page !== null;
}
