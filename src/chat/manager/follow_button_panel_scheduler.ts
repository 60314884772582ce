import type { CardSubTitle } from "@/chat/component/card_subtitle";
import type { ScoreLottie } from "@/chat/component/score_lottie";
import { learningValueConfig } from "@/chat/manager/learning_value_config_manager";
import { getUserSentenceAudio } from "@/chat/util/call_api";
import {
  saveWordScore,
  sentenceAudioPath,
  wordAudioPath,
} from "@/chat/util/dialogue_follow_audio_cache";
import { FollowMode, FollowPanelEventUtil } from "@/chat/util/follow_panel_event_util";
import { recordLine } from "@/chat/util/record_line";
import type { AnimationImage } from "@/common/component/animation_image";
import { QZToast } from "@/common/component/toast";
import { RtcPlugin } from "@/common/plugin/rtc_plugin";
import { playAudioByIdStr, playLocalAudio, stopPlayAudio } from "@/common/util/audio_player";
import { watchLearner } from "@/common/util/learner";
import { executeWithPermission } from "@/common/util/permission_guards";
import { isWellRead, RecordSentenceLevel, type SpeechResult } from "@/course/model/speech_result";
import { RecorderPlugin, RecordType } from "@/course/plugin/recorder_plugin";
import { signalTurn } from "@/course/util/turn_signal";
import { Alog } from "@/packages/zr_alog/alog";
import { files } from "@/toolkit/files";
import { afterFrame } from "@/toolkit/frame";
import { platform } from "@/toolkit/platform";
import { ViewKey } from "@/toolkit/state";
import { Timer } from "@/toolkit/timer";
import type { WordSentence } from "@/word/model/review_item";

const tag = "follow_button_scheduler";
/** From here on the English text is hidden for the next reading. */
const goodScore = 80;
/** More than this ends the readings without the text. */
const hiddenGoodScore = 60;
const usualSkipScore = 80;
const tipTime = 2000;

/** What the panel shows: its buttons, the recording, the score, or nothing while a sound plays. */
type FollowPanelMode = "roundButton" | "recordEffect" | "scoreEffect" | "none";

/** One recording. Its score may come seconds after it has ended. */
interface Reading {
  readonly item: WordSentence;
  readonly isHere: () => boolean;
  /** The help that the subtitle gave, as analytics name it. */
  readonly subtitleType: string | undefined;
  /** The English text was hidden, and the reading began by itself. */
  readonly isHidden: boolean;
  /** Its missed words are marked at once, as a help for the next one. */
  readonly marksWords: boolean;
}

/** Lets the learner hear a word or a sentence, read it and hear herself. */
export class FollowButtonPanelScheduler {
  isPlayingMyAudio = false;
  /** The tip that the text is about to be hidden shows. */
  isWaiting = false;
  isRecording = false;
  currentMode: FollowPanelMode = "roundButton";
  /** What is left of a recording. */
  curSecond = 0;

  /** Draws the view around the panel again. */
  globalUpdate = (): void => {};
  onGoNext = (): void => {};
  /** Told every score, also one that comes after the learner has moved on. */
  onScore = (_item: WordSentence, _score: number): void => {};
  /** Of the sentence's text; words have none. */
  subtitleKey: ViewKey<CardSubTitle> | undefined;
  readonly scoreLottieKey = new ViewKey<ScoreLottie>();
  readonly standardKey = new ViewKey<AnimationImage>();

  /** Draws the panel; absent while there is none. */
  private updatePanel: (() => void) | undefined;
  private reading: Reading | undefined;
  /** Ends the time of the recording. */
  private stopTime: (() => void) | undefined;
  private badWordIndexes: number[] | undefined;
  private isHidden = false;
  private marksWords = false;
  private tipTimer: Timer | undefined;
  private stopSignal: (() => void) | undefined;

  constructor(
    readonly followMode: FollowMode,
    public sentence?: WordSentence,
  ) {}

  private get isWordMode(): boolean {
    return this.followMode === FollowMode.word;
  }

  private get subtitle(): CardSubTitle | undefined {
    return this.subtitleKey?.state;
  }

  /** A panel has come; `dispose` ends that. */
  attach(updatePanel: () => void): void {
    this.updatePanel = updatePanel;
  }

  // Reading

  startRecord(): void {
    const { sentence } = this;
    if (!sentence || this.isReading) return;
    const isHere = () => this.updatePanel !== undefined && this.sentence === sentence;
    const start = async () => {
      const path = await this.pathFor(sentence);
      if (isHere() && !this.isReading) this.signal(sentence, path);
    };
    executeWithPermission({
      permission: "microphone",
      executeCallback: () => void start(),
      // A reading that followed by itself leaves no buttons behind.
      errorCallback: () => isHere() && this.stop(),
    });
  }

