import { recorderChannel, type RecorderEvent, recorderEvents } from "@/channels/recorder";
import { LessonType } from "@/common/model/lesson_types";
import { recorderState } from "@/common/util/upper_services";
import type { SpeechResult } from "@/course/model/speech_result";
import type { Subtitle } from "@/course/model/subtitle";
import { recordTag, type Speech, SpeechUpload } from "@/course/util/speech_upload";
import { Alog } from "@/packages/zr_alog/alog";
import { Completer } from "@/toolkit/completer";
import { asBytes } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";

/** Kinds of readings, by the service's numbers. */
export enum RecordType {
  lesson,
  challenge,
  videoChat,
  sentenceCard,
  wordCard,
}

interface RecordingOptions {
  save2File?: boolean;
  /** With the score, also when nothing was heard. */
  onResult?: (result: SpeechResult) => void;
  onFailure?: (error: Error) => void;
}

interface LessonRecording extends RecordingOptions {
  lessonId: string;
  lessonType: LessonType;
  videoId: string;
  subtitle: Subtitle;
}

interface VideoChatRecording extends RecordingOptions {
  type?: RecordType.videoChat | RecordType.sentenceCard | RecordType.wordCard;
  sentence: string;
  sentenceIndex?: number | undefined;
  /** The kind of the line, as the call knows it. */
  sentenceType?: number;
  topicId?: string | undefined;
  gameId?: string | undefined;
  savePath?: string;
}

/** Records what the learner reads aloud, one sentence at a time, and has it scored. */
export class RecorderPlugin {
  private static existing: RecorderPlugin | undefined;

  static get instance(): RecorderPlugin {
    return (RecorderPlugin.existing ??= new RecorderPlugin());
  }

  private upload: SpeechUpload | undefined;

  private constructor() {
    recorderEvents.stream.listen(
      (event) => this.onEvent(event),
      (error) => void Alog.error(recordTag, textOf(error)),
    );
  }

  get isRecording(): boolean {
    return recorderState.isRecordingNow;
  }

  /** A line of a lesson or of a dubbing challenge. */
  startSentenceRecording(recording: LessonRecording): void {
    const { lessonId, lessonType, videoId, subtitle, ...options } = recording;
    const isChallenge = lessonType === LessonType.challengeType;
    const type = isChallenge ? RecordType.challenge : RecordType.lesson;
    this.start(options, {
      sentence: subtitle.english ?? "",
      alternativeEnglish: subtitle.alternativeEnglish,
      fields: { type: String(type), lesson_id: lessonId, video_id: videoId },
    });
  }

  /** A line of a call, or a card to read after. */
  startVideoChatRecording(recording: VideoChatRecording): void {
    const { type = RecordType.videoChat, sentence, ...rest } = recording;
    const { sentenceIndex, sentenceType = 1, topicId, gameId = "", ...options } = rest;
    const isCall = type === RecordType.videoChat;
    this.start(options, {
      sentence,
      fields: {
        type: String(type),
        ...(isCall && { game_id: gameId, sentence_type: String(sentenceType) }),
      },
      ...(type !== RecordType.wordCard && { sentenceIndex, topicId }),
    });
  }

  /** What was recorded is still scored. */
  endRecording(): void {
    if (!this.isRecording) return;
    recorderState.isRecordingNow = false;
    const hostEnded = recorderChannel
      .invoke("endRecording")
      .catch((error: unknown) => Alog.error(recordTag, textOf(error)));
    void Alog.info(recordTag, "结束录音");
    recorderState.recordCompleter?.complete();
    recorderState.recordCompleter = undefined;
    this.upload?.end(hostEnded);
  }

  /** Ends a recording without a result. */
  cancelRecording(): void {
    if (!this.isRecording) return;
    void Alog.info(recordTag, "取消录音");
    this.upload?.abandon();
    this.endRecording();
  }

  /** Answers the path of the last recording's file. */
  async saveCurrentAudio2File(): Promise<string | undefined> {
    return (await recorderChannel.invoke("saveCurrentAudio2File")) ?? undefined;
  }

  deleteCurrentAudio(): void {
    void recorderChannel.invoke("deleteCurrentAudio");
  }

  private start(
    { save2File = false, savePath, ...listeners }: RecordingOptions & { savePath?: string },
    speech: Speech,
  ): void {
    if (this.isRecording) {
      void Alog.error(recordTag, "已经在录音中");
      return;
    }
    this.upload?.abandon();
    const upload = new SpeechUpload({ ...speech, ...listeners }, () => this.endRecording());
    this.upload = upload;
    void this.startHost(upload, save2File, savePath ?? null).catch((error: Error) => {
      void Alog.error(recordTag, `录音未开始: ${textOf(error)}`);
      upload.fail(error);
    });
  }

  private async startHost(
    upload: SpeechUpload,
    save2File: boolean,
    savePath: string | null,
  ): Promise<void> {
    void recorderChannel.invoke("setSilenceDetectionEnable", { enable: true });
    recorderState.isRecordingNow = true;
    void Alog.info(recordTag, "准备开始录音");
    await recorderChannel.invoke("startRecording", { save2File, savePath });
    void Alog.info(recordTag, "开始录音");
    if (!this.isRecording || upload !== this.upload) return;
    upload.hasBegun = true;
    recorderState.recordCompleter = new Completer();
  }

  private onEvent(event: RecorderEvent): void {
    switch (event.method) {
      case "audioDataGenerated":
        this.addAudio(asBytes(event.data), event.useOpus);
        break;
      case "endRecordingAfterSilence":
        void Alog.info(recordTag, "检测到静音");
        this.endRecording();
        break;
      case "recordingInterruptionOccurs":
        void Alog.info(recordTag, "录音被中断，取消录音");
        this.endRecording();
        break;
    }
  }

  private addAudio(data: Uint8Array | undefined, useOpus = true): void {
    if (data) this.upload?.addBlock(data, useOpus);
  }
}
