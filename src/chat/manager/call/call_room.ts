import { MessageType } from "@/channels/service/messages";
import type { CallActions } from "@/chat/manager/call_engine";
import { currentCall } from "@/chat/manager/current_call";
import type { VideoChatScheduler } from "@/chat/manager/video_chat_scheduler";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { forgetAnswer } from "@/chat/util/awaited_answers";
import { cancelMatch, ChatCategory } from "@/chat/util/call_api";
import { popUntilVideoChatPage } from "@/chat/util/chat_tools";
import { valueOf } from "@/chat/util/value_of";
import { saveFirstMatchInfo, updateFirstMatchValue } from "@/chat/util/video_chat_cache";
import { VideoChatEventUtil } from "@/chat/util/video_chat_event_util";
import { QZToast } from "@/common/component/toast";
import { type LiveCoreParams, RtcPlugin } from "@/common/plugin/rtc_plugin";
import { onQZEvent } from "@/common/util/applog";
import { closeDialogForPage } from "@/common/util/dialog_queue";
import { elapsedSince } from "@/toolkit/timer";

const { joiningRoom, match, chatting, helping, freeChat, success, left, freeChatLeft } =
  VideoChatState;
/** How long a picture may take. */
const patience = 15_000;
/** After this the learner is told to be patient, too. */
const toastPause = 4000;
const friendToastPause = 1500;
const friendToastTime = 6000;
const reportPause = 300;
const readyPause = 1000;
const elsewherePause = 2000;

/** The room in which the two sides see and hear each other. */
export class CallRoom {
  /** When the partner's picture appeared; unset while there is no call. */
  private start: { time: number; date: number } | undefined;
  /** Of an accepted invitation. */
  inviteScene: number | undefined;
  msgId: string | undefined;

  constructor(private readonly engine: VideoChatScheduler) {}

  /** Meets the partner there; without a room she never comes, and is given up like others. */
  enter(room: LiveCoreParams | undefined, toast?: string): void {
    const { engine } = this;
    forgetAnswer(engine.partner?.userId);
    if (engine.isFriend) engine.pictures.blurBoth();
    void engine.effects.wear();
    void this.waitForPartner(toast);
    if (!room) return;
    engine.liveCoreParams = room;
    void this.join(room);
  }

  /** Waits for the learner's own picture. */
  private async join(room: LiveCoreParams): Promise<void> {
    const { engine } = this;
    const { run } = engine;
    engine.log("wait for local view to join");
    const picture = await valueOf(engine.pictures.local, patience);
    if (!picture || run.isOver) return;
    if (!(await engine.effects.guard()) || run.isOver) return;
    engine.log(`joinChannel, room:${room.channelId}, ${room.userId}`);
    RtcPlugin.instance.joinChannel(room);
  }

  /** The dialogue begins once the partner's picture is there. */
  private async waitForPartner(toast = "匹配成功"): Promise<void> {
    const { engine } = this;
    const { run } = engine;
    const start = performance.now();
    const askForPatience = () =>
      QZToast.showToast("对方正在加入", { duration: QZToast.longShowDuration });
    run.later(toastPause, askForPatience, joiningRoom);
    const picture = await valueOf(engine.pictures.remote, patience);
    if (run.isOver) return;
    const timeDeviation = elapsedSince(start);
    if (picture) return this.onPartnerThere(toast, timeDeviation);
    engine.log("对方未进入");
    QZToast.showToast("对方加入失败", { duration: QZToast.longShowDuration });
    this.reportMatch({ result: "fail_join_room", timeDeviation });
    this.partnerLeave();
  }

