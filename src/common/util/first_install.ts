import { phoneStore } from "@/common/util/learner";

const key = "first_install";
let answer: Promise<boolean> | undefined;

/** Whether the app runs for the first time. Everybody gets the same answer until it is closed. */
export function isFirstInstall(): Promise<boolean> {
  return (answer ??= read());
}

async function read(): Promise<boolean> {
  const store = await phoneStore();
  const isFirst = store.getBool(key) ?? true;
  if (isFirst) await store.setBool(key, false);
  return isFirst;
}
