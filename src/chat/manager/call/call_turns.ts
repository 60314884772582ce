import { answersScores } from "@/chat/manager/call/call_messages";
import type { CallActions } from "@/chat/manager/call_engine";
import type { VideoChatScheduler } from "@/chat/manager/video_chat_scheduler";
import type { Dialogue } from "@/chat/model/chat_topic";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { missedLine, recordLine } from "@/chat/util/record_line";
import { QZToast } from "@/common/component/toast";
import { isNetworkNotAvailable, ReachabilityPlugin } from "@/common/plugin/reachability_plugin";
import { RtcPlugin } from "@/common/plugin/rtc_plugin";
import { onQZEvent } from "@/common/util/applog";
import { playAudioByIdStr, resumePlayAudio, stopPlayAudio } from "@/common/util/audio_player";
import { isWellRead, RecordSentenceLevel, type SpeechResult } from "@/course/model/speech_result";
import { signalTurn } from "@/course/util/turn_signal";
import { platform } from "@/toolkit/platform";
import type { Timer } from "@/toolkit/timer";

const pause = 1500;
const machinePause = 500;
const machineScore = 99;
const signalPatience = 1500;
const mostFailures = 3;
const defaultDuration = 10_000;
/** How much longer than its line a partner may take. */
const followGrace = 6000;
const askingPause = 2000;
const askingPeriod = 10_000;

const durationOf = (line: Dialogue | undefined) => line?.duration || defaultDuration;

/** Reads a dialogue line by line, each by whose role it is. */
export class CallTurns {
  /** While a score is awaited, what ends the recording's time. */
  private reading: { end: () => void } | undefined;
  /** So many readings in a row could not be scored. */
  private failures = 0;
  private followTimers: Timer[] = [];
  /** What the partner tells at other times is late, or comes for the second time. */
  private isPartnerReading = false;
  /** Whether the line is to be read once the learner is back. */
  private isPutOff = false;

  constructor(private readonly engine: VideoChatScheduler) {}

  reset(): void {
    this.endReading();
    this.failures = 0;
    this.isPutOff = false;
    this.isPartnerReading = false;
  }

  nextSentence(): void {
    const { engine } = this;
    const { progress, keys } = engine;
    engine.log(`next sentence, ${VideoChatState[engine.chatState]}`);
    if (!this.isRunning) return;
    this.showEnglish(!progress.subtitleClosed);
    // A topic that was switched meanwhile may be shorter.
    do {
      if (progress.sentenceIndex >= engine.sentenceCount - 1) return engine.result.chatComplete();
      progress.sentenceIndex++;
      // An empty line has no role: nobody would read it.
    } while (!engine.currentDialogue?.role);
    keys.progressBarKey.state?.setCurSentence(progress.sentenceIndex);
    const line = engine.currentDialogue;
    engine.log(`next sentence, ${line?.role}, ${line?.english}`);
    if (line?.role === engine.myRole) this.turnToMe();
    else this.turnToPartner();
  }

  turnToMe(): void {
    this.logTurn("me");
    if (!this.isRunning) return;
    this.engine.setActive({ me: true, partner: false });
    this.signalAndRecord();
  }

  turnToPartner(): void {
    const { engine } = this;
    this.logTurn("partner");
    if (!this.isRunning) return;
    this.isPartnerReading = true;
    engine.setActive({ me: false, partner: true });
    engine.setMicrophone(false);
    this.showSubtitle();
    this.waitForPartner();
    if (engine.isMachine) this.playMachineLine();
  }

  // The learner's line.

  private signalAndRecord(): void {
    const { engine } = this;
    if (!this.canRead()) return;
    engine.log("start record");
    signalTurn(
      engine.run.take(() => this.record()),
      {
        patience: signalPatience,
        onError: (message) => engine.log(`play sound error, ${message}`),
      },
    );
  }

  /** Who has left the app reads once she is back. */
  private canRead(): boolean {
    this.isPutOff = this.isRunning && this.engine.isAway;
    return this.isRunning && !this.engine.isAway;
  }

