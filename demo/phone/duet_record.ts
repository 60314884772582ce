import { type DuetRecordEvent, duetRecordChannel, duetRecordEvents } from "@/channels/duet_record";
import { Completer } from "@/toolkit/completer";
import { leaveAudio, useAudio } from "./audio";
import { deleteEntry, readFile, renameEntry, writeFile } from "./file_store";
import { temporary } from "./files";
import type { Phone } from "./host";
import { LiveCamera } from "./live_camera";
import { mediaAddress } from "./media_address";
import { firstOf, takeElement } from "./media_elements";
import { part } from "./part";

/** The films of the attempt. Their names sort by the order of the dialogue. */
export const attemptFolder = `${temporary}/duet/films`;
const takeFolder = `${temporary}/duet/takes`;

const half = { width: 360, height: 640 };
const framesPerSecond = 25;

/** Films the learner beside the teacher's clip: what is seen is what is filmed. */
export function serveDuetRecord(phone: Phone): void {
  const camera = new LiveCamera();
  const studio = new Studio(camera);
  /** Ends with the attempt, and with it what was still to be told of it. */
  let attempt = new AbortController();
  let merges: Promise<unknown> = Promise.resolve();
  let isPreview = false;
  let loads = 0;

  const tell = (event: DuetRecordEvent) => phone.emit(duetRecordEvents, event);
  // A place of its own each time: the place before may be cleared after the next one is filled.
  phone.surfaces.views.set("DuetBgView", () => ({
    element: part("phone-duet", studio.canvas),
    close: () => {},
  }));

  const load = async (videoPath: string) => {
    const number = ++loads;
    isPreview = false;
    studio.dropTake();
    await studio.load(await readFile(videoPath));
    if (number === loads) tell({ event: "recorderInited" });
  };

  studio.clip.addEventListener("ended", () => {
    studio.pause();
    tell({ event: isPreview ? "previewDone" : "recordDone" });
    isPreview = false;
  });

  phone.serve(duetRecordChannel, {
    initDuetView: async ({ videoPath }) => {
      const number = ++loads;
      await camera.start();
      // It may have been put away while the browser asked for the camera.
      if (number !== loads) return;
      studio.open();
      await load(videoPath);
      tell({ event: "localViewInited" });
    },
    changeResource: async ({ videoPath, restartCamera }) => {
      if (restartCamera) await camera.start();
      await load(videoPath);
    },
    startRecord: () => studio.film(),
    stopRecord: () => studio.pause(),
    previewVideo: async () => {
      isPreview = true;
      await studio.show();
    },
    stopPreview: () => {
      isPreview = false;
      studio.pause();
    },
    copyVideoAndAudio: async () => {
      const { signal } = attempt;
      const take = await studio.endTake();
      if (!take || signal.aborted) return;
      const path = `${takeFolder}/${crypto.randomUUID()}`;
      await writeFile(path, take);
      // The sound is in the film.
      if (!signal.aborted) tell({ event: "copyDone", videoPath: path, audioPath: path });
    },
    mergeResource: ({ videoPath }) => {
      const { signal } = attempt;
      const merge = merges.then(async () => {
        if (signal.aborted) return;
        const path = `${attemptFolder}/${Date.now()}.webm`;
        await renameEntry(videoPath, path);
        if (!signal.aborted) tell({ event: "compileDone", path });
      });
      merges = merge.catch(() => {});
      return merge;
    },
    clearCache: async () => {
      attempt.abort();
      attempt = new AbortController();
      studio.dropTake();
      await merges;
      await deleteEntry(attemptFolder);
      await deleteEntry(takeFolder);
    },
    clearVideoFragment: () => studio.dropTake(),
    switchCamera: () => camera.turn(),
    dispose: () => {
      loads++;
      isPreview = false;
      studio.close();
      camera.stop();
    },
    setEffect: camera.setEffect,
    switchFilter: camera.switchFilter,
    setBeautify: camera.setBeautify,
  });
}

