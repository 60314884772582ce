import type { PlayerFields, ScoreResult } from "@/course/redux/state/enhance_class_state";

// What can happen in a lesson.

/** The learner's turn has come. */
export class FollowReadAction {}

/** She hears the signal: what she reads is recorded and scored. */
export class StartRecordAction {}

export class FollowReadResultAction {
  constructor(readonly scoreResult: ScoreResult) {}
}

/** Chosen from the list, a sentence begins where it is spoken. */
export class ChangeSentenceIndexAction {
  constructor(
    readonly index: number,
    readonly fromSentenceList: boolean,
  ) {}
}

export class ListenAgainAction {}

export class ReadAgainAction {}

/** The lesson goes where the last score leads. */
export class NextAction {}

export class EndClassAction {}

export class JumpToPlayVideoAction {
  constructor(readonly videoKey: string | undefined) {}
}

export class SeekToPlayVideoAction {
  constructor(readonly milliseconds: number) {}
}

export class ChangeEnterFromAction {
  constructor(readonly enterFrom: string) {}
}

/** Changes how the lesson is played, not where it is. */
export class ChangePlayerAction {
  constructor(readonly changes: Partial<PlayerFields>) {}
}