  private record(): void {
    const { engine } = this;
    const { run, keys, tid, progress, currentDialogue: line } = engine;
    if (!this.canRead()) return;
    engine.setMicrophone(true);
    const sentenceType = this.showSubtitle({ myTurn: true });
    const second = Math.trunc(durationOf(line) / 1000);
    keys.audioRecordKey.state?.showRecordCountdownEffect({ second });
    const reading = { end: () => {} };
    this.reading = reading;
    const recording = {
      sentence: line?.english ?? "",
      sentenceIndex: progress.sentenceIndex,
      sentenceType,
      topicId: tid,
      gameId: progress.gameId,
      duration: second * 1000,
    };
    // A score may come seconds after the recording has ended.
    const take = run.take((result: SpeechResult) => {
      if (this.reading === reading) this.onResult(result);
    });
    reading.end = recordLine(recording, take, () => void this.onNotScored(reading));
  }

  /** The line is read again, and is no miss. But the partner waits: it is not for ever. */
  private async onNotScored(reading: { end: () => void }): Promise<void> {
    const isOffline = isNetworkNotAvailable();
    if (isOffline) await ReachabilityPlugin.instance.nextConnection();
    if (this.reading !== reading) return;
    if (!isOffline && ++this.failures === mostFailures) return this.onResult(missedLine);
    this.endReading();
    this.signalAndRecord();
  }

  private endReading(): void {
    this.reading?.end();
    this.reading = undefined;
  }

  private onResult({ score, level }: SpeechResult): void {
    const { engine } = this;
    this.endReading();
    this.failures = 0;
    if (!this.isRunning) return;
    engine.log(`我的得分: ${score}, level: ${RecordSentenceLevel[level]}`);
    const isPassed = isWellRead(level);
    this.showScore(score, isPassed);
    if (isPassed) this.onPassed(score);
    else this.onMissed(score);
    platform.haptic("heavyImpact");
  }

  private onPassed(score: number): void {
    const { engine } = this;
    const { progress } = engine;
    const isWithoutSubtitle = progress.subtitleClosed && progress.failTimes === 0;
    if (isWithoutSubtitle) progress.sentenceWithoutSubtitle++;
    if (progress.canAcquireBonusPoint) engine.points.addForLine({ isWithoutSubtitle });
    progress.failTimes = 0;
    progress.myScores.push(score);
    engine.run.later(pause, () => this.nextSentence());
    this.sendScore(score);
  }

  private onMissed(score: number): void {
    const { engine } = this;
    const { progress } = engine;
    const times = ++progress.failTimes;
    engine.log(`失败次数：${times}`);
    // Who began without the text may try once more.
    const extra = progress.subtitleClosed ? 1 : 0;
    const needHelp = times === 2 + extra;
    const failed = times === 4 + extra;
    this.sendScore(score, { needHelp, failed });
    if (times === 1) {
      progress.withSubtitle = true;
      this.showEnglish(true);
    }
    if (needHelp) return engine.help.start();
    if (failed) return void engine.run.later(pause, () => engine.help.giveUp());
    QZToast.showToast("加油，再来一次");
    engine.run.later(pause, () => this.signalAndRecord());
  }

  private sendScore(score: number, { needHelp = false, failed = false } = {}): void {
    const { messages, progress } = this.engine;
    messages.sendScore(this.lineId, progress.failTimes, {
      score: String(score),
      index: String(progress.sentenceIndex),
      need_help: String(needHelp),
      failed: String(failed),
    });
  }

  /** By which both sides know the line. */
  private get lineId(): string {
    return `${this.engine.tid}_${this.engine.progress.sentenceIndex}`;
  }

  /** The main page has ended the recording: it says nothing about how the line was read. */
  onInactive(): void {
    if (!this.reading) return;
    this.endReading();
    this.isPutOff = true;
  }

  onResumed(): void {
    const { isMachine, currentDialogue: line } = this.engine;
    if (this.isPutOff) this.signalAndRecord();
    // Without a voice of its own, the one of an earlier line would speak again.
    else if (this.isPartnerReading && isMachine && line?.vid) resumePlayAudio();
  }

  // The partner's line.

  private playMachineLine(): void {
    const { engine } = this;
    const { run, currentDialogue: line } = engine;
    const pass = () => this.partnerSpeakingResult(machineScore, true);
    // The learner can still read it.
    const passInSilence = () => void run.later(durationOf(line), pass);
    if (!line?.vid) return passInSilence();
    let hasFailed = false;
    playAudioByIdStr(line.vid, {
      onComplete: run.take(() => {
        if (!hasFailed) pass();
      }),
      onError: run.take((_, message) => {
        // Stopping it tells of its end as well.
        hasFailed = true;
        QZToast.showToast("音频出错");
        stopPlayAudio();
        engine.log(`play audio error, ${message}`);
        passInSilence();
      }),
    });
  }

