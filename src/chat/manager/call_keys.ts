import type { AudioRecordWidget } from "@/chat/component/call/audio_record_widget";
import type { ChatProgressBar } from "@/chat/component/call/chat_progress_bar";
import type { VideoChatTitleBar } from "@/chat/component/call/video_chat_title_bar";
import type { ChatTopicSwitchPanel } from "@/chat/component/topic/chat_topic_switch_panel";
import type { RippleAudioButton } from "@/common/component/ripple_audio_button";
import type { DuetCountDownMask } from "@/course/component/duet_challenge/duet_count_down_mask";
import type { DuetSubtitleMask } from "@/course/component/duet_challenge/duet_subtitle_mask";
import { ViewKey } from "@/toolkit/state";

/** The views that a call drives itself. What one is told while it is not on the screen is lost. */
export class CallKeys {
  readonly countdownKey = new ViewKey<DuetCountDownMask>();
  readonly subtitleMaskKey = new ViewKey<DuetSubtitleMask>();
  readonly audioRecordKey = new ViewKey<AudioRecordWidget>();
  readonly progressBarKey = new ViewKey<ChatProgressBar>();
  readonly switchTopicPanelKey = new ViewKey<ChatTopicSwitchPanel>();
  readonly titleBarKey = new ViewKey<VideoChatTitleBar>();
  readonly rippleAudioButtonKey = new ViewKey<RippleAudioButton>();
}
