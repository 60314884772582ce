import { showOverApp } from "./over_app";
import { part } from "./part";
import "./pay_sheet.css";

interface Payment {
  /** Who takes the money. */
  payee: string;
  /** In fen. */
  amount: number;
}

/** Asks over the app's screen whether to pay. */
export function askToPay(screen: HTMLElement, { payee, amount }: Payment): Promise<boolean> {
  const title = part("phone-pay-payee");
  title.textContent = payee;
  const price = part("phone-pay-amount");
  price.textContent = `¥${(amount / 100).toFixed(2)}`;
  const goods = part("phone-pay-goods");
  goods.textContent = "Mirelo英语 · 余额充值";

  return new Promise((resolve) => {
    const answer = (text: string, isPaid: boolean) => {
      const button = document.createElement("button");
      button.textContent = text;
      button.addEventListener("click", () => {
        cover.remove();
        resolve(isPaid);
      });
      return button;
    };
    const sheet = part(
      "phone-pay-sheet",
      title,
      price,
      goods,
      answer("确认支付", true),
      answer("取消", false),
    );
    sheet.role = "dialog";
    sheet.ariaLabel = payee;
    const cover = part("phone-pay", sheet);
    showOverApp(screen, cover);
  });
}
