import { secGuardChannel } from "@/channels/sec_guard";
import type { Phone } from "./host";
import { showOverApp } from "./over_app";
import { part } from "./part";
import "./sec_guard.css";

export function serveSecGuard(phone: Phone): void {
  phone.serve(secGuardChannel, { showVerificationView: () => askForSlide(phone.screen) });
}

/** Answers true once the slider has reached its end. */
function askForSlide(screen: HTMLElement): Promise<boolean> {
  const title = part("phone-guard-title");
  title.textContent = "安全验证";
  const slider = document.createElement("input");
  Object.assign(slider, { type: "range", value: "0", ariaLabel: "拖动滑块到最右边" });
  const hint = part("phone-guard-hint");
  hint.textContent = "请拖动滑块到最右边";
  const close = document.createElement("button");
  close.textContent = "关闭";
  const cover = part("phone-guard", part("phone-guard-card", title, slider, hint, close));

  return new Promise((resolve) => {
    const end = (passed: boolean) => {
      cover.remove();
      resolve(passed);
    };
    slider.addEventListener("input", () => {
      if (slider.value === "100") end(true);
    });
    close.addEventListener("click", () => end(false));
    showOverApp(screen, cover, close);
  });
}