  private get isReading(): boolean {
    return this.isRecording || this.stopSignal !== undefined;
  }

  private pathFor({ eng = "", topicId, sentenceIndex }: WordSentence): Promise<string> {
    return this.isWordMode ? wordAudioPath(eng) : sentenceAudioPath(topicId, sentenceIndex);
  }

  private signal(item: WordSentence, path: string): void {
    void Alog.info(tag, "startRecord.");
    stopPlayAudio();
    this.setMode("none");
    this.stopSignal = signalTurn(
      () => {
        this.stopSignal = undefined;
        this.record(item, path);
      },
      { onError: (message) => void Alog.error(tag, `play sound error, ${message}`) },
    );
  }

  private record(item: WordSentence, savePath: string): void {
    const { eng = "", duration = 0, topicId, sentenceIndex = 0 } = item;
    const reading: Reading = {
      item,
      isHere: watchLearner(),
      subtitleType: this.subtitle?.getType(),
      isHidden: this.isHidden,
      marksWords: this.marksWords,
    };
    this.marksWords = false;
    this.reading = reading;
    this.isRecording = true;
    this.curSecond = Math.trunc(duration / 1000);
    this.setMode("recordEffect");
    item.localAudio = savePath;
    const recording = {
      sentence: eng,
      topicId,
      sentenceIndex,
      duration,
      save2File: true,
      savePath,
    };
    const type = this.isWordMode ? RecordType.wordCard : RecordType.sentenceCard;
    this.stopTime = recordLine({ ...recording, type }, (result) => this.onResult(reading, result));
  }

  /** The ring tells the share of the time that is left. */
  recordProgress(remaining: number): void {
    const second = Math.round(Math.trunc((this.sentence?.duration ?? 0) / 1000) * remaining);
    if (second === this.curSecond) return;
    this.curSecond = second;
    this.updatePanel?.();
  }

  private onResult(reading: Reading, { score, level, badWords }: SpeechResult): void {
    const { item, subtitleType: type, isHidden: isAuto } = reading;
    void Alog.info(tag, `_onAudioRecordResult score:${score},level:${RecordSentenceLevel[level]}`);
    if (platform.isIOS) void RecorderPlugin.instance.saveCurrentAudio2File();
    this.onScore(item, score);
    const isScored = level !== RecordSentenceLevel.fail;
    if (this.isWordMode && isScored && reading.isHere()) {
      void saveWordScore(item.eng ?? "", score);
    }
    FollowPanelEventUtil.followResult(item.eng, this.followMode, { type, score, isAuto });
    item.score = score;
    item.isPassed = isWellRead(level);
    if (reading !== this.reading) {
      item.wordIndex = badWords ?? [];
      return;
    }
    this.endReading();
    this.badWordIndexes = badWords ?? [];
    if (reading.marksWords) item.wordIndex = this.badWordIndexes;
    this.setMode("scoreEffect");
  }

  private endReading(): void {
    this.reading = undefined;
    this.stopTime?.();
    this.isRecording = false;
  }

  /** The score has been seen. */
  onScoreAnimEnd(): void {
    const { sentence } = this;
    if (!this.updatePanel || !sentence) return;
    const { score = 0 } = sentence;
    const config = learningValueConfig.value;
    if (this.isWordMode) {
      this.finish();
      if (score > (config?.wordSkipDisplayScoreThreshold ?? usualSkipScore)) this.onGoNext();
      return;
    }
    void Alog.info(tag, `onScoreAnimEnd,isHidden:${this.isHidden},sentence.score:${score}`);
    if (!this.isHidden) {
      if (score >= goodScore) return this.hideText();
      this.finish();
      this.playStandardSound();
      return;
    }
    if (score <= hiddenGoodScore) return this.goOn();
    this.finish();
    const skipScore = config?.sentenceSkipDisplayScoreThreshold ?? usualSkipScore;
    if (this.followMode === FollowMode.sentenceBoard && score > skipScore) this.onGoNext();
  }

  /** Says that the English text goes, and has the sentence read without it. */
  private hideText(): void {
    this.markWords();
    this.isWaiting = true;
    this.globalUpdate();
    this.tipTimer = Timer.once(tipTime, () => {
      this.isWaiting = false;
      this.globalUpdate();
      this.marksWords = true;
      this.goOn();
    });
  }

