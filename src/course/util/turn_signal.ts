import { playSound } from "@/common/util/audio_player";
import { Timer } from "@/toolkit/timer";

interface SignalOptions {
  /** How long the sound may take. */
  patience?: number;
  onError?: (message: string) => void;
}

/**
 * Plays the short sound that says whose turn it is. `onEnd` comes once, also when the sound fails
 * or never ends, unless the returned function has been called before.
 */
export function signalTurn(
  onEnd: () => void,
  { patience = 2000, onError }: SignalOptions = {},
): () => void {
  let isOver = false;
  const stop = () => {
    isOver = true;
    timer.cancel();
    sound?.stop();
  };
  const finish = () => {
    if (isOver) return;
    stop();
    onEnd();
  };
  const timer = Timer.once(patience, finish);
  const fail = (message: string) => {
    onError?.(message);
    finish();
  };
  const sound = playSound("sound.wav", { onComplete: finish, onError: fail });
  return stop;
}
