import { learnerStore, type Store } from "@/common/util/learner";

const ownCodeKey = "invitation_code";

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

/** By it the learner's own invitation is known when it comes back to the phone. */
export async function keepInvitationCode(code: string, owner: Promise<Store>): Promise<void> {
  await (await owner).setString(ownCodeKey, code);
}

export async function isSelfResurrectionCardToken(text: string): Promise<boolean> {
  const code = extractResurrectionCardToken(text);
  return code !== undefined && (await learnerStore()).getString(ownCodeKey) === code;
}
