import type {
  Branches,
  ClassKind,
  FilmLine,
  Progress,
  TeacherCard,
} from "@/channels/service/course";
import type { RedPacket } from "@/channels/service/red_packet";
import type { Id } from "@/channels/service/values";

/** A part of the dialogue: somebody else's line, or the learner's. */
export interface DialogueClip {
  /** A file in one of the archives. */
  video_name: string;
  /** One line. */
  subtitle: FilmLine[];
  /** What comes after a line that is only heard. */
  next_branch?: string;
  /** What comes after a good and after a bad reading. The last clips have neither. */
  good_branches?: Branches;
  bad_branches?: Branches;
}

export interface Dialogue {
  course_id: Id;
  /** 7: there is no class to go back to. */
  interact_type: ClassKind;
  /** What is to be done. */
  target: string;
  /** The id of a film that shows before the start. */
  teaching_vid?: string;
  challenge_videos: Record<string, DialogueClip>;
  /** The key of the first clip. */
  challenge_root_id: string;
}

/** A dialogue that the learner takes a part in. */
export interface Challenge {
  teacher: Pick<TeacherCard, "name" | "avatar">;
  lesson_data: Dialogue;
  /** "-1" is none. */
  next_lesson: Id;
  /**
   * The addresses of ZIP files with the clips. The challenge begins as soon as the first one is there.
   * A name ends in its version, "coffee_v2.zip": then the app deletes older ones.
   */
  zip_urls: string[];
  /** The only one, where `zip_urls` is empty. */
  zip_url?: string;
}

/** What the service makes of a challenge. */
export interface ChallengeVerdict {
  score?: number;
  status?: Progress;
  /** What to do next: 0 nothing, 1 try again, 2 try for a high score, 3 share it, 4 the next lesson. */
  bottom_arrow?: number;
  /** What to say to the learner, and what in its place once she has passed. */
  share_text?: string;
  share_text_extra?: string;
  /** After a failure: takes turns with that text whenever she switches the English lines. */
  click_hint_text?: string;
  /** All that the lesson has paid her. The first one counts before the second. */
  scholar_ship?: number;
  scholarship?: number;
  red_packets?: RedPacket[];
  /** 1: she has had the lesson's packet for a high score before. */
  had_high_red_packet?: number;
  /** Names this very challenge to `challenge_vids`. */
  timestamp?: Id;
}

/** Without `bottom_arrow` there is no result to show. */
export interface BestChallenge extends ChallengeVerdict {
  /** 0: she did without the English lines. */
  use_subtitle: number;
  /** In the order of the dialogue. */
  videos: ChallengeFilm[];
}

export interface ChallengeFilm {
  vid: string;
}

export interface ChallengeOutcome {
  lesson_id: string;
  /** 1: the English lines were shown. */
  use_subtitle: 0 | 1;
  /** 1 for one that failed. */
  status: 0 | 1;
  score?: number;
  /** Empty: the films come by `challenge_vids`. */
  vids?: string[];
}

/** The challenges of lessons: dialogues on film in which the learner is filmed as well. */
export interface ChallengeRoutes {
  "GET /qz_course/v2/challenge": { args: { lesson_id: Id }; data: Challenge };
  /** The learner begins it. */
  "POST /qz_course/v1/challenge": { args: { lesson_id: Id } };
  /**
   * Of a challenge that was passed the app takes only packets and `timestamp` from here, and the rest
   * from "challenge_share". JSON.
   */
  "POST /qz_course/v2/end_challenge": {
    args: ChallengeOutcome & {
      /** 0 for one that failed. */
      type: number;
    };
    data: ChallengeVerdict;
  };
  /** Her best challenge of a lesson; none before the first. */
  "GET /qz_course/v2/challenge_share/:id": {
    args: {
      /** 1 */
      acquire_type: number;
      /** 1: without the films. */
      ignore_video: number;
    };
    data: { challenge_info?: BestChallenge };
  };
  /** With these the host uploads the films: see `video_upload.ts`. */
  "GET /qz_course/v1/upload_signature": { data: { auth: string; user_key: Id } };
  /** The ids that they were given there, in the order of the dialogue. JSON. */
  "POST /qz_course/v2/challenge_vids": {
    args: { lesson_id: Id; timestamp: Id; vids: readonly string[] };
  };
}
