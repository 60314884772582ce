/*
 * Runs the calendar calls against the demo phone: an entry is added, found and moved, then read
 * from the phone's own calendar to see that its title and text survived the move.
 */
import { expect, test } from "vitest";
import { CalendarPlugin } from "@/common/plugin/calendar_plugin";
import { calendarEntries } from "../../../demo/phone/calendar";
import { startPhone } from "../../../demo/phone/phone";

test("a reminder stands in the phone's calendar and can be moved", async () => {
  await startPhone({ frame: false });
  const calendar = CalendarPlugin.instance;
  const id = (await calendar.addCalendarEvent("背单词", "每天十分钟", 1000, 2000))!;
  expect(await calendar.isEventExists(id)).toBe(true);
  expect(await calendar.updateCalendarEvent(id, 3000, 4000)).toBe(true);
  expect(calendarEntries()[id]).toEqual({
    title: "背单词",
    desc: "每天十分钟",
    start: 3000,
    end: 4000,
  });
  // An id the phone does not know gives false, not an error.
  expect(await calendar.updateCalendarEvent("0", 3000, 4000)).toBe(false);
});
