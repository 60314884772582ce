import { serveAccount } from "./account";
import { serveAlog } from "./alog";
import { serveApplog } from "./applog";
import { serveAudioFocus } from "./audio_focus";
import { serveCalendar } from "./calendar";
import { serveDevice } from "./device";
import { serveDeviceId } from "./device_id";
import { serveDeviceInfo } from "./device_info";
import { serveDownloader } from "./downloader";
import { serveDuetEffect } from "./duet_effect";
import { serveDuetRecord } from "./duet_record";
import { serveFiles } from "./files";
import type { Phone } from "./host";
import { serveIm } from "./im";
import { serveImage } from "./image";
import { serveImagePicker } from "./image_picker";
import { serveLogConfig } from "./log_config";
import { serveMonitor } from "./monitor";
import { serveNetwork } from "./network";
import { servePay } from "./pay";
import { servePlatform } from "./platform";
import { serveReachability } from "./reachability";
import { serveRecorder } from "./recorder";
import { serveRtc } from "./rtc";
import { serveScreenBrightness } from "./screen_brightness";
import { serveScreenRecord } from "./screen_record";
import { serveSecGuard } from "./sec_guard";
import { serveShare } from "./share";
import { serveUrlLauncher } from "./url_launcher";
import { serveVideoPlayer } from "./video_player";
import { serveVideoUpload } from "./video_upload";
import { serveWebPage } from "./web_page";
import { serveWebView } from "./web_view";

/** What the phone can do: one file for each channel, which registers its answers on the phone. */
export const channels: ((phone: Phone) => void)[] = [
  servePlatform,
  serveFiles,
  serveNetwork,
  serveAccount,
  serveAlog,
  serveApplog,
  serveDeviceId,
  servePay,
  serveShare,
  serveWebPage,
  serveWebView,
  serveDeviceInfo,
  serveMonitor,
  serveAudioFocus,
  serveCalendar,
  serveDevice,
  serveDownloader,
  serveDuetEffect,
  serveDuetRecord,
  serveIm,
  serveImage,
  serveImagePicker,
  serveLogConfig,
  serveReachability,
  serveRecorder,
  serveRtc,
  serveScreenBrightness,
  serveScreenRecord,
  serveSecGuard,
  serveUrlLauncher,
  serveVideoPlayer,
  serveVideoUpload,
];
