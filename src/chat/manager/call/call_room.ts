import type { CallActions } from "@/chat/manager/call_engine";
import type { VideoChatScheduler } from "@/chat/manager/video_chat_scheduler";
import { hasPartner, VideoChatState } from "@/chat/model/video_chat_state";
import { cancelMatch, ChatCategory } from "@/chat/util/call_api";
import { popUntilVideoChatPage } from "@/chat/util/chat_tools";
import { saveFirstMatchInfo, updateFirstMatchValue } from "@/chat/util/video_chat_cache";
import { VideoChatEventUtil } from "@/chat/util/video_chat_event_util";
import { QZToast } from "@/common/component/toast";
import { type LiveCoreParams, RtcPlugin } from "@/common/plugin/rtc_plugin";
import { onQZEvent } from "@/common/util/applog";
import { closeDialogForPage } from "@/common/util/ui_utils";
import { MessageType } from "@/im/model/message_type";
import type { Timer } from "@/toolkit/timer";

const { joiningRoom, match, chatting, helping, freeChat, success, left, freeChatLeft } =
  VideoChatState;
const joinPause = 500;
const lookPause = 500;
const mostLooks = 31;
/** After so many looks the learner is told to be patient. */
const looksToToast = 9;
const friendToastPause = 1500;
const friendToastTime = 6000;
const reportPause = 300;
const readyPause = 1000;
const elsewherePause = 2000;

/** The room in which the two sides see and hear each other. */
export class CallRoom {
  /** When the partner's picture appeared; unset while there is no call. */
  matchTime: number | undefined;
  /** Of an accepted invitation. */
  inviteScene: number | undefined;
  msgId: string | undefined;
  private looking: Timer | undefined;

  constructor(private readonly engine: VideoChatScheduler) {}

  /** Waits for the learner's own picture, unless the room is left meanwhile. */
  joinChannel(room: LiveCoreParams): void {
    const { engine } = this;
    if (engine.liveCoreParams !== room) return;
    if (engine.keys.videoChatViewKey.state?.rtcLocalViewInited) {
      engine.log(`joinChannel, room:${room.channelId}, ${room.userId}`);
      RtcPlugin.instance.joinChannel(room);
      return;
    }
    engine.log("rtc not inited, delay to join");
    engine.run.later(joinPause, () => this.joinChannel(room));
  }

  /** The dialogue begins once the partner's picture is there. */
  waitForPartner(toast = "匹配成功"): void {
    this.looking?.cancel();
    this.look(toast, 1);
  }

  private look(toast: string, looks: number): void {
    const { engine } = this;
    const waited = (looks - 1) * lookPause;
    if (engine.remoteInited) return this.onPartnerThere(toast, waited);
    if (looks === mostLooks) {
      engine.log("对方未进入");
      QZToast.showToast("对方加入失败", { duration: QZToast.longShowDuration });
      this.reportMatch({ result: "fail_join_room", timeDeviation: waited });
      this.partnerLeave();
      return;
    }
    if (looks === looksToToast) {
      QZToast.showToast("对方正在加入", { duration: QZToast.longShowDuration });
    }
    this.looking = engine.run.later(lookPause, () => this.look(toast, looks + 1));
  }

  private onPartnerThere(toast: string, waited: number): void {
    const { engine } = this;
    const { run, partner, opening } = engine;
    engine.log("对方进入");
    if (engine.chatState === match) return;
    engine.changeChatState(match);
    this.matchTime = Date.now();
    QZToast.showToast(toast);
    run.later(friendToastPause, () => {
      if (!engine.isFriend) return;
      QZToast.showToast("你们是好友，可以用个性面具~", { duration: friendToastTime });
    });
    void RtcPlugin.instance.muteLocalAudio(true);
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
    engine.resetData();
  };

  readonly partnerNotInChatPage: CallActions["partnerNotInChatPage"] = () => {
    if (this.engine.chatState !== joiningRoom) return;
    cancelMatch();
    this.reportMatch({ result: "fail", reason: "not_in_chat", timeDeviation: elsewherePause });
    this.partnerLeave();
  };

  /** Who does something else waits no longer for the one who has invited her. */
  giveUpInviter(): void {
    const { engine } = this;
    if (engine.liveCoreParams && !hasPartner(engine.chatState)) engine.resetChatState();
  }

  /** Ends the call on the service and for the partner. */
  leaveChannel(reason: string, { initiative = true } = {}): void {
    const { engine } = this;
    const { partner, keys } = engine;
    void RtcPlugin.instance.leaveChannel();
    keys.videoChatViewKey.state?.leaveChannel();
    if (engine.liveCoreParams || engine.isMachine) {
      engine.log("离开房间");
      void engine.result.endChat(ChatCategory.call, { initiative });
    }
    const start = this.matchTime;
    const room = { reason, null_partner: String(!partner), start_time: String(start ?? 0) };
    onQZEvent("rtc_event", { extMap: { action: "leave_channel", ...room } });
    if (start !== undefined) {
      const ext = { chat_time: String(Date.now() - start), msg_id: this.msgId ?? "" };
      engine.messages.send(MessageType.chatEnded, { ext });
    }
    this.forget(reason === "goto_machine_practice");
    keys.switchTopicPanelKey.state?.updateTopic(undefined);
    void engine.effects.wear({ isFriend: false });
  }

  private forget(keepsRoles: boolean): void {
    const { engine } = this;
    this.looking?.cancel();
    this.matchTime = this.inviteScene = this.msgId = undefined;
    engine.enterFrom = "video_chat";
    engine.partner = engine.partnerEngLevel = engine.liveCoreParams = engine.uuid = undefined;
    engine.match.topicId = undefined;
    if (!keepsRoles) engine.myRole = engine.partnerRole = undefined;
  }
}
