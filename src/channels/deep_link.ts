import { EventChannel } from "@/toolkit/channel";

/**
 * A link of the web that opens the app: its page's name and its query. The pages are "classpage" and
 * "challenge" with a `lesson_id`; "coursepage" with a `course_id`; "video_chat", "chat_invite" and
 * "dialog_share" with `room_id`, `inviter_id` and `topic_id`; "jump" with `from=word_calendar`, which
 * reminders in the calendar hold; "hero_notice" and "hero_success".
 */
export interface DeepLinkEvent {
  method: "deepLink";
  args?: { page?: string; params?: Record<string, string> };
}

/** The link that starts the app comes once the app listens. */
export const deepLinkEvents = new EventChannel<DeepLinkEvent>("com.qz.mirelo/deep_link");
