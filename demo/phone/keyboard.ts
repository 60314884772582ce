import { part } from "./part";
import "./keyboard.css";

const rows = ["qwertyuiop", "asdfghjkl", "zxcvbnm"];

/** Covers the lower end of the app like a real one; the computer's own keyboard types. */
export function drawKeyboard(height: number): HTMLElement {
  const key = (name: string) => {
    const element = part("phone-key");
    element.textContent = name;
    return element;
  };
  const lines = [...rows.map((letters) => [...letters]), ["空格"]];
  const keyboard = part(
    "phone-keyboard",
    ...lines.map((names) => part("phone-keys", ...names.map(key))),
  );
  keyboard.style.height = `${height}px`;
  keyboard.ariaHidden = "true";
  // A touch of it leaves the focus in the text.
  keyboard.addEventListener("mousedown", (event) => event.preventDefault());
  return keyboard;
}
