/*
 * Plays the other side of a voice or video call. `runCall` first reports that the room is joined,
 * then puts the partner's moving portrait where the app looks for the remote picture, and then
 * reports volumes until one side leaves. The partner is driven from outside, through the functions
 * handed to `enter`: they make the voice speak, weaken the line or end the call. `Voice` plays the
 * partner's recordings and `Meter` measures the learner's microphone.
 */
import { type RtcEvent, rtcEvents } from "@/channels/rtc";
import { wait } from "@/toolkit/timer";
import { callIn } from "../service/call_rooms";
import { media } from "../service/media";
import { people, type Person } from "../service/people";
import { drawPortrait } from "../service/portrait";
import { leaveAudio, useAudio } from "./audio";
import type { Phone } from "./host";
import { firstOf, giveBackElement, takeElement } from "./media_elements";

/** Far from the numbers that players get. */
const remoteTexture = 900_002;
const remoteView = "RtcRemoteView";

interface Room {
  name: string | null;
  microphone: MediaStream | undefined;
  end: AbortSignal;
}

/** Shows and plays the partner who waits in a room, and tells how loud the two are. */
export async function runCall(phone: Phone, { name, microphone, end }: Room): Promise<void> {
  const tell = (event: RtcEvent) => phone.emit(rtcEvents, event);
  await wait(300);
  // The call may have ended during a wait, so `end` is looked at again after it.
  if (end.aborted) return;
  tell({ event: "joinChannelSuccess" });
  await wait(900);
  const call = callIn(name);
  const person = people.get(call?.person ?? "");
  // Without a partner in the room the app has heard only that it joined, and no more events
  // follow.
  if (end.aborted || !call || !person) return;
  const { textures } = phone.surfaces;
  const { portrait, movement } = portraitOf(person);
  // One element under both ids, and set before the events that tell the app of it.
  for (const id of [remoteTexture, remoteView]) textures.set(id, portrait);
  tell({ event: "userJoined", id: person.id, textureId: remoteTexture });
  tell({ event: "remoteViewInited", textureId: remoteTexture });

  const voice = new Voice();
  let isThere = true;
  call.partner.enter({
    play: (id) => voice.say(id),
    weaken: () => tell({ event: "networkLowQuality", id: person.id }),
    close: () => {
      isThere = false;
      tell({ event: "userLeave", id: person.id });
    },
  });
  // Without a microphone there is no meter, and the learner's volume is told as 0.
  const meter = microphone && new Meter(microphone);
  let wasConnected = true;
  while (isThere && !end.aborted) {
    const isConnected = phone.connection !== "none";
    // Tells of a lost connection once, at the change, and not again in each round.
    if (wasConnected && !isConnected) tell({ event: "onConnectionInterrupted" });
    wasConnected = isConnected;
    const remoteVolume = isConnected ? voice.volume : 0;
    tell({ event: "volumeDetected", myVolume: meter?.volume ?? 0, remoteVolume });
    // The loop's pace: the end of a call is noticed up to 200 ms late.
    await wait(200);
  }
  // Whatever the call took is given back here, whichever side ended it.
  call.partner.leave();
  voice.stop();
  meter?.close();
  for (const id of [remoteTexture, remoteView]) textures.delete(id);
  // The page holds what still moves.
  movement.cancel();
}

/** A picture that moves as little as somebody who listens. */
function portraitOf({ look, nickname }: Person): { portrait: HTMLElement; movement: Animation } {
  const portrait = document.createElement("img");
  portrait.alt = nickname;
  portrait.src = `data:image/svg+xml,${encodeURIComponent(drawPortrait(look))}`;
  Object.assign(portrait.style, { objectFit: "cover", background: look.background });
  // Runs without end, so `runCall` has to cancel it.
  const movement = portrait.animate(
    { transform: ["scale(1.08) rotate(-1.5deg)", "scale(1.1) translateY(1%) rotate(1.5deg)"] },
    { duration: 2600, direction: "alternate", iterations: Infinity, easing: "ease-in-out" },
  );
  return { portrait, movement };
}

/** What the partner says. */
class Voice {
  private readonly sound = takeElement();

  get volume(): number {
    // Not measured but drawn at random, from 60 to 180 while the sound plays.
    return this.sound.paused ? 0 : Math.round(60 + Math.random() * 120);
  }

  /** Settled when it has been said. */
  async say(id: string): Promise<void> {
    // A pause, an error or a new source ends the wait too, so a line that breaks off does not hold
    // up the partner.
    const { sound } = this;
    sound.src = media.get(id) ?? "";
    try {
      await sound.play();
      // A real phone pauses it for its own calls.
      await firstOf(sound, "ended", "pause", "error", "abort");
    } catch {
      // The browser plays nothing yet; she takes her time all the same.
      await wait(2000);
    }
  }

  stop(): void {
    giveBackElement(this.sound);
  }
}

/** How loud a microphone is, from 0 to 255. */
class Meter {
  /**
   * The order of these fields matters: the analyser is made from the context, and the samples take
   * their length from the analyser.
   */
  private readonly context = useAudio(this);
  private readonly analyser = this.context.createAnalyser();
  private readonly samples = new Float32Array(this.analyser.fftSize);
  private readonly source: MediaStreamAudioSourceNode;

  constructor(microphone: MediaStream) {
    this.source = this.context.createMediaStreamSource(microphone);
    this.source.connect(this.analyser);
  }

  get volume(): number {
    this.analyser.getFloatTimeDomainData(this.samples);
    // The highest sample of the latest stretch, limited to 0 to 1 first: 0.5 gives 128, and 1.3
    // gives 255.
    return Math.round(255 * Math.min(1, Math.max(...this.samples)));
  }

  close(): void {
    // The shared audio context is left, not closed, since others may still use it.
    this.source.disconnect();
    leaveAudio(this);
  }
}
