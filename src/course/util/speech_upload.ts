import type { ArgsOf, DataFrom, ReplyOf } from "@/channels/service/route";
import {
  monitorAIRateResult,
  monitorAudioSliceUploadResult,
} from "@/common/manager/gauntry_monitor_manager";
import { dataOf, type FormOf, upload } from "@/common/util/http_util";
import { isWellRead, RecordSentenceLevel, type SpeechResult } from "@/course/model/speech_result";
import { Alog } from "@/packages/zr_alog/alog";
import { asInt, asText, isMap, parseJson } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";
import { elapsedSince, Timer, wait } from "@/toolkit/timer";

export const recordTag = "RecordPlugin";

const path = "/qz_course/v1/audio";
const postTimeout = 5;
const endSliceWait = 1000;
const hostPatience = 3000;
/** Within the first a good score counts, before all is heard; within the second anything may come. */
const resultWait = 5000;
const longestWait = 12_000;
const retries = 3;

type SliceForm = ArgsOf<"POST", typeof path>;
type SliceReply = ReplyOf<"POST", typeof path>;

export interface Speech {
  sentence: string;
  alternativeEnglish?: string | undefined;
  /** What the service is told besides with every slice. */
  fields: Pick<SliceForm, "type" | "lesson_id" | "video_id" | "game_id" | "sentence_type">;
  sentenceIndex?: number | undefined;
  topicId?: string | undefined;
  onResult?: ((result: SpeechResult) => void) | undefined;
  onFailure?: ((error: Error) => void) | undefined;
}

interface Slice {
  number: number;
  data: Uint8Array;
  begin: number;
  end: number;
}

/** Has one recording scored while it is still spoken: its audio goes out in numbered slices. */
export class SpeechUpload {
  /** Whether the host has recorded anything, be it silence. */
  hasBegun = false;
  private audioId: string | undefined;
  private readonly waiting: Slice[] = [];
  private sliceCount = 0;
  private answered = 0;
  private lost = 0;
  private firstRetries = retries;
  private lastRetries = retries;
  private best: { score: number; level: unknown } | undefined;
  private badWords: number[] | undefined;
  private useOpus = true;
  private lastTime = Date.now();
  private endTime: number | undefined;
  /** Whether the host has sent all audio. */
  private isAudioComplete = false;
  private isEndSent = false;
  private isOver = false;

  /** `stop` ends the recording when its audio cannot be scored. */
  constructor(
    private readonly speech: Speech,
    private readonly stop: () => void,
  ) {}

  addBlock(data: Uint8Array, useOpus: boolean): void {
    if (this.isEndSent || this.isOver) return;
    this.useOpus = useOpus;
    this.waiting.push(this.nextSlice(data));
    this.postWaiting();
  }

  /** The last words may still come until `hostEnded` is settled. */
  end(hostEnded: Promise<unknown>): void {
    this.endTime = performance.now();
    if (this.isOver) return;
    const audioComplete = Promise.race([hostEnded, wait(hostPatience)]).then(() =>
      this.completeAudio(),
    );
    Timer.once(endSliceWait, () => void audioComplete.then(() => this.sendEnd()));
    Timer.once(resultWait, () => {
      if (this.isOver) return;
      info("录音结束后5秒内未出结果");
      // What is still on its way can only make it better.
      if (isWellRead(this.level)) this.succeedWithBest();
    });
    Timer.once(longestWait, () => this.fail(new Error("No score in time")));
  }

  /** Nothing more is sent or told. */
  abandon(): void {
    this.isOver = true;
  }

  /** Ends the recording without a score, unless its outcome is known. */
  fail(error: Error): void {
    if (this.isOver) return;
    this.isOver = true;
    void Alog.error(recordTag, "录音错误 停止录音");
    this.stop();
    this.speech.onFailure?.(error);
    monitorAIRateResult(false, 0);
  }

  private completeAudio(): void {
    this.isAudioComplete = true;
    if (this.sliceCount > 0) return this.postWaiting();
    // Who speaks before the microphone is on is not silent.
    if (!this.hasBegun) return this.fail(new Error("The recorder began too late"));
    if (this.isOver) return;
    info("录音周期内空语音");
    this.succeedWithoutVoice();
  }

  private postWaiting(): void {
    // The newest slice may be the last one, which has to say so.
    const held = this.endTime !== undefined && !this.isAudioComplete ? 1 : 0;
    while (this.waiting.length > held) {
      const [slice] = this.waiting;
      // Later slices carry the id that the reply to the first one gives.
      if (!slice || (slice.number > 1 && this.audioId === undefined)) return;
      this.waiting.shift();
      void this.post(slice);
    }
  }

  private get isComplete(): boolean {
    return this.isEndSent && this.answered + this.lost === this.sliceCount;
  }

  private nextSlice(data: Uint8Array): Slice {
    const [begin, end] = [this.lastTime, Date.now()];
    this.lastTime = end;
    return { number: ++this.sliceCount, data, begin, end };
  }

