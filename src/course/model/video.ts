import type { Clip, ClipPosition, FilmSize, Slice } from "@/channels/service/course";
import { Subtitle } from "@/course/model/subtitle";
import { asBool, asEnum, asInt, asList, asText, isMap, type JsonMap } from "@/toolkit/json";

enum VideoType {
  VideoTypeUnKnown,
  VideoTypeInteractive,
  VideoTypeNotInteractive,
  VideoTypeFeedbackGood,
  VideoTypeFeedbackMedium,
  VideoTypeFeedbackBad,
  VideoTypeFeedbackEmptyVoice,
}

/** A stretch of a clip, in milliseconds from its start. */
class VideoSlice {
  begin: number | undefined;
  end: number | undefined;

  static fromMap(this: void, map: unknown): VideoSlice {
    const slice = new VideoSlice();
    if (!isMap<Slice>(map)) return slice;
    slice.begin = asInt(map.begin_ms);
    slice.end = asInt(map.end_ms);
    return slice;
  }
}

/** Where a lesson goes on. */
export class VideoPosition {
  videoId: string | undefined;
  beginMs: number | undefined;
  playCompleted: boolean | undefined;

  static fromMap(this: void, map: unknown): VideoPosition {
    const position = new VideoPosition();
    if (!isMap<ClipPosition>(map)) return position;
    position.videoId = asText(map.video_id) ?? "";
    position.beginMs = asInt(map.begin_ms) ?? 0;
    position.playCompleted = asBool(map.play_completed) ?? false;
    return position;
  }

  toMap(): JsonMap {
    const { videoId = "", beginMs = 0, playCompleted = false } = this;
    return { video_id: videoId, begin_ms: beginMs, play_completed: playCompleted };
  }
}

/** Keys of clips of the same lesson, by what leads to them. */
type Branches = Map<string, string[]>;

/** One clip of a lesson. */
export class Video {
  vid: string | undefined;
  token: string | undefined;
  type = VideoType.VideoTypeUnKnown;
  classJumpPos = new VideoPosition();
  goodBranches: Branches = new Map();
  normalBranches: Branches = new Map();
  badBranches: Branches = new Map();
  noVoiceBranches: Branches = new Map();
  negativeBranches: Branches = new Map();
  positiveBranches: Branches = new Map();
  feedbackVideoIdsV2: Branches = new Map();
  followSlice = new VideoSlice();
  waitingSlice = new VideoSlice();
  repeatSlice = new VideoSlice();
  scoreSlice = new VideoSlice();
  subtitles: Subtitle[] = [];
  videoName: string | undefined;
  width: number | undefined;
  height: number | undefined;

  /** Nothing follows this clip. */
  get isLast(): boolean {
    const branches = [this.goodBranches, this.normalBranches, this.badBranches];
    return branches.every(({ size }) => size === 0);
  }

  static fromMap(this: void, map: unknown): Video {
    const video = new Video();
    if (!isMap<Clip>(map)) return video;
    video.subtitles = asList(map.subtitle, Subtitle.fromJson) ?? [];
    video.vid = asText(map.vid);
    video.token = asText(map.token);
    video.type = asEnum(map.type, VideoType, VideoType.VideoTypeUnKnown);
    video.classJumpPos = VideoPosition.fromMap(map.class_jump_pos);
    video.goodBranches = branchesOf(map.good_branches);
    video.normalBranches = branchesOf(map.normal_branches);
    video.badBranches = branchesOf(map.bad_branches);
    video.noVoiceBranches = branchesOf(map.no_voice_branches);
    video.negativeBranches = branchesOf(map.negative_branches);
    video.positiveBranches = branchesOf(map.positive_branches);
    video.feedbackVideoIdsV2 = branchesOf(map.feedback_video_ids_v2);
    video.followSlice = VideoSlice.fromMap(map.follow_slice);
    video.waitingSlice = VideoSlice.fromMap(map.waiting_slice);
    video.repeatSlice = VideoSlice.fromMap(map.repeat_slice);
    video.scoreSlice = VideoSlice.fromMap(map.score_slice);
    video.videoName = asText(map.video_name);
    if (isMap<FilmSize>(map.size)) {
      video.width = asInt(map.size.width);
      video.height = asInt(map.size.height);
    }
    return video;
  }
}

function branchesOf(json: unknown): Branches {
  if (!isMap(json)) return new Map();
  return new Map(Object.entries(json).map(([key, value]) => [key, asList(value, asText) ?? []]));
}
