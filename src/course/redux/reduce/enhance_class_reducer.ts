import { LessonInteractType, LessonStatusType } from "@/common/model/lesson_types";
import { RecordSentenceLevel } from "@/course/model/speech_result";
import type { Video } from "@/course/model/video";
import type { ClassAction } from "@/course/redux/action/enhance_class_action";
import type { EnhanceClassState, ScoreResult } from "@/course/redux/state/enhance_class_state";

const { excellent, middle, bad } = RecordSentenceLevel;
const anyBranch = "-1";

/** Answers to readings take turns. */
let feedbackCount = 0;

export function reduceClass(state: EnhanceClassState, action: ClassAction): EnhanceClassState {
  const { lesson, video } = state;
  switch (action.type) {
    case "followReadResult":
      return afterReading(state, action.scoreResult);
    case "followRead":
      return state.copyWith({ status: "FollowReading" });
    case "changeSentenceIndex": {
      const videoKey = lesson.videoKeyForSubtitle(lesson.subtitleList[action.index]);
      if (videoKey === undefined) return state;
      const begin = lesson.videoForVideoKey(videoKey)?.followSlice.begin ?? 0;
      const startPlayTime = action.fromSentenceList ? begin : 0;
      return state.copyWith({ videoKey, startPlayTime, status: "Classing", replay: true });
    }
    case "listenAgain":
      if (!video?.vid) return state.copyWith();
      return state.copyWith({
        videoId: video.vid,
        startPlayTime: state.classStartTime,
        status: "ScoreEnd",
        replay: true,
      });
    case "readAgain":
      if (!video?.vid) return state.copyWith();
      return state.copyWith({
        videoId: video.vid,
        startPlayTime: state.followReadStartTime ?? 0,
        status: "FollowReading",
        replay: true,
      });
    case "next": {
      const videoKey = branchOf(video, state.scoreResult?.level ?? bad);
      if (!videoKey) return state.copyWith({ status: "ClassEnd" });
      return state.copyWith({ videoKey, startPlayTime: 0, status: "Classing" });
    }
    case "endClass": {
      const isOpen = (lesson.status ?? 0) <= LessonStatusType.classing;
      const finished = lesson.copyWith({ status: LessonStatusType.classFinished });
      return state.copyWith({ lesson: isOpen ? finished : lesson, status: "ClassEnd" });
    }
    case "jumpToPlayVideo": {
      const { videoKey } = action;
      if (!lesson.videoForVideoKey(videoKey)) return state.copyWith();
      return state.copyWith({ videoKey, startPlayTime: 0, status: "Classing", replay: true });
    }
    case "seekToPlayVideo":
      return state.copyWith({ startPlayTime: action.milliseconds, replay: true });
    case "changeEnterFrom":
      return state.copyWith({ enterFrom: action.enterFrom });
  }
}

function afterReading(state: EnhanceClassState, scoreResult: ScoreResult): EnhanceClassState {
  const { normal, enhancedExceptGood, feedback } = LessonInteractType;
  const { interactType } = state.lesson;
  const isGood = scoreResult.level === excellent;
  if (interactType === normal || (interactType === enhancedExceptGood && isGood)) {
    const videoKey = branchOf(state.video, scoreResult.level);
    if (!videoKey) return state.copyWith({ scoreResult, status: "ClassEnd" });
    return state.copyWith({ videoKey, startPlayTime: 0, status: "ScoreEnd", scoreResult });
  }
  const videoId = interactType === feedback ? feedbackFilm(state, scoreResult.level) : undefined;
  const film = videoId && { videoId, startPlayTime: 0 };
  return state.copyWith({ ...film, scoreResult, status: "ScoreEnd" });
}

function branchOf(video: Video | undefined, level: RecordSentenceLevel): string | undefined {
  if (level === excellent) return video?.goodBranches.get(anyBranch)?.[0];
  if (level === middle) return video?.normalBranches.get(anyBranch)?.[0];
  return video?.badBranches.get(anyBranch)?.[0];
}

function feedbackFilm(state: EnhanceClassState, level: RecordSentenceLevel): string | undefined {
  feedbackCount++;
  const key = level === excellent || level === middle ? level : bad;
  const answers = state.video?.feedbackVideoIdsV2.get(String(key));
  if (!answers?.length) return undefined;
  return state.lesson.videoForVideoKey(answers[feedbackCount % answers.length])?.vid;
}
