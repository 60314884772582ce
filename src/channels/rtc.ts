import type { EffectCommands } from "@/channels/effect_commands";
import type { NoArguments } from "@/channels/no_arguments";
import { EventChannel, MethodChannel } from "@/toolkit/channel";

interface RtcMethods extends EffectCommands {
  initRtcLocalView(args: { myUid: string | null; ratio: number }): boolean;
  joinChannel(args: { channel: string | null; token: string | null; uid: string | null }): void;
  leaveChannel(args: NoArguments): void;
  muteLocalAudio(args: { isMute: boolean }): void;
  /**
   * Others get no picture of the learner, in this room and in later ones. She sees her own. No
   * stranger's room is joined before this is answered.
   */
  muteLocalVideo(args: { isMute: boolean }): void;
  reconnectWSIfNeed(args: NoArguments): void;
  dispose(args: NoArguments): void;
}

/** The host's engine for video calls. */
export const rtcChannel = new MethodChannel<RtcMethods>("com.edu.qz.mirelo/rtc_method");

export type RtcEvent =
  | { event: "localViewInited" | "remoteViewInited"; textureId: number }
  | { event: "joinChannelSuccess" | "onConnectionInterrupted" }
  | { event: "userJoined"; id: string; textureId: number }
  | { event: "userLeave" | "networkLowQuality"; id: string }
  | { event: "volumeDetected"; myVolume?: number; remoteVolume?: number };

export const rtcEvents = new EventChannel<RtcEvent>("com.edu.qz.mirelo/rtc_event");
