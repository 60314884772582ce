import type { Id } from "@/channels/service/values";

/**
 * How a lesson is taken. The learner reads aloud, and then: with 1 the next clip goes by how she has
 * read, with 2 only after a good reading, with 3 she chooses how to go on, with 4 a film answers her
 * first. With 8 she watches an upright film, with 9 one that lies on its side, with 5 a free extra.
 * 7 has no class, only its challenge.
 */
export type ClassKind = number;

/**
 * How far a learner is with a lesson: 0 is not begun, 1 in the class, 2 behind it, 3 in the challenge;
 * 4 has failed, 5 has passed with subtitles, 6 without, 7 with a high score.
 */
export type Progress = number;

/** A line of a film. Times count from the film's start, in milliseconds. */
export interface FilmLine {
  English: string;
  Chinese: string;
  start: number;
  end: number;
  /** 1 is read by the learner, 2 is not. */
  type?: number;
  /** So much longer than the line she may take to read it. */
  countdown?: number;
  /** May be said in its place. */
  alternative_english?: string;
}

export interface TeacherCard {
  id: Id;
  name: string;
  avatar: string;
  intro?: string;
  /** What is good about her; four of them are shown. */
  label?: string[];
  /** Without use as yet. */
  user_id?: Id;
}

export interface DescriptionBlock {
  /** 1 is a text, 2 the address of a picture. */
  type: number;
  value: string;
}

export interface CourseFacts {
  id: Id;
  name: string;
  /** What one learns in it. */
  target?: string;
  /** Takes the target's place. */
  description?: DescriptionBlock[];
  cover_image: string;
  price: number;
  /** 1: its challenges bring no money. */
  no_red_packet?: number;

  // Without use as yet.
  foreign_name?: string;
  teacher_id?: Id;
  status?: number;
  create_time?: number;
  last_update_time?: number;
}

export interface CourseCounts {
  /** With a class to read in. */
  lessons: number;
  /** To be watched only. */
  pure_video_lessons: number;
  challenge_lessons: number;
  /** Challenges that the learner has passed. */
  challenge_complete: number;
}

/** A course among others. */
export interface CourseCard {
  id: Id;
  course: CourseFacts;
  teacher?: TeacherCard;
  /** 1 for who owns it. */
  has_bought: number;
  first_lesson: Id;
  /** Empty for who has not begun. */
  latest_taken_lesson?: Id;
  /** For the courses that she owns. */
  count_info?: CourseCounts;
  /** Without use as yet. */
  latest_taken_vid?: string;
}

export interface LessonRow {
  id: Id;
  name: string;
  cover_image: string;
  /** 4 is still to come, 1 is there. */
  status: number;
  /** 2 can be taken by everybody, 1 by who owns the course. */
  free: number;
  interact_type: ClassKind;
  /** 1 has a challenge, 2 none. */
  interact_type_challenge: number;

  // Without use as yet.
  /** Its length. */
  seconds?: number;
  difficulty?: number;
  create_time?: number;
  last_update_time?: number;
}

export interface LessonState {
  status: Progress;
  /** Of the best challenge. */
  score?: number;
  /** What the challenge brings, or has brought; an amount as "￥1.5" stands out. */
  text?: string;
}

/** Without use as yet. */
export interface LessonFigures {
  lesson_taken_count?: number;
  challenge_complete_count?: number;
}

/** A course with its lessons. */
export interface CoursePage {
  course: CourseFacts;
  teacher: TeacherCard;
  /** In their order. */
  lessons: LessonRow[];
  /** By the lesson's id, as the next one. Without these two the phone does not keep the course. */
  status: Record<string, LessonState>;
  stat_infos: Record<string, LessonFigures>;
  count_info: CourseCounts;
  /** 1 for who owns it. */
  has_bought: number;
  /** How many learners own it. */
  purchased_number?: number;
}

/** The keys of clips, of which the first counts, under "-1". */
export type Branches = Record<string, string[]>;

/** A stretch of a clip. */
export interface Slice {
  begin_ms: number;
  end_ms: number;
}

/** A place in a lesson. */
export interface ClipPosition {
  video_id: string;
  begin_ms: number;
  play_completed: boolean;
}

export interface FilmSize {
  width: number;
  height: number;
}

/** A film in which the teacher says something, and then leaves time to read. */
export interface Clip {
  /** The film's id. */
  vid: string;
  size?: FilmSize;
  /** What the learner reads, and when; empty in a clip that is only watched. */
  subtitle: FilmLine[];
  /** Where the teacher begins: to hear her again starts here. */
  follow_slice?: Slice;
  /** What comes next after a good, a middling and a bad reading. Nothing follows the last clip. */
  good_branches: Branches;
  normal_branches: Branches;
  bad_branches: Branches;
  /** Clips that answer a good ("1"), a middling ("2") and a bad ("3") reading, taken by turns. */
  feedback_video_ids_v2?: Branches;

  // Without use as yet.
  token?: string;
  type?: number;
  video_name?: string;
  class_jump_pos?: ClipPosition;
  no_voice_branches?: Branches;
  negative_branches?: Branches;
  positive_branches?: Branches;
  waiting_slice?: Slice;
  repeat_slice?: Slice;
  score_slice?: Slice;
}

export interface ClassContent {
  course_id: Id;
  name: string;
  interact_type: ClassKind;
  /** 1 has a challenge, 2 none. */
  interact_type_challenge: number;
  lesson_videos: Record<string, Clip>;
  /** The key of the first clip. */
  lesson_root_id: string;
  /** The keys of all clips with something to read, in their order. */
  text_videos: string[];

  // Without use as yet: challenges have a route of their own.
  challenge_videos?: Record<string, Clip>;
  challenge_root_id?: string;
}

/** A lesson to be taken. */
export interface ClassLesson {
  lesson_id: Id;
  status: Progress;
  teacher: TeacherCard;
  lesson_data: ClassContent;

  // Without use as yet.
  /** For how many seconds the films can be had. */
  expr?: number;
  /** "-1" is none. */
  next_lesson?: Id;
  zip_url?: string;
}

/** Somebody who has just won something. */
export interface Winner {
  text: string;
  avatar: string;
}

/** Courses and their classes. */
export interface CourseRoutes {
  "GET /qz_course/v1/homepage": { data: { courses: CourseCard[] } };
  "GET /qz_course/v1/course/:id": { data: CoursePage };
  "GET /qz_course/v1/class": { args: { lesson_id: Id }; data: ClassLesson };
  /** The learner begins a class. */
  "POST /qz_course/v1/class": { args: { lesson_id: Id } };
  /** She has come to its end. Sent as a form with parts. */
  "POST /qz_course/v1/end_class": { args: { lesson_id: Id } };
  /** For the page of a course. */
  "GET /qz_pay/v1/red_packet_broadcast": {
    args: { course_id: Id; count: number };
    data: { broadcast: Winner[] };
  };
  /** What to say to who is asked for praise in the app's store. */
  "GET /qz_course/v1/praise_pop_window_config": {
    data: {
      text: string;
      /** Each is asked once. */
      version: number;
      /** On a later day than this one, in milliseconds since the epoch; without it, than today. */
      time?: number;
    };
  };
}
