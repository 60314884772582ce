import { LessonType } from "@/common/model/lesson_types";
import { RecordSentenceLevel } from "@/course/model/speech_result";
import { RecorderPlugin } from "@/course/plugin/recorder_plugin";
import {
  FollowReadResultAction,
  StartRecordAction,
} from "@/course/redux/action/enhance_class_action";
import type { EnhanceClassState, ScoreResult } from "@/course/redux/state/enhance_class_state";
import { typedMiddleware } from "@/packages/kw_redux/store";
import { Alog } from "@/packages/zr_alog/alog";

const info = (text: string) => void Alog.info("QZClassMiddleware", text);

/** Has the sentence of the moment recorded and scored. */
export const startRecordMiddleware = typedMiddleware<EnhanceClassState, StartRecordAction>(
  StartRecordAction,
  (store) => {
    const { lesson, subtitle, videoKey, videoId = "" } = store.state;
    if (!subtitle) return;
    const { english, chinese } = subtitle;
    const finish = (result: Omit<ScoreResult, "english" | "chinese">) => {
      const { turn, videoKey: currentKey } = store.state;
      const isAwaited = turn === "recording" || turn === "scoring";
      // A score may come when the learner has moved on.
      if (!isAwaited || currentKey !== videoKey) return;
      store.dispatch(new FollowReadResultAction({ ...result, english, chinese }));
    };
    info("录音状态：开始录音");
    RecorderPlugin.instance.startSentenceRecording({
      lessonId: lesson.lessonId ?? "",
      lessonType: LessonType.classType,
      videoId,
      subtitle,
      onResult: ({ score, level, badWords = [] }) => {
        const text = `videoKey = ${videoKey}，level = ${RecordSentenceLevel[level]}`;
        info(`录音状态：获得录音得分，${text}，english = ${english}`);
        finish({ score, level, badWords });
      },
      // What could not be scored is read again, or goes the way of a bad reading.
      onFailure: () => {
        const text = `videoKey = ${videoKey}，english = ${english}`;
        info(`录音状态：录音处理出错，按照打分差处理，${text}`);
        finish({ score: 0, level: RecordSentenceLevel.fail, badWords: [] });
      },
    });
  },
);
