import type { CallEngine } from "@/chat/manager/call_engine";
import { Live } from "@/toolkit/live";
import { Timer } from "@/toolkit/timer";

const patience = 10_000;

/** The call of the open call page; none without one. Only that page sets it. */
export const currentCall = new Live<CallEngine | undefined>(undefined);

/** Answers whether a call page that is being opened has come in time. */
export async function callOpened(): Promise<boolean> {
  return (
    currentCall.value !== undefined ||
    new Promise((resolve) => {
      const end = () => {
        stop();
        timer.cancel();
        resolve(currentCall.value !== undefined);
      };
      const stop = currentCall.listen(end);
      const timer = Timer.once(patience, end);
    })
  );
}
