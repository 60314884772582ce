import { rtcChannel, rtcEvents } from "@/channels/rtc";
import { runCall } from "./call";
import { LiveCamera } from "./live_camera";
import type { Phone } from "./phone";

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
      phone.emit(rtcEvents, { event: "localViewInited", textureId: localTexture });
      return true;
    },
    joinChannel: ({ channel }) => {
      call.abort();
      call = new AbortController();
      void runCall(phone, { room: channel ?? "", microphone: camera.stream, end: call.signal });
    },
    leaveChannel: () => call.abort(),
    muteLocalAudio: ({ isMute }) => {
      for (const track of camera.stream?.getAudioTracks() ?? []) track.enabled = !isMute;
    },
    reconnectWSIfNeed: () => {},
    dispose: () => {
      call.abort();
      camera.stop();
      phone.surfaces.textures.delete(localTexture);
    },
    setEffect: camera.setEffect,
    switchFilter: camera.switchFilter,
    setBeautify: camera.setBeautify,
  });
}
