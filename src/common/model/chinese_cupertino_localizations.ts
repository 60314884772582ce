import { twoDigits } from "@/common/util/number_text";

/** How dates and times read on wheels, and how they are read out. */
export const ChineseCupertinoLocalizations = {
  datePickerDateOrder: ["year", "month", "day"],
  datePickerYear: (year: number) => `${year}年`,
  datePickerMonth: (month: number) => `${month}月`,
  datePickerDayOfMonth: (day: number) => `${day}日`,
  datePickerHour: twoDigits,
  datePickerHourSemanticsLabel: (hour: number) => `${hour}时`,
  datePickerMinute: twoDigits,
  datePickerMinuteSemanticsLabel: (minute: number) => `${minute}分`,
} as const;
