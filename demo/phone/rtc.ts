import { rtcChannel, rtcEvents } from "@/channels/rtc";
import { runCall } from "./call";
import type { Phone } from "./host";
import { LiveCamera } from "./live_camera";

/** Far from the numbers that players get. */
const localTexture = 900_001;

/** Video calls with people who are drawn. */
export function serveRtc(phone: Phone): void {
  const camera = new LiveCamera();
  let call = new AbortController();

  phone.serve(rtcChannel, {
    initRtcLocalView: async () => {
      await camera.start();
      phone.surfaces.textures.set(localTexture, camera.element);
      phone.surfaces.textures.set("RtcLocalView", camera.element);
      phone.emit(rtcEvents, { event: "localViewInited", textureId: localTexture });
      return true;
    },
    joinChannel: ({ channel }) => {
      call.abort();
      call = new AbortController();
      void runCall(phone, { name: channel, microphone: camera.stream, end: call.signal });
    },
    leaveChannel: () => call.abort(),
    muteLocalAudio: ({ isMute }) => {
      for (const track of camera.stream?.getAudioTracks() ?? []) track.enabled = !isMute;
    },
    // The partners are drawn: there is nobody who could see her.
    muteLocalVideo: () => {},
    reconnectWSIfNeed: () => {},
    dispose: () => {
      call.abort();
      camera.stop();
      phone.surfaces.textures.delete(localTexture);
      phone.surfaces.textures.delete("RtcLocalView");
    },
    setEffect: camera.setEffect,
    switchFilter: camera.switchFilter,
    setBeautify: camera.setBeautify,
  });
}
