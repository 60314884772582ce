import { type RtcEvent, rtcEvents } from "@/channels/rtc";
import { people, type Person } from "../service/people";
import { drawPortrait } from "../service/portrait";
import { store } from "../service/store";
import type { Phone } from "./host";

/** Far from the numbers that players get. */
const remoteTexture = 900_002;

interface Call {
  room: string;
  microphone: MediaStream | undefined;
  end: AbortSignal;
}

/** A call with one of the service's people: always the same one in a room. */
export async function runCall(phone: Phone, { room, microphone, end }: Call): Promise<void> {
  const tell = (event: RtcEvent) => phone.emit(rtcEvents, event);
  const partner = await partnerIn(room);
  await pause(300);
  if (end.aborted) return;
  tell({ event: "joinChannelSuccess" });
  await pause(900);
  if (end.aborted || !partner) return;
  phone.surfaces.textures.set(remoteTexture, portraitOf(partner));
  tell({ event: "userJoined", id: partner.id });
  tell({ event: "remoteViewInited", textureId: remoteTexture });

  const meter = microphone && new Meter(microphone);
  let wasConnected = true;
  while (!end.aborted) {
    const isConnected = phone.connection !== "none";
    if (wasConnected && !isConnected) tell({ event: "onConnectionInterrupted" });
    wasConnected = isConnected;
    const remoteVolume = isConnected ? speech() : 0;
    tell({ event: "volumeDetected", myVolume: meter?.volume ?? 0, remoteVolume });
    await pause(200);
  }
  meter?.close();
  phone.surfaces.textures.delete(remoteTexture);
}

async function partnerIn(room: string): Promise<Person | undefined> {
  await store.load();
  const all = people.all();
  const sum = [...room].reduce((total, letter) => total + letter.charCodeAt(0), 0);
  return all[sum % all.length];
}

/** A picture that moves as little as somebody who listens. */
function portraitOf({ look, nickname }: Person): HTMLElement {
  const picture = document.createElement("img");
  picture.alt = nickname;
  picture.src = `data:image/svg+xml,${encodeURIComponent(drawPortrait(look))}`;
  Object.assign(picture.style, { objectFit: "cover", background: look.background });
  picture.animate(
    { transform: ["scale(1.08) rotate(-1.5deg)", "scale(1.1) translateY(1%) rotate(1.5deg)"] },
    { duration: 2600, direction: "alternate", iterations: Infinity, easing: "ease-in-out" },
  );
  return picture;
}

/** Sentences of two seconds with pauses between them. */
function speech(): number {
  const isSpeaking = Date.now() % 5000 < 2000;
  return isSpeaking ? Math.round(60 + Math.random() * 120) : 0;
}

const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time));

/** How loud a microphone is, from 0 to 255. */
class Meter {
  private readonly context = new AudioContext();
  private readonly analyser = this.context.createAnalyser();
  private readonly samples = new Float32Array(this.analyser.fftSize);

  constructor(microphone: MediaStream) {
    this.context.createMediaStreamSource(microphone).connect(this.analyser);
  }

  get volume(): number {
    this.analyser.getFloatTimeDomainData(this.samples);
    return Math.round(255 * Math.min(1, Math.max(...this.samples)));
  }

  close(): void {
    void this.context.close();
  }
}
