/*
 * Passes requests about calendar entries to the host and narrows the replies to an id or a
 * boolean. The id from `addCalendarEvent` is what the other calls need to find the entry, so a
 * caller who wants to move or remove it later has to keep it.
 */
import { calendarChannel } from "@/channels/calendar";
import { booleanReply, typedReply } from "@/common/plugin/host_reply";

/** Reminders in the phone's calendar. Times are in milliseconds since the epoch. */
export class CalendarPlugin {
  static readonly instance = new CalendarPlugin();

  private constructor() {}

  /** Answers the entry's id. */
  addCalendarEvent(
    title: string,
    desc: string,
    start: number,
    end: number,
  ): Promise<string | null> {
    const reply = calendarChannel.invoke("addCalendarEvent", { title, desc, start, end });
    return typedReply(reply, "string");
  }

  /**
   * Only the times are sent; title and description cannot be changed this way.
   */
  async updateCalendarEvent(eventId: string, start: number, end: number): Promise<boolean> {
    const reply = calendarChannel.invoke("updateCalendarEvent", { eventId, start, end });
    return booleanReply(reply);
  }

  async removeCalendarEvent(eventId: string): Promise<boolean> {
    return booleanReply(calendarChannel.invoke("removeCalendarEvent", { eventId }));
  }

  async isEventExists(eventId: string): Promise<boolean> {
    const reply = calendarChannel.invoke("eventExists", { eventId });
    return booleanReply(reply);
  }
}
