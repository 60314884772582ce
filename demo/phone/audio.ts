let context: AudioContext | undefined;
const users = new Set<object>();

/** One for all that the phone hears and films: Safari lets it run only once a touch has begun it. */
const openContext = (): AudioContext => (context ??= new AudioContext());

addEventListener("pointerup", () => void openContext().resume().then(rest), {
  capture: true,
  once: true,
});

/** It runs until its last user has left. */
export function useAudio(user: object): AudioContext {
  users.add(user);
  void openContext().resume();
  return openContext();
}

export function leaveAudio(user: object): void {
  users.delete(user);
  rest();
}

function rest(): void {
  if (users.size === 0) void context?.suspend();
}
