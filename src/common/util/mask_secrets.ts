import { isMap } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";

const secretNames = [
  "identity_(?:code|name)",
  "real_?name",
  "redeem_?code",
  "(?:auth|sms|verify)_?code",
  "(?:access_?)?token",
  "(?:security_?)?phone_?(?:num(?:ber)?)?",
  "mobile",
].join("|");

// A value after its name, as in a query, the text form of a map or a JSON text, also a nested one.
const name = String.raw`\b((?:${secretNames})\\*"?\s*[=:]\s*)`;
// A quoted value ends with the quote that began it: those within have more backslashes.
const quoted = String.raw`(\\*)"(?:[^]*?[^\\])??\2"`;
const namedSecret = new RegExp(`${name}(?:${quoted}|[^,&}\\]]+)`, "gi");
const phoneNumber = /\b((?:(?:00)?86)?1[3-9]\d)\d{4}(\d{4})\b/g;
const secretKey = new RegExp(`^(?:${secretNames})$`, "i");

/** Makes a text fit for the log, which leaves the phone when a learner sends feedback. */
export function maskSecrets(text: string): string {
  return text.replace(namedSecret, "$1***").replace(phoneNumber, "$1****$2");
}

/** The text form of a value for the log, without its secrets, whatever signs they hold. */
export const safeTextOf = (value: unknown): string => maskSecrets(textOf(withoutSecrets(value)));

function withoutSecrets(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(withoutSecrets);
  if (!isMap(value)) return value;
  const entries = Object.entries(value);
  return Object.fromEntries(
    entries.map(([key, each]) => [key, secretKey.test(key) ? "***" : withoutSecrets(each)]),
  );
}