  /** Has the sentence read with the next help, as long as there is one. */
  private goOn(): void {
    if (!this.subtitle?.nextStep()) return this.finish();
    this.isHidden = true;
    this.startRecord();
  }

  private finish(): void {
    this.markWords();
    this.isHidden = false;
    this.subtitle?.reset();
    this.setMode("roundButton");
    const { score = 0 } = this.sentence ?? {};
    if (score < hiddenGoodScore) return;
    // The place for it comes with the buttons.
    afterFrame(() => this.scoreLottieKey.state?.startLottieAnimationWith(score));
  }

  /** The words that were missed last take the place of those of former readings. */
  private markWords(): void {
    const { sentence, badWordIndexes } = this;
    if (sentence && badWordIndexes) sentence.wordIndex = badWordIndexes;
  }

  private setMode(mode: FollowPanelMode): void {
    this.currentMode = mode;
    this.updatePanel?.();
  }

  // Listening

  playStandardSound({ fromClick = false } = {}): void {
    const { sentence } = this;
    void Alog.info(tag, `playStandardSound audio:${sentence?.standardAudio}`);
    if (!sentence?.standardAudio) return;
    if (fromClick) FollowPanelEventUtil.playStandardSound(sentence.eng, this.followMode);
    const stop = () => this.standardKey.state?.stopAnimation();
    playAudioByIdStr(sentence.standardAudio, { volume: volume(), onComplete: stop, onError: stop });
    afterFrame(() => this.standardKey.state?.startAnimation());
  }

  async playMySound(): Promise<void> {
    const { sentence } = this;
    if (!sentence) return;
    FollowPanelEventUtil.playMySound(sentence.eng, sentence.score, this.followMode);
    if (this.isPlayingMyAudio) return;
    const path = await this.findRecording(sentence);
    if (sentence !== this.sentence) return;
    if (path) {
      void Alog.info(tag, "play local file.");
      this.replay((options) => void playLocalAudio(path, options));
      return;
    }
    void Alog.info(tag, "no local file found.");
    if (sentence.myAudio) return this.replayId(sentence.myAudio);
    const excuse = () => QZToast.showToast("音频正在上传中，请稍后重试");
    getUserSentenceAudio(sentence.topicId ?? "", sentence.sentenceIndex ?? 0, {
      onSuccess: (audio) => {
        void Alog.info(tag, `playMySound audio:${audio}`);
        if (!audio) return excuse();
        sentence.myAudio = audio;
        if (sentence === this.sentence) this.replayId(audio);
      },
      onFailure: excuse,
    });
  }

  /** A word may have been read under the spelling that it has here. */
  private async findRecording({ localAudio, eng = "" }: WordSentence): Promise<string | undefined> {
    for (const path of [localAudio, this.isWordMode ? await wordAudioPath(eng) : undefined]) {
      if (path && (await files.exists(path))) return path;
    }
    return undefined;
  }

  private replayId(audio: string): void {
    this.replay((options) => playAudioByIdStr(audio, { ...options, onError: options.onComplete }));
  }

  private replay(play: (options: { volume: number; onComplete: () => void }) => void): void {
    if (this.isPlayingMyAudio) return;
    const onComplete = () => {
      this.isPlayingMyAudio = false;
      this.updatePanel?.();
    };
    play({ volume: volume(), onComplete });
    this.isPlayingMyAudio = true;
    this.updatePanel?.();
  }

  // Its item and its panel come and go

  /** Another card is shown. A score that is still awaited goes to the former one. */
  switchSentence(sentence: WordSentence | undefined): void {
    this.rest();
    this.sentence = sentence;
    this.updatePanel?.();
    this.globalUpdate();
  }

  /** Ends a reading and what would follow it; the buttons come back. */
  stop(): void {
    if (this.isRecording) RecorderPlugin.instance.cancelRecording();
    this.subtitle?.reset();
    this.switchSentence(this.sentence);
  }

  dispose(): void {
    void Alog.info(tag, "follow dispose");
    this.updatePanel = undefined;
    this.stop();
  }

  private rest(): void {
    this.stopSignal?.();
    this.stopSignal = undefined;
    this.tipTimer?.cancel();
    this.endReading();
    this.markWords();
    this.badWordIndexes = undefined;
    this.isHidden = false;
    this.marksWords = false;
    this.isPlayingMyAudio = false;
    this.isWaiting = false;
    this.currentMode = "roundButton";
  }
}

/** A call leaves less room for other sounds. */
const volume = () => (RtcPlugin.instance.inChannel ? 1 : 0.5);