  private waitForPartner(): void {
    const { engine } = this;
    const { run, partner } = engine;
    this.askForLostScore();
    const late = run.later(durationOf(engine.currentDialogue) + followGrace, () => {
      engine.logError("对方跟读超时");
      const isAckVersion = answersScores(partner?.updateVersionCode);
      onQZEvent("follow_timeout", { extMap: { is_ack_version: isAckVersion } });
    });
    this.followTimers.push(late);
  }

  /** Asks until the network has let the question through. */
  private askForLostScore(): void {
    const { engine } = this;
    const { run, messages } = engine;
    this.stopWaiting();
    const askLater = (delay: number) => {
      const ask = () => {
        messages.askForScore(this.lineId);
        askLater(askingPeriod);
      };
      this.followTimers.push(run.later(delay, ask));
    };
    const over = run.later(durationOf(engine.currentDialogue), () => {
      RtcPlugin.instance.reconnectWSIfNeed();
      askLater(askingPause);
    });
    this.followTimers.push(over);
  }

  private stopWaiting(): void {
    for (const timer of this.followTimers.splice(0)) timer.cancel();
  }

  readonly partnerSpeakingResult: CallActions["partnerSpeakingResult"] = (
    score,
    isPassed,
    { needHelp = false, failed = false } = {},
  ) => {
    const { engine } = this;
    const { run, progress, isMachine } = engine;
    if (!this.isRunning || !this.isPartnerReading) return;
    this.isPartnerReading = !isPassed && !needHelp && !failed;
    engine.log(`对方跟读分数: ${score}`);
    this.stopWaiting();
    if (!isMachine) this.showScore(score, isPassed);
    if (isPassed) {
      progress.partnerFailTimes = 0;
      progress.partnerScores.push(score);
      run.later(isMachine ? machinePause : pause, () => {
        if (isMachine) this.hideSubtitle();
        this.nextSentence();
      });
    } else {
      progress.partnerFailTimes++;
      if (needHelp) engine.help.start();
      else if (failed) run.later(pause, () => engine.help.giveUp());
      else run.later(pause, () => this.letPartnerRetry(), VideoChatState.chatting);
    }
    platform.haptic("heavyImpact");
  };

  private letPartnerRetry(): void {
    if (!this.isPartnerReading) return;
    this.showSubtitle();
    this.askForLostScore();
  }

  // What the learner sees of a line.

  readonly openOrCloseSubtitle: CallActions["openOrCloseSubtitle"] = ({ close = true } = {}) => {
    const { engine } = this;
    if (close) engine.challengeStar = Math.max(engine.challengeStar, 3);
    engine.progress.subtitleClosed = close;
    engine.progress.withSubtitle = !close;
  };

  showEnglish(visible: boolean): void {
    this.engine.keys.subtitleMaskKey.state?.setEnglishSubtitleVisibility({ visible });
  }

  hideSubtitle(): void {
    this.engine.log("hide subtitle");
    this.engine.keys.subtitleMaskKey.state?.setText(undefined, undefined, false);
  }

  /** Answers how much help it gives, from 1, the whole text, to 3, none of it. */
  private showSubtitle({ myTurn = false } = {}): number {
    const { engine } = this;
    const { progress, challengeStar, currentDialogue: line } = engine;
    const { failTimes } = progress;
    // The second star begins with blanks, the third comes to them after the first miss.
    const step = challengeStar % 3;
    const hasBlanks = (step === 2 && failTimes === 0) || (step === 0 && failTimes === 1);
    const isHidden = progress.subtitleClosed && failTimes === 0;
    const level = hasBlanks ? 2 : isHidden ? 3 : 1;
    engine.log("show subtitle");
    progress.tipsType = Math.min(progress.tipsType, level);
    const blankWords = hasBlanks ? line?.excludeWordsIdx : undefined;
    engine.keys.subtitleMaskKey.state?.setText(line?.english, line?.chinese, myTurn, {
      blankWords,
    });
    return level;
  }

  private showScore(score: number, isPassed: boolean): void {
    this.engine.keys.audioRecordKey.state?.showScore(score, isPassed);
    this.hideSubtitle();
  }

  private get isRunning(): boolean {
    return this.engine.chatState === VideoChatState.chatting;
  }

  private logTurn(side: "me" | "partner"): void {
    const { chatState, progress } = this.engine;
    this.engine.log(`turn to ${side}, ${VideoChatState[chatState]}, ${progress.sentenceIndex}`);
  }
}
