import type { CallEngine } from "@/chat/manager/call_engine";
import { Live } from "@/toolkit/live";
import { Timer } from "@/toolkit/timer";

const patience = 10_000;

/** The call of the open call page; none without one. Only that page sets it. */
export const currentCall = new Live<CallEngine | undefined>(undefined);

/** The call of a page that is being opened; none if that takes too long. */
export async function openedCall(): Promise<CallEngine | undefined> {
  return (
    currentCall.value ??
    new Promise((resolve) => {
      const end = (call?: CallEngine) => {
        stop();
        timer.cancel();
        resolve(call);
      };
      const stop = currentCall.listen(end);
      const timer = Timer.once(patience, end);
    })
  );
}
