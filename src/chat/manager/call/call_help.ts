import { MessageType } from "@/channels/service/messages";
import type { VideoChatScheduler } from "@/chat/manager/video_chat_scheduler";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { VideoChatEventUtil } from "@/chat/util/video_chat_event_util";
import { QZToast } from "@/common/component/toast";
import { resumePlayAudio, stopPlayAudio } from "@/common/util/audio_player";
import type { Timer } from "@/toolkit/timer";

const defaultDuration = 8000;

/** When a line does not go well, both sides hear how it sounds. */
export class CallHelp {
  private isPlaying = false;
  /** The time was over while the sentence still played. */
  private isOverdue = false;
  private end: Timer | undefined;

  constructor(private readonly engine: VideoChatScheduler) {}

  reset(): void {
    this.isPlaying = false;
    this.isOverdue = false;
    this.end?.cancel();
  }

  get time(): number {
    const duration = this.engine.currentDialogue?.duration || defaultDuration;
    return 2 * Math.trunc(duration / 1000);
  }

  start(): void {
    const { engine } = this;
    const { progress, keys, currentDialogue: line } = engine;
    engine.log(`求助, partner fail times:${progress.partnerFailTimes}`);
    engine.changeChatState(VideoChatState.helping);
    QZToast.showToast("求助时间，为你播放标准音");
    // The score of the missed line lies where the line can be heard.
    keys.audioRecordKey.state?.hide();
    engine.turns.showEnglish(true);
    keys.subtitleMaskKey.state?.setText(line?.english, line?.chinese, true);
    engine.setMicrophone(true);
    engine.setActive({ me: true, partner: true });
    this.end = engine.run.later(1000 * this.time, () => this.onTimeout());
  }

  readonly onSentenceAudioPlay = (isPlaying: boolean): void => {
    const { engine } = this;
    engine.log(`play sentence audio:${isPlaying}`);
    this.isPlaying = isPlaying;
    if (isPlaying && engine.progress.failTimes > 1) engine.messages.send(MessageType.playSentence);
    if (!isPlaying && this.isOverdue) this.finish();
  };

  /** The help waits for the end of the sentence, which the phone may have stopped. */
  onResumed(): void {
    if (this.isPlaying) resumePlayAudio();
  }

  private onTimeout(): void {
    this.engine.log(`helpingTimeout, playing audio:${this.isPlaying}`);
    this.isOverdue = true;
    if (!this.isPlaying) this.finish();
  }

  /** The one who has missed the line reads it again. */
  readonly finish = (): void => {
    const { engine } = this;
    const { turns, progress } = engine;
    engine.log(`帮助环节结束, ${VideoChatState[engine.chatState]}`);
    if (engine.chatState !== VideoChatState.helping) return;
    engine.changeChatState(VideoChatState.chatting);
    this.reset();
    stopPlayAudio();
    turns.hideSubtitle();
    // Of the partner's misses some may not have arrived.
    if (progress.failTimes <= 1) {
      if (progress.subtitleClosed) turns.showEnglish(false);
      turns.turnToPartner();
    } else {
      engine.messages.send(MessageType.helpFinished);
      turns.turnToMe();
    }
  };

  /** Ends the dialogue as failed. */
  giveUp(): void {
    const { engine } = this;
    if (engine.chatState !== VideoChatState.chatting) return;
    engine.log("对话失败");
    const isOwn = engine.progress.failTimes > 3;
    const result = isOwn ? "chat_fail_oneself" : "chat_fail_other";
    VideoChatEventUtil.onEndChatEvent({ ...engine.dialogueOfEvent, result });
    engine.setActive({ me: false, partner: false });
    engine.keys.titleBarKey.state?.setVisible(true);
    engine.setMicrophone(false);
    engine.result.endDialogue({ isCompleted: false });
  }
}
