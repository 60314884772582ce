/*
 * Keeps the phone's calendar as one JSON object in `localStorage`, entries by id, and answers the
 * app's calendar channel from it. Each change reads the whole object and writes it back.
 */
import { calendarChannel } from "@/channels/calendar";
import type { Phone } from "./host";

interface Entry {
  title: string;
  desc: string;
  start: number;
  end: number;
}

const key = "phone/calendar";

/** The entries by their ids. */
export function calendarEntries(): Record<string, Entry> {
  return JSON.parse(localStorage.getItem(key) ?? "{}") as Record<string, Entry>;
}

export function serveCalendar(phone: Phone): void {
  const put = (id: string, entry: Entry) =>
    localStorage.setItem(key, JSON.stringify({ ...calendarEntries(), [id]: entry }));

  phone.serve(calendarChannel, {
    addCalendarEvent: (entry) => {
      const id = String(Date.now());
      put(id, entry);
      return id;
    },
    // Fields that come with the call replace the old ones and the rest stay. An unknown id gives
    // false and writes nothing.
    updateCalendarEvent: ({ eventId, ...times }) => {
      const entry = calendarEntries()[eventId];
      if (!entry) return false;
      put(eventId, { ...entry, ...times });
      return true;
    },
    removeCalendarEvent: ({ eventId }) => {
      // Copies all entries but this one; an unknown id changes nothing and still gives true.
      const { [eventId]: _, ...others } = calendarEntries();
      localStorage.setItem(key, JSON.stringify(others));
      return true;
    },
    eventExists: ({ eventId }) => eventId in calendarEntries(),
  });
}