/** Shows the clip beside the camera's picture, and films both with their sound. */
class Studio {
  readonly canvas = document.createElement("canvas");
  readonly clip = takeElement();
  private recorder: MediaRecorder | undefined;
  private sound: Sound | undefined;
  private drawing: ReturnType<typeof setInterval> | undefined;

  constructor(private readonly camera: LiveCamera) {
    Object.assign(this.canvas, { width: 2 * half.width, height: half.height });
    Object.assign(this.canvas.style, { width: "100%", height: "100%", objectFit: "cover" });
  }

  open(): void {
    clearInterval(this.drawing);
    this.drawing = setInterval(() => this.draw(), 1000 / framesPerSecond);
  }

  close(): void {
    clearInterval(this.drawing);
    this.dropTake();
    this.sound?.rest();
    URL.revokeObjectURL(this.clip.src);
    this.clip.removeAttribute("src");
    this.clip.load();
    this.canvas.getContext("2d")?.clearRect(0, 0, this.canvas.width, this.canvas.height);
  }

  async load(bytes: Uint8Array): Promise<void> {
    const { clip } = this;
    URL.revokeObjectURL(clip.src);
    clip.src = mediaAddress(bytes);
    // An iPhone fetches no picture before the clip plays.
    await firstOf(clip, "loadedmetadata", "error");
    // Outside the page it shows no picture before.
    clip.currentTime = 0;
  }

  async show(): Promise<void> {
    this.clip.currentTime = 0;
    await this.play();
  }

  /** Goes on with the take, if there is one. */
  async film(): Promise<void> {
    const sound = await this.play();
    if (this.recorder?.state === "paused") this.recorder.resume();
    if (this.recorder) return;
    const picture = this.canvas.captureStream(framesPerSecond).getVideoTracks();
    const stream = new MediaStream([...picture, ...sound.track.stream.getAudioTracks()]);
    this.recorder = new MediaRecorder(stream);
    this.recorder.start();
  }

  pause(): void {
    this.clip.pause();
    if (this.recorder?.state === "recording") this.recorder.pause();
  }

  async endTake(): Promise<Uint8Array | undefined> {
    const { recorder } = this;
    this.recorder = undefined;
    if (!recorder) return undefined;
    const film = new Completer<Blob>();
    recorder.addEventListener("dataavailable", ({ data }) => film.complete(data), { once: true });
    recorder.stop();
    return new Uint8Array(await (await film.promise).arrayBuffer());
  }

  dropTake(): void {
    this.pause();
    this.recorder?.stop();
    this.recorder = undefined;
    this.clip.currentTime = 0;
  }

  /** Sound may only be made once the learner has touched the page. */
  private async play(): Promise<Sound> {
    this.sound ??= new Sound(this.clip);
    this.sound.hear(this.camera.stream);
    await this.clip.play();
    return this.sound;
  }

  private draw(): void {
    const context = this.canvas.getContext("2d");
    if (!context) return;
    context.drawImage(this.clip, 0, 0, half.width, half.height);
    if (this.camera.stream) this.camera.draw(context, { x: half.width, y: 0, ...half });
  }
}

/** The clip's sound, which is also heard, together with the learner's. */
class Sound {
  private readonly context = useAudio(this);
  readonly track = this.context.createMediaStreamDestination();
  private microphone: MediaStreamAudioSourceNode | undefined;

  constructor(clip: HTMLVideoElement) {
    const source = this.context.createMediaElementSource(clip);
    source.connect(this.context.destination);
    source.connect(this.track);
  }

  hear(stream: MediaStream | undefined): void {
    useAudio(this);
    if (!stream || this.microphone?.mediaStream === stream) return;
    this.microphone?.disconnect();
    this.microphone = this.context.createMediaStreamSource(stream);
    this.microphone.connect(this.track);
  }

  rest(): void {
    this.microphone?.disconnect();
    this.microphone = undefined;
    leaveAudio(this);
  }
}
