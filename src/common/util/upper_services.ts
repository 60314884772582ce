import { slot } from "@/common/util/slot";
import type { CourseDetail, LessonContent } from "@/course/model/course_detail";
import type { Lesson } from "@/course/model/lesson";
import type { Completer } from "@/toolkit/completer";

// What the services below ask of the dialogs, pages and managers above them.

export interface DialogOptions {
  text?: string;
  subtext?: string;
  left?: string;
  right?: string;
  /** A tap outside does not close it. */
  modal?: boolean;
  barrierDismissible?: boolean;
  /** Shows it over a dialog that is up. */
  forceShow?: boolean;
}

/** Answers the caption of the tapped button; null when the dialog was closed without one. */
export const showCustomizedDialog =
  slot<(options: DialogOptions) => Promise<string | null>>("showCustomizedDialog");

export interface GeneralDialogOptions {
  title?: string;
  description?: string;
  buttonsText?: string[];
  onButtonsClick?: (() => void)[];
  barrierDismissible?: boolean;
}

export const showGeneralDialog =
  slot<(options: GeneralDialogOptions) => Promise<string | null>>("showGeneralDialog");

export const showTokenDialog =
  slot<
    (options: {
      imageUrl?: string;
      title?: string;
      text?: string;
      buttonTitle: string;
    }) => Promise<string | null>
  >("showTokenDialog");

export interface SheetItem {
  text: string;
  /** Runs once the sheet has closed. */
  onTap: () => void;
}

export const showActionSheet = slot<(items: SheetItem[]) => Promise<void>>("showActionSheet");

export const toastDurations = { short: 1000, middle: 1500, long: 2000 };

export const showToast = slot<(text: string, options?: { duration?: number }) => void>("showToast");

export const showHud =
  slot<(text: string, options?: { duration?: number; modal?: boolean }) => void>("showHud");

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

export const openPageByUrl =
  slot<(url: string, options: { enterFrom: string }) => Promise<void>>("openPageByUrl");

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

/** The English name of the word book that the word tab shows. */
export const currentWordTag = slot<() => string | undefined>("currentWordTag");

export const gotoCourseDetailPage =
  slot<(courseId: string, options: { enterFrom: string }) => Promise<void>>("gotoCourseDetailPage");

export const gotoClassOrChallengePageIfNeeded = slot<
  (
    lessonId: string,
    enterFrom: string,
    options?: {
      course?: CourseDetail;
      lesson?: LessonContent;
      /** Goes to the lesson, or to its challenge, without looking which is next. */
      directly?: "class" | "challenge";
    },
  ) => Promise<void>
>("gotoClassOrChallengePageIfNeeded");

export const gotoChallengePageById =
  slot<
    (lessonId: string, options: { enterFrom: string; intentChallenge: boolean }) => Promise<void>
  >("gotoChallengePageById");

export const getCourseDetail =
  slot<
    (
      courseId: string,
      success: (course: CourseDetail) => void,
      error: (msg: string) => void,
    ) => void
  >("getCourseDetail");

export const getClassDetail =
  slot<(lessonId: string, success: (lesson: Lesson) => void, error: (msg: string) => void) => void>(
    "getClassDetail",
  );

/** Fetches what the first lessons need, once per installation. */
export const downloadFirstLessonResource = slot<(resources: unknown[]) => Promise<void>>(
  "downloadFirstLessonResource",
);

/** What others must know of the speech recorder, which keeps it up to date. */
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

/** The unread messages that the messages tab counts. */
export const unreadCount = slot<() => number>("unreadCount");

/** Ends the recording of the learner's speech, if one runs. */
export const endRecording = slot<() => Promise<void>>("endRecording");

export interface RedeemPageArgs {
  redeemCode: string;
  courseId: string;
  courseName: string;
  enterFrom: string;
}

export const openRedeemPage = slot<(args: RedeemPageArgs) => void>("openRedeemPage");
