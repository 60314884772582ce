import type { WordItem } from "@/word/model/word_card";

/** An item of a video feed. */
export interface VideoFeed {
  videoId?: string | undefined;
  wordItem?: WordItem | undefined;
  /** Absent for videos that belong to no course. */
  lessonId?: string | undefined;
  courseId?: string | undefined;
}
