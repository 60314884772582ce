import type { Phone } from "./host";
import { showOverApp } from "./over_app";
import { part } from "./part";
import "./system_page.css";

/** A page of the phone's own. The app waits in the background until the learner returns. */
export function showSystemPage(phone: Phone, title: string, ...content: HTMLElement[]): void {
  const heading = document.createElement("h1");
  heading.textContent = title;
  const back = document.createElement("button");
  back.textContent = "返回 Mirelo英语";
  const page = part("phone-system-page", heading, ...content, back);
  back.addEventListener("click", () => {
    page.remove();
    phone.lifecycle("resumed");
  });
  phone.lifecycle("inactive");
  phone.lifecycle("paused");
  showOverApp(phone.screen, page, back);
}
