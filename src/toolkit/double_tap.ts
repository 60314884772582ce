import { Timer } from "@/toolkit/timer";

const patience = 300;

/** For one that is tapped and double-tapped: a single tap waits until it is known to be one. */
export function tapOrDoubleTap(onTap: () => void, onDoubleTap: () => void): () => void {
  let waiting: Timer | undefined;
  return () => {
    if (!waiting?.isActive) {
      waiting = Timer.once(patience, onTap);
      return;
    }
    waiting.cancel();
    onDoubleTap();
  };
}
