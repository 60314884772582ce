/*
 * Drives the host's call engine: a room's JSON is parsed into parameters, with which a call is
 * joined and later left. Commands are sent through the channel, and what becomes of them comes
 * back as events. While a recording runs, leaving and muting the sound wait for its completer. A
 * join in that time must not be undone by the older leave, so the two share a flag that says
 * whether a leave is still owed.
 */
import { rtcChannel, rtcEvents } from "@/channels/rtc";
import type { RoomKey } from "@/channels/service/calls";
import { SettingManager } from "@/common/manager/setting_manager";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { onQZEvent } from "@/common/util/applog";
import { maskSecrets } from "@/common/util/mask_secrets";
import { recorderState } from "@/common/util/upper_services";
import { Alog } from "@/packages/zr_alog/alog";
import { asText, isMap, parseJson } from "@/toolkit/json";
import { platform } from "@/toolkit/platform";
import { textOf } from "@/toolkit/text_of";

const tag = "rtc plugin";

/** The room of a call, and the key to it. */
export class LiveCoreParams {
  channelId: string | undefined;
  token: string | undefined;
  userId: string | undefined;

  static fromJsonString(json: string | null | undefined): LiveCoreParams {
    // The JSON holds the token, so it is masked before it reaches the log.
    void Alog.info(tag, `params:${maskSecrets(json ?? "null")}`);
    const params = new LiveCoreParams();
    // Without JSON the fields stay undefined, and `joinChannel` sends them as null. Broken JSON
    // and JSON that is no map throw instead.
    if (!json) return params;
    const map = parseJson(json);
    if (!isMap<RoomKey>(map)) throw new TypeError("The parameters of a room are no map");
    params.channelId = asText(map.ChannelId);
    params.token = asText(map.Token);
    params.userId = asText(map.UserId);
    return params;
  }
}

/** The host's engine for video calls. */
export class RtcPlugin {
  static readonly instance = new RtcPlugin();

  /**
   * What the app has asked for, not what the host has confirmed: it changes before the command is
   * sent.
   */
  inChannel = false;

  /** A "leaveChannel" that waits for the end of a recording. */
  private isLeaveHeldBack = false;

  readonly onEventStream = rtcEvents.stream;

  readonly callMethodWithParams: typeof rtcChannel.invoke = (method, ...args) =>
    rtcChannel.invoke(method, ...args);

  private constructor() {}

  /** Shows the learner's own camera; `ratio` is that of the view's sides. */
  async initRtcLocalView(ratio: number): Promise<boolean | null> {
    // A device without an id gives null here, so the key `myUid` is still sent.
    const { deviceID = null } = await DevicePlugin.instance.getDeviceInfo();
    onQZEvent("rtc_event", { extMap: { action: "init rtc" } });
    return rtcChannel.invoke("initRtcLocalView", { myUid: deviceID, ratio });
  }

  joinChannel({ channelId, token, userId }: LiveCoreParams): void {
    // After the new call has begun it would end that one.
    if (this.isLeaveHeldBack) this.sendLeave();
    this.inChannel = true;
    // The event carries the room and the user, but not the token.
    onQZEvent("rtc_event", { extMap: { action: "joinChannel", room: channelId, uid: userId } });
    void rtcChannel.invoke("joinChannel", {
      channel: channelId ?? null,
      token: token ?? null,
      uid: userId ?? null,
    });
  }

  /**
   * Resolves once the leave has been handed to the host, without waiting for its reply. During a
   * recording that is after the recording's end.
   */
  async leaveChannel(): Promise<void> {
    this.inChannel = false;
    void Alog.info(tag, "leave channel");
    if (recorderState.isRecordingNow) {
      void Alog.warn(tag, "leave channel wait completer.");
      // Marks the leave as owed before the wait begins, so that a join in the meantime can see it
      // and send it first.
      this.isLeaveHeldBack = true;
      await recorderState.recordCompleter?.promise;
      // The flag is cleared by whoever sends the leave. If a join did so, sending again would end
      // the new call. If two leaves waited, the first sends and the second returns here.
      if (!this.isLeaveHeldBack) return;
    }
    this.sendLeave();
  }

  async muteLocalAudio(isMute: boolean): Promise<void> {
    void Alog.info(tag, `mute:${isMute}`);
    if (recorderState.isRecordingNow) {
      void Alog.warn(tag, "muteLocalAudio wait completer.");
      // Holds the change of sound back until the recording is over. Without a completer it goes on
      // almost at once.
      await recorderState.recordCompleter?.promise;
    }
    void rtcChannel.invoke("muteLocalAudio", { isMute });
  }

  /** Answers whether the host has followed. */
  async muteLocalVideo(isMute: boolean): Promise<boolean> {
    try {
      await rtcChannel.invoke("muteLocalVideo", { isMute });
      return true;
    } catch (error) {
      // A refusal by the host is logged and becomes false, so callers need no catch of their own.
      void Alog.error(tag, `muteLocalVideo: ${textOf(error)}`);
      return false;
    }
  }

  reconnectWSIfNeed(): void {
    // Does something on iOS alone, and there only with the setting switched on.
    if (!platform.isIOS || !SettingManager.instance.reconnectWSEnable) return;
    void rtcChannel.invoke("reconnectWSIfNeed", {});
  }

  /** Releases the host's engine. */
  dispose(): void {
    void rtcChannel.invoke("dispose", {});
  }

  private sendLeave(): void {
    // Cleared together with the sending, which keeps one owed leave from going out twice.
    this.isLeaveHeldBack = false;
    void rtcChannel.invoke("leaveChannel", {});
  }
}
