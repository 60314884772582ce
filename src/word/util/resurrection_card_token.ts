import { Preferences } from "@/toolkit/preferences";

/** Of several codes in a line the last one counts. */
function extractResurrectionCardToken(text: string): string | undefined {
  for (const line of text.split(/[\r\n]/)) {
    const [, code] = [...line.matchAll(/【([A-F0-9]{11})】/g)].at(-1) ?? [];
    if (code) return code;
  }
  return undefined;
}

/** Whether a text is a friend's invitation to the live quiz, which brings a revival card. */
export function isResurrectionCardToken(text: string): boolean {
  return extractResurrectionCardToken(text) !== undefined;
}

export async function isSelfResurrectionCardToken(text: string): Promise<boolean> {
  const code = extractResurrectionCardToken(text);
  if (code === undefined) return false;
  return (await Preferences.instance()).getString("invitation_code") === code;
}
