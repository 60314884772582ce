import { assetAddress } from "@/toolkit/assets";
import { Timer, wait } from "@/toolkit/timer";

interface SoundOptions {
  loop: boolean;
  volume: number;
  onComplete?: () => void;
}

/** A short sound that may not be heard by then has missed its moment. */
const patience = 500;
/** After so much silence the phone's audio may rest. */
const silence = 5000;

/** Shared by all sounds. Unlike an `<audio>` it takes the microphone from no call or recording. */
let output: AudioContext | undefined;
/** WebKit lets sounds out only once one was asked for within a touch. Elsewhere any touch will do. */
let needsTouch = navigator.vendor.startsWith("Apple");
const sounding = new Set<SoundPlayer>();
let quiet: Timer | undefined;
const shortSounds = new Map<string, Promise<AudioBuffer>>();

const openOutput = (): AudioContext => (output ??= new AudioContext());

/** Ends once sounds are heard, which may take until a touch. */
async function wake(): Promise<void> {
  await openOutput().resume();
  needsTouch = false;
}

function restLater(): void {
  quiet?.cancel();
  quiet = Timer.once(silence, async () => {
    if (sounding.size > 0) return;
    await output?.suspend();
    if (sounding.size > 0) await wake();
  });
}

/** Also after a call of the phone's own, which has silenced the page. */
function wakeWhenNeeded(): void {
  if (needsTouch || sounding.size > 0) void wake().then(restLater);
}

addEventListener("pointerup", wakeWhenNeeded, true);
document.addEventListener("visibilitychange", wakeWhenNeeded);

async function decode(name: string): Promise<AudioBuffer> {
  const file = await fetch(assetAddress(name));
  return openOutput().decodeAudioData(await file.arrayBuffer());
}

function decodeOnce(name: string): Promise<AudioBuffer> {
  const known = shortSounds.get(name);
  if (known) return known;
  const sound = decode(name);
  shortSounds.set(name, sound);
  sound.catch(() => shortSounds.delete(name));
  return sound;
}

/** One of the app's own sounds, played once or over and over. */
export class SoundPlayer {
  private readonly volume: GainNode;
  private source: AudioBufferSourceNode | undefined;

  constructor(
    private readonly name: string,
    private readonly options: SoundOptions,
  ) {
    this.volume = new GainNode(openOutput(), { gain: options.volume });
  }

  /** Where the learner has yet to touch the page, a loop waits for that, and a short sound fails. */
  async play(): Promise<void> {
    const { name } = this;
    const { loop, onComplete } = this.options;
    sounding.add(this);
    try {
      const awake = wake();
      const buffer = await (loop ? decode(name) : decodeOnce(name));
      if (!loop) await Promise.race([awake, wait(patience)]);
      if (!sounding.has(this)) return;
      const context = openOutput();
      if (!loop && context.state !== "running") {
        needsTouch = true;
        throw new Error("The page may not sound yet");
      }
      this.source = new AudioBufferSourceNode(context, { buffer, loop });
      this.source.connect(this.volume).connect(context.destination);
      this.source.onended = () => {
        if (!sounding.has(this)) return;
        this.stop();
        onComplete?.();
      };
      this.source.start();
    } catch (error) {
      if (!sounding.has(this)) return;
      this.stop();
      throw error;
    }
  }

  setVolume(volume: number): void {
    this.volume.gain.value = volume;
  }

  stop(): void {
    sounding.delete(this);
    this.source?.stop();
    restLater();
  }
}
