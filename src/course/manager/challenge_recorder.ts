import type { DuetRecordEvent } from "@/channels/duet_record";
import { DuetRecordPlugin } from "@/common/plugin/duet_record_plugin";
import { DuetEffectManager } from "@/course/manager/duet_effect_manager";
import { askRecorder } from "@/course/util/ask_recorder";
import { Alog } from "@/packages/zr_alog/alog";
import { Completer } from "@/toolkit/completer";
import { Live } from "@/toolkit/live";
import { platform } from "@/toolkit/platform";
import type { Subscription } from "@/toolkit/stream";
import { textOf } from "@/toolkit/text_of";
import { wait } from "@/toolkit/timer";

const patience = 10_000;

export interface Clip {
  videoPath: string;
  audioPath: string;
}

/** The phone's recorder, which shows and films the learner beside the teacher's clip. */
export class ChallengeRecorder {
  /** Of several challenges the latest has it. */
  private static owner: ChallengeRecorder | undefined;

  /** Whether the phone can show the camera's picture. */
  readonly hasPicture = new Live(false);
  /** Missing while the next `open` has to begin anew. */
  private ready: Promise<boolean> | undefined;
  private clipReady = new Completer();
  private isEffectRestored = false;
  private events: Subscription | undefined;

  constructor(private readonly onEvent: (event: DuetRecordEvent) => void) {}

  /** Has the camera show beside the clip, if it does not yet. Answers whether it can be filmed. */
  open(clip: Clip): Promise<boolean> {
    this.ready ??= this.start(clip);
    return this.look(this.ready);
  }

  /** Goes back to the first clip. Answers whether it can be filmed. */
  rewind(clip: Clip): Promise<boolean> {
    this.awaitClip();
    void askRecorder("changeResource", { ...clip, restartCamera: true });
    this.ready = this.isClipReady();
    return this.look(this.ready);
  }

  putAway(): void {
    this.ready = undefined;
    this.hasPicture.value = false;
    if (ChallengeRecorder.owner === this) void askRecorder("dispose", {});
  }

  /** Can be opened again. */
  dispose({ keepsFilms }: { keepsFilms: boolean }): void {
    this.ready = undefined;
    this.hasPicture.value = false;
    this.events?.cancel();
    this.events = undefined;
    if (ChallengeRecorder.owner !== this) return;
    ChallengeRecorder.owner = undefined;
    if (!keepsFilms) void askRecorder("clearCache", {});
    DuetRecordPlugin.instance.isRecording = false;
    DuetRecordPlugin.instance.dispose();
  }

  private async look(ready: Promise<boolean>): Promise<boolean> {
    const isReady = await ready;
    if (!isReady && ready === this.ready) this.ready = undefined;
    return isReady;
  }

  private async start(clip: Clip): Promise<boolean> {
    ChallengeRecorder.owner = this;
    this.events ??= DuetRecordPlugin.instance.onEventStream.listen((event) => this.take(event));
    this.awaitClip();
    const opened = DuetRecordPlugin.instance.callMethodWithParams("initDuetView", clip);
    if (platform.isAndroid) this.hasPicture.value = true;
    try {
      await opened;
    } catch (error) {
      void Alog.error("duet_challenge", `initDuetView: ${textOf(error)}`);
      return false;
    }
    void DuetEffectManager.instance.setIOSBeautify();
    return this.isClipReady();
  }

  private awaitClip(): void {
    this.clipReady = new Completer();
    this.isEffectRestored = false;
  }

  private isClipReady(): Promise<boolean> {
    const ready = this.clipReady.promise.then(() => true);
    return Promise.race([ready, wait(patience).then(() => false)]);
  }

  private take(event: DuetRecordEvent): void {
    if (ChallengeRecorder.owner !== this) return;
    if (event.event === "localViewInited") this.hasPicture.value = true;
    if (event.event === "recorderInited") {
      this.clipReady.complete();
      if (!this.isEffectRestored) void DuetEffectManager.instance.restoreEffectAndFilterIfNeeded();
      this.isEffectRestored = true;
    }
    this.onEvent(event);
  }
}
