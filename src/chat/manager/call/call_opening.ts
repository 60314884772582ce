import { MessageType } from "@/channels/service/messages";
import { GameProgressManager } from "@/chat/manager/game_progress_manager";
import type { VideoChatScheduler } from "@/chat/manager/video_chat_scheduler";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { startChat, startGame } from "@/chat/util/call_api";
import { VideoChatEventUtil } from "@/chat/util/video_chat_event_util";
import { QZToast } from "@/common/component/toast";
import { NotificationCenter } from "@/common/util/notification_center";
import { preloadByVideoId } from "@/common/util/video_preload";
import { Completer } from "@/toolkit/completer";
import { wait } from "@/toolkit/timer";

const pause = 500;
const gamePatience = 8000;

/** The most help that a line gives when the dialogue is read for a star. */
const tipsFor = (star: number) => (star > 3 ? star - 3 : star);

/** Counts down and opens the dialogue. */
export class CallOpening {
  /** When the count began; the earlier of the two sides decides on the topic. */
  countdownTime: number | undefined;
  /** Whether this is the first dialogue with the partner. */
  isFirst = true;

  constructor(private readonly engine: VideoChatScheduler) {}

  async startCountdown(): Promise<void> {
    const { engine } = this;
    const { run, keys } = engine;
    const start = run.take(() => this.startDialogue());
    engine.changeChatState(VideoChatState.countingDown);
    engine.setMicrophone(false);
    this.countdownTime = Date.now();
    const ext = { tid: engine.tid ?? "", time: String(this.countdownTime) };
    engine.messages.send(MessageType.topicOfDialogue, { ext });
    keys.titleBarKey.state?.setVisible(false, { onlyCloseAndMoreVisible: true });
    await keys.countdownKey.state?.startCountDown();
    await engine.rounds.topicLoaded();
    start();
  }

  private startDialogue(): void {
    const { engine } = this;
    const { challengeStar, topic, isMachine, progress, run } = engine;
    if (engine.chatState !== VideoChatState.countingDown) return;
    // Where a topic could not be had, that of an earlier call may be left, with no role for her.
    if (!topic || !engine.myRole) return engine.resetChatState();
    for (const { role, vid } of topic.dialogue ?? []) {
      if (role === engine.myRole) preloadByVideoId(vid);
    }
    const tipsLevel = tipsFor(challengeStar);
    engine.openOrCloseSubtitle({ close: tipsLevel === 3 });

    const chat = { topicId: topic.id, firstConversation: this.isFirst, isMachine };
    const onStarted = run.take((canAcquireBonusPoint: boolean) => {
      progress.canAcquireBonusPoint = canAcquireBonusPoint;
      engine.log(`start chat, bonus:${canAcquireBonusPoint}`);
      NotificationCenter.instance.postNotificationWithName("startNotification");
    });
    const mayGoOn = () => !run.isOver && engine.isDialogueState;
    startChat(chat, { onSuccess: onStarted, mayGoOn });
    const game = this.startGame(mayGoOn);
    this.isFirst = false;
    engine.changeChatState(VideoChatState.chatting);
    progress.tipsType = tipsLevel;
    VideoChatEventUtil.onStartChatEvent(engine.dialogueOfEvent);
    // A person's line leaves it time enough, the machine's may take two seconds.
    const mustWait = engine.iSpeakFirst || isMachine;
    const isReady = mustWait && Promise.race([game, wait(gamePatience)]);
    const begin = run.take(() => engine.turns.nextSentence());
    void Promise.all([wait(pause), isReady]).then(begin);
  }

  /** Settled once there is a game: without it lines are read for nothing. */
  private startGame(mayGoOn: () => boolean): Promise<void> {
    const { engine } = this;
    const answered = new Completer();
    const { run, progress, tid, challengeStar } = engine;
    const game = { topicId: tid, isMachine: engine.isMachine, role: engine.myRole };
    const onSuccess = run.take((id: string | undefined) => {
      engine.log(`start game, id:${id}, challengeStar:${challengeStar}`);
      progress.gameId = id;
      answered.complete();
      run.later(pause, () => {
        const games = GameProgressManager.instance;
        if (engine.tid !== games.topic?.id) void games.getGameProgress();
      });
    });
    const onFailure = run.take((message: string) => {
      engine.logError(`start game error:${message}, ${challengeStar}`);
      QZToast.showToast(message);
      answered.complete();
    });
    startGame(game, { onSuccess, onFailure, mayGoOn });
    return answered.promise;
  }
}