  /** Where no audio came after the end, an empty slice tells it. */
  private sendEnd(): void {
    if (!this.isAudioComplete || this.isEndSent || this.isOver) return;
    if (this.audioId === undefined) return;
    info("录音结束后未上传结束信息，补传");
    void this.post(this.nextSlice(new Uint8Array()));
  }

  private async post(slice: Slice): Promise<void> {
    if (this.isOver) return;
    let reply: SliceReply;
    try {
      const options = { headers: {}, timeout: postTimeout };
      const { body } = await upload(path, this.formOf(slice), options);
      const content = parseJson(new TextDecoder().decode(body)) ?? {};
      if (!isMap(content)) throw new TypeError("The reply is no map");
      reply = content;
    } catch (error) {
      if (!this.isOver && !this.retry(slice)) this.lose(slice, error);
      return;
    }
    if (!this.isOver) this.takeReply(slice, reply);
  }

  private formOf({ number, data, begin, end }: Slice): FormOf<SliceForm> {
    const { sentence, alternativeEnglish, fields, sentenceIndex, topicId } = this.speech;
    const isLast = this.isAudioComplete && number === this.sliceCount;
    const isFirst = this.audioId === undefined;
    if (isLast) this.isEndSent = true;
    return {
      chunk: { fileName: "chunk", mimeType: "multipart/form-data", data },
      length: String(data.length),
      sequence: String(number),
      start_ts: String(begin),
      end_ts: String(end),
      ...fields,
      compress_type: this.useOpus ? "opus" : undefined,
      sentence: isFirst ? sentence : undefined,
      alternative_english: (isFirst && alternativeEnglish) || undefined,
      sentence_index: sentenceIndex?.toString(),
      topic_id: topicId,
      audio_id: this.audioId,
      end: isLast ? "1" : undefined,
    };
  }

  /** The first slice opens the audio and the last one closes it: these two are worth a retry. */
  private retry(slice: Slice): boolean {
    const isLast = this.isEndSent && slice.number === this.sliceCount;
    if (slice.number === 1 && this.firstRetries > 0) this.firstRetries--;
    else if (isLast && this.lastRetries > 0) this.lastRetries--;
    else return false;
    info(`第${slice.number}片重试`);
    void this.post(slice);
    return true;
  }

  private takeReply(slice: Slice, reply: SliceReply): void {
    const isAccepted = reply.code === 0;
    monitorAudioSliceUploadResult(isAccepted);
    if (isAccepted) {
      this.answered++;
      this.accept(dataOf(reply));
      return;
    }
    const message = asText(reply.msg) ?? "";
    info(`${slice.number}片失败: ${textOf(reply.code)}, ${message}`);
    if (this.retry(slice)) return;
    this.answered++;
    if (slice.number === 1) this.fail(new Error(message));
    else this.afterSlice(() => this.fail(new Error(message)));
  }

  private accept(data: DataFrom<"POST /qz_course/v1/audio">): void {
    const score = asInt(data.score) ?? 0;
    if (!this.best || this.best.score < score) this.best = { score, level: data.level };
    this.badWords = Array.isArray(data.bad_words)
      ? data.bad_words.flatMap((place) => asInt(place) ?? [])
      : undefined;
    this.audioId ??= asText(data.audio_id);
    this.postWaiting();
    this.afterSlice(() => {});
  }

  private lose(slice: Slice, error: unknown): void {
    void Alog.error(recordTag, `${slice.number}片上传失败：${textOf(error)}`);
    const failure = error instanceof Error ? error : new Error(textOf(error));
    if (slice.number === 1) return this.fail(failure);
    this.lost++;
    this.afterSlice(() => this.fail(failure));
  }

  /** Once the recording has ended: sees that its end is sent, and tells the result when all is in. */
  private afterSlice(failWithoutScore: () => void): void {
    if (this.endTime === undefined) return;
    if (!this.isEndSent) this.sendEnd();
    else if (this.isComplete && this.best) this.succeedWithBest();
    else if (this.isComplete) failWithoutScore();
  }

  private succeedWithBest(): void {
    const { score = 0 } = this.best ?? {};
    const time = elapsedSince(this.endTime);
    info(`从停止录音到给出最终分数'${score}'的时间为 ${time}`);
    this.succeed({ score, level: this.level, badWords: this.badWords });
  }

  private get level(): RecordSentenceLevel {
    const level = this.best?.level;
    const number = typeof level === "number" ? Math.trunc(level) : RecordSentenceLevel.noVoice;
    return Math.min(Math.max(number, 0), RecordSentenceLevel.fail);
  }

  private succeedWithoutVoice(): void {
    this.succeed({ score: 0, level: RecordSentenceLevel.noVoice, badWords: undefined });
  }

  private succeed(result: Omit<SpeechResult, "audioId">): void {
    this.isOver = true;
    this.speech.onResult?.({ ...result, audioId: this.audioId });
    monitorAIRateResult(true, result.score);
  }
}

function info(text: string): void {
  void Alog.info(recordTag, text);
}
