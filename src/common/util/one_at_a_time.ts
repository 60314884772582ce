import { Completer } from "@/toolkit/completer";
import { platform } from "@/toolkit/platform";

/**
 * Makes a function that runs one action at a time: the taps that come meanwhile do nothing. Another
 * app may never answer, so whoever is back from it can begin anew.
 */
export function oneAtATime(): (action: () => Promise<void>) => Promise<void> {
  let isRunning = false;
  return async (action) => {
    if (isRunning) return;
    isRunning = true;
    const returned = new Completer();
    const returns = platform.lifecycleChanges.listen((state) => {
      if (state === "resumed") returned.complete();
    });
    try {
      await Promise.race([action(), returned.promise]);
    } finally {
      returns.cancel();
      isRunning = false;
    }
  };
}