  private onPartnerThere(toast: string, waited: number): void {
    const { engine } = this;
    const { run, partner, opening } = engine;
    engine.log("对方进入");
    engine.changeChatState(match);
    this.start = { time: performance.now(), date: Date.now() };
    QZToast.showToast(toast);
    run.later(friendToastPause, () => {
      if (!engine.isFriend) return;
      QZToast.showToast("你们是好友，可以用个性面具~", { duration: friendToastTime });
    });
    engine.setMicrophone(false);
    closeDialogForPage();
    popUntilVideoChatPage();
    opening.isFirst = true;
    void updateFirstMatchValue().then(saveFirstMatchInfo);
    run.later(reportPause, () => {
      this.reportMatch({ result: "success", timeDeviation: waited + reportPause });
    });
    const begin = () => {
      const ext = { ready_time: String(Date.now()), tid: engine.tid ?? "" };
      engine.messages.send(MessageType.ready, { ext });
      onQZEvent("send_ready_msg", { extMap: { partner_uid: partner?.uid } });
      void opening.startCountdown();
    };
    run.later(readyPause, begin, match);
  }

  private reportMatch(
    result: Pick<
      Parameters<typeof VideoChatEventUtil.onMatchResultEvent>[0],
      "result" | "reason" | "timeDeviation"
    >,
  ): void {
    const { enterFrom, isCalling: countStayTime } = this.engine;
    VideoChatEventUtil.onMatchResultEvent({ enterFrom, countStayTime, ...result });
  }

  readonly partnerLeave: CallActions["partnerLeave"] = () => {
    const { engine } = this;
    const { chatState } = engine;
    // What the room tells late says nothing about the machine.
    if (!engine.partner || engine.isMachine) return;
    engine.log("对方离开");
    const result = "drop_out_other";
    if ((chatState === chatting || chatState === helping) && !engine.result.isFinishing) {
      VideoChatEventUtil.onEndChatEvent({ ...engine.dialogueOfEvent, result });
      void engine.result.endChat(ChatCategory.dialogue);
    } else if (chatState === freeChat) {
      VideoChatEventUtil.onEndFreeChatEvent(result, engine.freeChatCount);
    }
    engine.dialogManager.closeContinueFreeChatDialog();
    const isAfterDialogue = chatState === freeChat || chatState === success;
    engine.changeChatState(isAfterDialogue ? freeChatLeft : left);
    this.leaveChannel(result, { initiative: false });
    engine.resetData({ keepResult: true });
  };

  readonly partnerNotInChatPage: CallActions["partnerNotInChatPage"] = () => {
    if (this.engine.chatState !== joiningRoom) return;
    cancelMatch();
    this.reportMatch({ result: "fail", reason: "not_in_chat", timeDeviation: elsewherePause });
    this.partnerLeave();
  };

  /** Ends the call on the service and for the partner. */
  leaveChannel(reason: string, { initiative = true } = {}): void {
    const { engine, start } = this;
    const { partner, keys } = engine;
    engine.setMicrophone(false);
    void RtcPlugin.instance.leaveChannel();
    engine.pictures.dropRemote();
    if (engine.liveCoreParams || engine.isMachine) {
      engine.log("离开房间");
      void engine.result.endChat(ChatCategory.call, { initiative });
    }
    const room = { reason, null_partner: String(!partner), start_time: String(start?.date ?? 0) };
    onQZEvent("rtc_event", { extMap: { action: "leave_channel", ...room } });
    if (start) {
      const chat_time = String(elapsedSince(start.time));
      const ext = { chat_time, msg_id: this.msgId ?? "" };
      // Chats show it, so it may be late.
      void engine.messages.deliver(MessageType.chatEnded, ext, () => !currentCall.value?.partner);
    }
    this.forget(reason === "goto_machine_practice");
    keys.switchTopicPanelKey.state?.updateTopic(undefined);
    void engine.effects.wear();
  }

  private forget(keepsRoles: boolean): void {
    const { engine } = this;
    this.start = this.inviteScene = this.msgId = undefined;
    engine.enterFrom = "video_chat";
    engine.partner = engine.partnerEngLevel = engine.liveCoreParams = engine.uuid = undefined;
    engine.askedFriend = engine.match.topicId = undefined;
    engine.agreements.forget();
    if (!keepsRoles) engine.myRole = engine.partnerRole = undefined;
  }
}
