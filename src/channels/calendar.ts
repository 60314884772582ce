import { MethodChannel } from "@/toolkit/channel";

/** Times are in milliseconds since the epoch. */
export interface CalendarMethods {
  /** Answers the entry's id. */
  addCalendarEvent(args: { title: string; desc: string; start: number; end: number }): string;
  updateCalendarEvent(args: { eventId: string; start: number; end: number }): boolean;
  eventExists(args: { eventId: string }): boolean;
}

export const calendarChannel = new MethodChannel<CalendarMethods>("com.qz.mirelo/calendar_plugin");
