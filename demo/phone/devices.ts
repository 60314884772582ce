/*
 * Finds out which cameras and microphones the computer has and opens a stream with what was asked
 * for. A missing camera is replaced by a drawn portrait that sways on a canvas, and a missing
 * microphone by a short tone. Real and made-up tracks end up in one stream, so the caller need not
 * tell them apart.
 */
import { drawPortrait } from "../service/portrait";
import { leaveAudio, useAudio } from "./audio";

type Kind = "audioinput" | "videoinput";

const learner = {
  background: "#ffd9e2",
  skin: "#f6c9a6",
  hair: "#3a2a24",
  hairstyle: "bun",
  top: "#fde234",
} as const;
const speechTime = 2.5;

export async function hasDevice(kind: Kind): Promise<boolean> {
  const devices = await navigator.mediaDevices.enumerateDevices();
  return devices.some((device) => device.kind === kind);
}

/** Opens camera and microphone. What the computer lacks is made up, so that calls work anywhere. */
export async function openDevices(wanted: MediaStreamConstraints): Promise<MediaStream> {
  const hasCamera = await hasDevice("videoinput");
  const hasMicrophone = await hasDevice("audioinput");
  const audio = hasMicrophone && wanted.audio;
  const video = hasCamera && wanted.video;
  // `getUserMedia` rejects when neither sound nor picture is asked for, so it is called only if a
  // real device is wanted.
  const isReal = Boolean(audio || video);
  const stream = isReal
    ? await navigator.mediaDevices.getUserMedia({ audio, video })
    : new MediaStream();
  if (wanted.video && !hasCamera) stream.addTrack(await drawLearner());
  if (wanted.audio && !hasMicrophone) stream.addTrack(speakOnce());
  return stream;
}

async function drawLearner(): Promise<MediaStreamTrack> {
  const picture = new Image();
  picture.src = `data:image/svg+xml,${encodeURIComponent(drawPortrait(learner))}`;
  // The picture must be decoded before it is drawn, or the first frames would lack it.
  await picture.decode();
  const canvas = document.createElement("canvas");
  Object.assign(canvas, { width: 540, height: 960 });
  const context = canvas.getContext("2d");
  const [track] = canvas.captureStream(15).getVideoTracks();
  if (!track || !context) throw new Error("The canvas gives no picture");
  const draw = () => {
    // Drawing goes on until the track is stopped; nothing else ends the timer.
    if (track.readyState === "ended") clearInterval(timer);
    const sway = 8 * Math.sin(performance.now() / 700);
    context.fillStyle = learner.background;
    context.fillRect(0, 0, 540, 960);
    // The picture is 960 wide and the canvas 540, so (540 - 960) / 2 = -210 centres it. The sway
    // moves it by up to 8 pixels either way.
    context.drawImage(picture, -210 + sway, 0, 960, 960);
  };
  const timer = setInterval(draw, 66);
  // Draws at once, so that the track does not begin with an empty canvas.
  draw();
  return track;
}

/** Loud enough for a recording, and then silent. */
function speakOnce(): MediaStreamTrack {
  // An empty object that serves only as this tone's mark among the users of the audio context.
  const user = {};
  const context = useAudio(user);
  const voice = new OscillatorNode(context, { frequency: 180 });
  const place = context.createMediaStreamDestination();
  voice.connect(new GainNode(context, { gain: 0.3 })).connect(place);
  voice.start();
  voice.stop(context.currentTime + speechTime);
  // Leaves the context only when the tone is over, as it could be suspended before.
  voice.onended = () => leaveAudio(user);
  const [track] = place.stream.getAudioTracks();
  if (!track) throw new Error("The sound system gives no sound");
  return track;
}
