import { slot } from "@/common/util/slot";
import type { Completer } from "@/toolkit/completer";
import { Live } from "@/toolkit/live";

// What the services below ask of the pages and managers above them.

/** Answers true after a sign-in. */
export const openLoginPage = slot<
  (args: {
    enterFrom: string;
    fromVideoChat: boolean;
    /** Whether the profile is completed after the sign-in; it is unless this says no. */
    checkProfile?: boolean;
  }) => Promise<boolean | null>
>("openLoginPage");

interface SupplementArgs {
  enterFrom: string;
  fromVideoChat: boolean;
  fromLogin: boolean;
}

export const openProfileSupplementPage = slot<(args: SupplementArgs) => Promise<void>>(
  "openProfileSupplementPage",
);

export const checkNeedSupplement =
  slot<(args: SupplementArgs) => Promise<boolean>>("checkNeedSupplement");

export const updatePhoneInfoForOneKeyLogin = slot<() => void>("updatePhoneInfoForOneKeyLogin");

export interface LinkSource {
  enterFrom: string;
  /** If not, the link leads into no call or chat, and to no foreign web page. */
  isFromService?: boolean;
}

export const openPageByUrl =
  slot<(url: string, source: LinkSource) => Promise<void>>("openPageByUrl");

export const openFeedbackPage = slot<() => Promise<void>>("openFeedbackPage");

export const showFeedbackReplayDialog = slot<() => Promise<void>>("showFeedbackReplayDialog");

export const acceptVideoChatInvite =
  slot<
    (args: {
      enterFrom: string;
      encryptUserId: string;
      roomId: string;
      scene: number;
      topicId: string | undefined;
    }) => Promise<void>
  >("acceptVideoChatInvite");

export const gotoCourseDetailPage =
  slot<(courseId: string, options: { enterFrom: string }) => Promise<void>>("gotoCourseDetailPage");

export const gotoClassOrChallengePageIfNeeded = slot<
  (lessonId: string, enterFrom: string) => Promise<void>
>("gotoClassOrChallengePageIfNeeded");

export const gotoChallengePageById =
  slot<
    (lessonId: string, options: { enterFrom: string; intentChallenge: boolean }) => Promise<void>
  >("gotoChallengePageById");

/** Fetches what the first lessons need, once per installation. */
export const downloadFirstLessonResource = slot<(resources: unknown[]) => Promise<void>>(
  "downloadFirstLessonResource",
);

/** Ends the recording of the learner's speech, if one runs. */
export const endRecording = slot<() => void>("endRecording");

// What they must know of them, who keep it up to date.

/** The English name of the word book that the word tab shows. */
export const currentWordTag = new Live<string | undefined>(undefined);

export const recorderState: { isRecordingNow: boolean; recordCompleter: Completer | undefined } = {
  isRecordingNow: false,
  recordCompleter: undefined,
};

export const appFlags = {
  /** The learner was sent to the phone's notification settings. */
  leaveAppToNotificationSetting: false,
  /** A link of the live quiz opened the app. */
  routedToWordHero: false,
};
