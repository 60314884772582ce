import { MethodChannel } from "@/toolkit/channel";

/**
 * Reminders in the phone's calendar. Each comes every day, at the time of day of its `start`, which
 * is the first one. Times are in milliseconds since the epoch.
 */
interface CalendarMethods {
  /** Answers the reminder's id. */
  addCalendarEvent(args: { title: string; desc: string; start: number; end: number }): string;
  updateCalendarEvent(args: { eventId: string; start: number; end: number }): boolean;
  /** Answers true also for one that the learner has deleted. */
  removeCalendarEvent(args: { eventId: string }): boolean;
  eventExists(args: { eventId: string }): boolean;
}

export const calendarChannel = new MethodChannel<CalendarMethods>("com.qz.mirelo/calendar_plugin");
