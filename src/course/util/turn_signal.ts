import { playSound } from "@/common/util/audio_player";
import { Timer } from "@/toolkit/timer";

const patience = 2000;

/**
 * Plays the short sound that says whose turn it is. `onEnd` comes once, also when the sound fails
 * or never ends, unless the returned function has been called before.
 */
export function signalTurn(onEnd: () => void): () => void {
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
  const sound = playSound("sound.wav", { onComplete: finish, onError: finish });
  return stop;
}
