import type { ScoreResult } from "@/course/redux/state/enhance_class_state";

/** What can happen in a lesson. */
export type ClassAction =
  | { type: "followRead" | "listenAgain" | "readAgain" | "next" | "endClass" }
  | { type: "followReadResult"; scoreResult: ScoreResult }
  /** Chosen from the list, a sentence begins where it is spoken. */
  | { type: "changeSentenceIndex"; index: number; fromSentenceList: boolean }
  | { type: "jumpToPlayVideo"; videoKey: string | undefined }
  | { type: "seekToPlayVideo"; milliseconds: number }
  | { type: "changeEnterFrom"; enterFrom: string };
