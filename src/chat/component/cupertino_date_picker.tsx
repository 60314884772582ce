/*
 * Lets the learner choose a date on three wheels that turn independently and may for a while show
 * a day that does not exist or lies out of range. Each turn updates the selected day and reports
 * either a date or undefined. When all wheels have come to rest, those that differ from the
 * nearest allowed day are turned to it. Months count from 1 throughout and are converted only
 * where a Date is read or made.
 */
import type { ReactNode } from "react";
import { DateWheel } from "@/chat/component/date_wheel";
import type { Wheel } from "@/common/component/wheel";
import { dark } from "@/common/constant/colors";
import { ChineseCupertinoLocalizations as texts } from "@/common/model/chinese_cupertino_localizations";
import { measureText } from "@/toolkit/measure";
import { State, ViewKey } from "@/toolkit/state";
import "@/chat/component/cupertino_date_picker.css";

interface CupertinoDatePickerProps {
  initialDateTime: Date;
  minimumDate: Date;
  maximumDate: Date;
  /** Gets no date while the wheels show one that is out of range. */
  onDateTimeChanged: (date: Date | undefined) => void;
}

type Column = (typeof texts.datePickerDateOrder)[number];
/** Months count from 1. */
type Day = Record<Column, number>;

const fadedColor = 0xff999999;
const labelStyle = { size: 24, letterSpacing: -0.83 };

/**
 * The value in longest is used only to measure the label's width. A length of Infinity marks a
 * wheel whose rows are the values themselves; the others repeat after length rows.
 */
const columns = {
  year: { label: "年", textOf: texts.datePickerYear, longest: 2018, length: Infinity },
  month: { label: "月", textOf: texts.datePickerMonth, longest: 10, length: 12 },
  day: { label: "日", textOf: texts.datePickerDayOfMonth, longest: 10, length: 31 },
};

/** Chooses a date with a wheel each for the year, the month and the day. */
export class CupertinoDatePicker extends State<CupertinoDatePickerProps> {
  /**
   * The limits and the first day are read once, at construction; later changes of these props do
   * not reach the wheels.
   */
  private readonly minimum = dayOf(this.props.minimumDate);
  private readonly maximum = dayOf(this.props.maximumDate);
  private readonly initial = dayOf(this.props.initialDateTime);
  private readonly widths = {
    year: widthOf("year"),
    month: widthOf("month"),
    day: widthOf("day"),
  };
  private readonly wheels = {
    year: new ViewKey<Wheel>(),
    month: new ViewKey<Wheel>(),
    day: new ViewKey<Wheel>(),
  };
  private selected = this.initial;

  /** The day that the wheels return to; the selected one when that can be chosen. */
  private get nearest(): Day {
    // The order matters: the month's limits depend on the clamped year, the day's on both. With a
    // minimum of 15 March 2020 and a much later maximum, 10 February 2020 becomes month 3 and then
    // day 15, while 20 May 2019 becomes 20 May 2020.
    const { minimum, maximum, selected } = this;
    const year = clamp(selected.year, minimum.year, maximum.year);
    const isFirstYear = year === minimum.year;
    const isLastYear = year === maximum.year;
    const month = clamp(
      selected.month,
      isFirstYear ? minimum.month : 1,
      isLastYear ? maximum.month : 12,
    );
    const day = clamp(
      selected.day,
      isFirstYear && month === minimum.month ? minimum.day : 1,
      isLastYear && month === maximum.month ? maximum.day : daysIn(year, month),
    );
    return { year, month, day };
  }

  private change(column: Column, value: number): void {
    // A new object replaces the old one, since selected starts out as the same object as initial.
    // The lines below rely on the callback having run by then.
    this.setState(() => (this.selected = { ...this.selected, [column]: value }));
    const { nearest, selected } = this;
    const { year, month, day } = nearest;
    // The wheel is about to leave a day that the month lacks; its last day holds already.
    const lacksDay = selected.day > daysIn(selected.year, selected.month);
    // With 31 April on the wheels and a wide range, nearest is 30 April; lacksDay lets the day
    // differ, so 30 April is reported instead of undefined.
    const isInRange =
      selected.year === year && selected.month === month && (selected.day === day || lacksDay);
    this.props.onDateTimeChanged(isInRange ? new Date(year, month - 1, day) : undefined);
  }

  private returnToRange(): void {
    const { nearest, selected, wheels } = this;
    // Every wheel calls this when it rests, but only the last one to stop gets past this line, so
    // no wheel is turned while another is still moving.
    if (Object.values(wheels).some((wheel) => wheel.state?.isMoving)) return;
    for (const column of texts.datePickerDateOrder) {
      const wheel = wheels[column].state;
      const way = nearest[column] - selected[column];
      // Adds the difference to the row instead of using the value as a row, because a wheel may
      // have gone round. Row 14 shows month 2; to reach month 3 it turns to row 15, not back to
      // row 3.
      if (wheel && way !== 0) wheel.turnTo(wheel.row + way);
    }
  }

  private colorOf(column: Column, value: number): number {
    const { nearest, selected } = this;
    // Days are judged one by one: in April only 31 is faded. For the year and month the row's
    // value plays no part, so the whole wheel takes one colour.
    if (column === "day") return value > daysIn(selected.year, selected.month) ? fadedColor : dark;
    // With the year out of range only the year fades, since the month cannot be judged before the
    // year is settled.
    if (column === "month" && nearest.year !== selected.year) return dark;
    return nearest[column] === selected[column] ? dark : fadedColor;
  }

  protected build(): ReactNode {
    return (
      <div className="date-picker">
        {texts.datePickerDateOrder.map((column) => this.buildWheel(column))}
      </div>
    );
  }

  private buildWheel(column: Column): ReactNode {
    const { label, textOf, length } = columns[column];
    // Turns an endless row into a value from 1 to length: for months, row 0 gives 12 and row 13
    // gives 1.
    const valueOf = (row: number) => (length === Infinity ? row : wrap(row - 1, length) + 1);
    return (
      <DateWheel
        key={column}
        viewKey={this.wheels[column]}
        initialRow={this.initial[column]}
        label={label}
        labelWidth={this.widths[column]}
        textOf={(row) => textOf(valueOf(row))}
        colorOf={(row) => this.colorOf(column, valueOf(row))}
        onChanged={(row) => this.change(column, valueOf(row))}
        onRest={() => this.returnToRange()}
      />
    );
  }
}

function dayOf(date: Date): Day {
  return { year: date.getFullYear(), month: date.getMonth() + 1, day: date.getDate() };
}

function daysIn(year: number, month: number): number {
  // Day 0 is the day before the first of a month. As Date counts months from 0, a month counted
  // from 1 already points to the following one: 2024 and 2 give 29.
  return new Date(year, month, 0).getDate();
}

function widthOf(column: Column): number {
  const { textOf, longest } = columns[column];
  return Math.ceil(measureText(textOf(longest), labelStyle).width);
}

function clamp(value: number, lowest: number, highest: number): number {
  return Math.min(Math.max(value, lowest), highest);
}

function wrap(value: number, length: number): number {
  // The remainder keeps the sign of a negative value, so length is added before the second
  // remainder: -1 with 12 gives 11.
  return ((value % length) + length) % length;
}
