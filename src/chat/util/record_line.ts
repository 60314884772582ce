import { QZToast } from "@/common/component/toast";
import { RecordSentenceLevel, type SpeechResult } from "@/course/model/speech_result";
import { RecorderPlugin } from "@/course/plugin/recorder_plugin";
import { Alog } from "@/packages/zr_alog/alog";
import { Timer } from "@/toolkit/timer";

const failurePause = 500;
/** The recorder tells a score, or a failure, 12 s after the end at last. */
const scorePatience = 13_000;

type Recording = Omit<
  Parameters<RecorderPlugin["startVideoChatRecording"]>[0],
  "onResult" | "onFailure"
>;

/** How a line counts that cannot be scored. */
export const missedLine: SpeechResult = {
  score: 0,
  level: RecordSentenceLevel.fail,
  badWords: undefined,
  audioId: undefined,
};

/**
 * Records a line for as long as it may take, and has it scored; one that cannot be scored counts as
 * missed, unless `onFailure` knows better. The returned function says that the recording has ended
 * otherwise.
 */
export function recordLine(
  { duration, ...recording }: Recording & { duration: number },
  onResult: (result: SpeechResult) => void,
  onFailure = () => onResult(missedLine),
): () => void {
  const recorder = RecorderPlugin.instance;
  // The ring rests while another page lies over it; the microphone must not stay on.
  let timer = Timer.once(duration, () => {
    recorder.endRecording();
    // A page over this one may record itself, or close and cancel the recording: then nothing is told.
    timer = Timer.once(scorePatience, onFailure);
  });
  recorder.startVideoChatRecording({
    ...recording,
    onResult,
    onFailure: (error) => {
      timer.cancel();
      void Alog.error("record line", `audio record error:${error.message}`);
      QZToast.showToast("语音识别出错");
      Timer.once(failurePause, onFailure);
    },
  });
  return () => timer.cancel();
}
