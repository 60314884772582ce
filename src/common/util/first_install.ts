import { Preferences } from "@/toolkit/preferences";

const key = "first_install";
let answer: Promise<boolean> | undefined;

/** Whether the app runs for the first time. Everybody gets the same answer until it is closed. */
export function isFirstInstall(): Promise<boolean> {
  return (answer ??= read());
}

async function read(): Promise<boolean> {
  const preferences = await Preferences.instance();
  const isFirst = preferences.getBool(key) ?? true;
  if (isFirst) await preferences.setBool(key, false);
  return isFirst;
}
