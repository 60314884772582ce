/*
 * Builds the payment sheet and lays it over the app's screen. The promise settles with the outcome
 * of the button that is clicked, and that click also takes the sheet away; until then the caller
 * waits.
 */
import { showOverApp } from "./over_app";
import { part } from "./part";
import "./pay_sheet.css";

interface Payment {
  /** Who takes the money. */
  payee: string;
  /** In fen. */
  amount: number;
}

/** What becomes of payments now and then. */
const mishaps = {
  failed: "支付失败",
  processing: "处理中",
  verifying: "待核实",
  unanswered: "没有回应",
};

export type Outcome = "paid" | "cancelled" | keyof typeof mishaps;

/** Asks over the app's screen whether to pay. A tester can have the payment end otherwise. */
export function askToPay(screen: HTMLElement, { payee, amount }: Payment): Promise<Outcome> {
  const title = part("phone-pay-payee");
  title.textContent = payee;
  const price = part("phone-pay-amount");
  // Fen become yuan with two decimals: 600 shows as ¥6.00.
  price.textContent = `¥${(amount / 100).toFixed(2)}`;
  const goods = part("phone-pay-goods");
  goods.textContent = "Mirelo英语 · 余额充值";

  return new Promise((resolve) => {
    const buttonOf = (outcome: Outcome, text: string) => {
      const button = document.createElement("button");
      button.textContent = text;
      button.addEventListener("click", () => {
        // The cover is declared further down, which works because a click can come only after the
        // sheet has been built.
        cover.remove();
        resolve(outcome);
      });
      return button;
    };
    const pay = buttonOf("paid", "确认支付");
    const cancel = buttonOf("cancelled", "取消");
    // Each mishap's key is the outcome, its text the label, so a new entry gets its button by
    // itself.
    const mishapButtons = Object.entries(mishaps).map(([outcome, text]) =>
      buttonOf(outcome as Outcome, text),
    );
    const others = document.createElement("details");
    const summary = document.createElement("summary");
    summary.textContent = "模拟其他结果";
    others.append(summary, part("phone-pay-mishaps", ...mishapButtons));
    const sheet = part("phone-pay-sheet", title, price, goods, pay, cancel, others);
    sheet.role = "dialog";
    sheet.ariaLabel = payee;
    const cover = part("phone-pay", sheet);
    // Cancel is handed over as the closing button, so closing the sheet from outside settles the
    // promise with "cancelled".
    showOverApp(screen, cover, cancel);
  });
}
