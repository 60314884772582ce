import { recorderChannel, type RecorderEvent, recorderEvents } from "@/channels/recorder";
import { Completer } from "@/toolkit/completer";
import { leaveAudio, useAudio } from "./audio";
import { openDevices } from "./devices";
import { deleteEntry, writeFile } from "./file_store";
import { temporary } from "./files";
import type { Phone } from "./host";
import { stopStream } from "./stop_stream";

const blockTime = 400;
const loud = 0.02;
/** How long a reader may pause, and how long the phone waits for the first word. */
const pause = 1800;
const patience = 6000;

const audioPath = `${temporary}/speech/latest.webm`;

/** Records what is read aloud, with the computer's microphone. */
export function serveRecorder(phone: Phone): void {
  let recording: Recording | undefined;
  let latest: { path: string; audio: Blob } | undefined;
  const tell = (event: RecorderEvent) => phone.emit(recorderEvents, event);

  const store = async (path: string) => {
    if (!latest) return null;
    latest.path = path;
    await writeFile(path, new Uint8Array(await latest.audio.arrayBuffer()));
    return path;
  };

  phone.serve(recorderChannel, {
    setSilenceDetectionEnable: () => {},
    startRecording: async ({ save2File, savePath }) => {
      void recording?.end();
      recording = new Recording(tell, (audio) => {
        latest = { path: "", audio };
        if (save2File) void store(savePath ?? audioPath);
      });
      await recording.start();
    },
    endRecording: () => recording?.end(),
    saveCurrentAudio2File: () => store(latest?.path || audioPath),
    deleteCurrentAudio: async () => {
      if (latest?.path) await deleteEntry(latest.path);
      latest = undefined;
    },
  });
}

class Recording {
  private readonly blocks: Blob[] = [];
  private recorder: MediaRecorder | undefined;
  private toldBlocks = 0;
  private isHeard = false;
  private isEnded = false;
  private telling = Promise.resolve();
  private readonly allTold = new Completer();

  constructor(
    private readonly tell: (event: RecorderEvent) => void,
    private readonly keep: (audio: Blob) => void,
  ) {}

  async start(): Promise<void> {
    const stream = await openDevices({ audio: true });
    if (this.isEnded) return stopStream(stream);
    const recorder = new MediaRecorder(stream);
    this.recorder = recorder;
    recorder.addEventListener("dataavailable", ({ data }) => {
      if (data.size > 0) this.blocks.push(data);
      this.telling = this.telling.then(() => this.tellNews());
    });
    const stopListening = this.listenForSilence(stream);
    recorder.addEventListener("stop", () => {
      stopListening();
      stopStream(stream);
      this.keep(new Blob(this.blocks, { type: recorder.mimeType }));
      this.allTold.complete(this.telling);
    });
    recorder.start(blockTime);
  }

  /** Settled when the last block has been told. */
  async end(): Promise<void> {
    this.isEnded = true;
    if (this.recorder?.state === "recording") this.recorder.stop();
    if (this.recorder) await this.allTold.promise;
  }

  private async tellNews(): Promise<void> {
    const news = this.blocks.slice(this.toldBlocks);
    // Silence is no speech to score.
    if (!this.isHeard || news.length === 0) return;
    this.toldBlocks = this.blocks.length;
    const data = new Uint8Array(await new Blob(news).arrayBuffer());
    this.tell({ method: "audioDataGenerated", data, useOpus: true });
  }

  private listenForSilence(stream: MediaStream): () => void {
    const context = useAudio(this);
    const analyser = context.createAnalyser();
    const source = context.createMediaStreamSource(stream);
    source.connect(analyser);
    const wave = new Float32Array(analyser.fftSize);
    let quietSince = performance.now();
    let limit = patience;
    const timer = setInterval(() => {
      analyser.getFloatTimeDomainData(wave);
      const now = performance.now();
      if (Math.hypot(...wave) / Math.sqrt(wave.length) > loud) {
        this.isHeard = true;
        quietSince = now;
        limit = pause;
      } else if (now - quietSince > limit) {
        quietSince = Infinity;
        this.tell({ method: "endRecordingAfterSilence" });
      }
    }, 50);
    return () => {
      clearInterval(timer);
      source.disconnect();
      leaveAudio(this);
    };
  }
}
