import { LessonInteractType, LessonStatusType } from "@/common/model/lesson_types";
import { isWellRead, RecordSentenceLevel } from "@/course/model/speech_result";
import type { Video } from "@/course/model/video";
import {
  ChangeEnterFromAction,
  ChangePlayerAction,
  ChangeSentenceIndexAction,
  EndClassAction,
  FollowReadAction,
  FollowReadResultAction,
  JumpToPlayVideoAction,
  ListenAgainAction,
  NextAction,
  ReadAgainAction,
  SeekToPlayVideoAction,
} from "@/course/redux/action/enhance_class_action";
import type { EnhanceClassState, ScoreResult } from "@/course/redux/state/enhance_class_state";
import { combineReducers, typedReducer } from "@/packages/kw_redux/store";
import { Alog } from "@/packages/zr_alog/alog";

const { excellent, middle, bad } = RecordSentenceLevel;
const anyBranch = "-1";

/** Answers to readings take turns. */
let feedbackCount = 0;

export const enhanceClassReducer = combineReducers<EnhanceClassState>([
  typedReducer(FollowReadResultAction, (state, { scoreResult }) =>
    logged("followReadResultReducer", afterReading(state, scoreResult)),
  ),
  typedReducer(FollowReadAction, (state) =>
    logged("followReadReducer", state.copyWith({ status: "FollowReading", turn: "signal" })),
  ),
  typedReducer(ChangeSentenceIndexAction, (state, { index, fromSentenceList }) => {
    const { lesson } = state;
    const videoKey = lesson.videoKeyForSubtitle(lesson.subtitleList[index]);
    if (videoKey === undefined) return state;
    const begin = lesson.videoForVideoKey(videoKey)?.followSlice.begin ?? 0;
    return logged(
      "changeSentenceIndexReducer",
      state.playFrom(fromSentenceList ? begin : 0, { videoKey, status: "Classing" }),
    );
  }),
  typedReducer(ListenAgainAction, (state) =>
    logged(
      "listenAgainReducer",
      state.playFrom(state.classStartTime, {
        status: "ScoreEnd",
        turn: "over",
        isListenAgain: true,
      }),
    ),
  ),
  typedReducer(ReadAgainAction, (state) =>
    logged(
      "readAgainReducer",
      state.playFrom(state.followReadStartTime ?? 0, { status: "FollowReading", turn: "signal" }),
    ),
  ),
  typedReducer(NextAction, (state) => {
    const videoKey = branchOf(state.video, state.scoreResult?.level ?? bad);
    return logged(
      "nextReducer",
      videoKey
        ? state.playFrom(0, { videoKey, status: "Classing" })
        : state.copyWith({ status: "ClassEnd", hasEnded: true }),
    );
  }),
  typedReducer(EndClassAction, (state) => {
    const isOpen = (state.lesson.status ?? 0) <= LessonStatusType.classing;
    const lesson = isOpen
      ? state.lesson.copyWith({ status: LessonStatusType.classFinished })
      : state.lesson;
    // What was heard again has stopped the film, which now plays to its end.
    const isPaused = state.isPaused && !state.isListenAgain;
    return logged(
      "classEndReducer",
      state.copyWith({
        lesson,
        status: "ClassEnd",
        hasEnded: true,
        isListenAgain: false,
        isPaused,
      }),
    );
  }),
  typedReducer(JumpToPlayVideoAction, (state, { videoKey }) =>
    logged(
      "jumpPlayVideoActionReducer",
      state.lesson.videoForVideoKey(videoKey)
        ? state.playFrom(0, { videoKey, status: "Classing" })
        : state.copyWith(),
    ),
  ),
  typedReducer(SeekToPlayVideoAction, (state, { milliseconds }) =>
    logged("seekToPlayVideoActionReducer", state.playFrom(milliseconds)),
  ),
  typedReducer(ChangeEnterFromAction, (state, { enterFrom }) => state.copyWith({ enterFrom })),
  typedReducer(ChangePlayerAction, (state, { changes }) => state.copyWith(changes)),
]);

function logged(reducer: string, state: EnhanceClassState): EnhanceClassState {
  void Alog.info("QZClassReducer", `${reducer}: ${state}`);
  return state;
}

function afterReading(state: EnhanceClassState, scoreResult: ScoreResult): EnhanceClassState {
  const { normal, enhancedExceptGood } = LessonInteractType;
  const { interactType } = state.lesson;
  const isGood = scoreResult.level === excellent;
  if (interactType === normal || (interactType === enhancedExceptGood && isGood)) {
    const videoKey = branchOf(state.video, scoreResult.level);
    if (!videoKey) return state.copyWith({ scoreResult, status: "ClassEnd", hasEnded: true });
    return state.playFrom(0, { videoKey, status: "ScoreEnd", scoreResult });
  }
  const result = { scoreResult, status: "ScoreEnd", turn: "over" } as const;
  const videoId = state.isInteractive ? feedbackFilm(state, scoreResult.level) : undefined;
  return videoId ? state.playFrom(0, { ...result, videoId }) : state.copyWith(result);
}

function branchOf(video: Video | undefined, level: RecordSentenceLevel): string | undefined {
  if (level === excellent) return video?.goodBranches.get(anyBranch)?.[0];
  if (level === middle) return video?.normalBranches.get(anyBranch)?.[0];
  return video?.badBranches.get(anyBranch)?.[0];
}

function feedbackFilm(state: EnhanceClassState, level: RecordSentenceLevel): string | undefined {
  feedbackCount++;
  const key = isWellRead(level) ? level : bad;
  const answers = state.video?.feedbackVideoIdsV2.get(String(key));
  if (!answers?.length) return undefined;
  return state.lesson.videoForVideoKey(answers[feedbackCount % answers.length])?.vid;
}
