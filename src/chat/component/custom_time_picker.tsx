/*
 * Shows a sheet with a cancel and a confirm button above a date picker, and closes its route with
 * the outcome. The picker reports through `onDateTimeChanged` into `value`, and confirming hands
 * that field to the route, while cancelling passes nothing.
 */
import type { ReactNode } from "react";
import { CupertinoDatePicker } from "@/chat/component/cupertino_date_picker";
import { blue } from "@/common/constant/colors";
import { Box, Column, Row } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

const oldestAge = 120;

interface CustomTimePickerProps {
  initialDateTime?: Date | undefined;
}

/** Asks for a birthday, for `showPopup`: closed with the date, or without a value. */
export class CustomTimePicker extends State<CustomTimePickerProps> {
  private readonly initial = this.props.initialDateTime ?? new Date(1998, 7, 8);
  private readonly today = new Date();
  /**
   * Starts as the initial date, so confirming without a turn answers it. It is set without
   * `setState`, since nothing drawn depends on it.
   */
  private value: Date | undefined = this.initial;

  private dayYearsAgo(years: number): Date {
    const { today } = this;
    // Drops the time of day. With 120 on 10 May 2024 it gives 10 May 1904; a 29 February that the
    // target year lacks rolls over to 1 March.
    return new Date(today.getFullYear() - years, today.getMonth(), today.getDate());
  }

  protected build(): ReactNode {
    const { screen, route } = this.context;
    return (
      <Column
        width={screen.width}
        cross="stretch"
        color={0xffffffff}
        radius={[16, 16, 0, 0]}
        padding={{ bottom: screen.padding.bottom }}
      >
        <Row height={40} main="between">
          <Tap padding={{ horizontal: 20, vertical: 9 }} onTap={() => route?.close()}>
            <Text size={16} color={0xcc202020}>
              取消
            </Text>
          </Tap>
          <Tap padding={{ horizontal: 20, vertical: 9 }} onTap={() => route?.close(this.value)}>
            <Text size={16} weight={500} color={blue}>
              确认
            </Text>
          </Tap>
        </Row>
        <Box height={221}>
          <CupertinoDatePicker
            initialDateTime={this.initial}
            minimumDate={this.dayYearsAgo(oldestAge)}
            maximumDate={this.dayYearsAgo(0)}
            onDateTimeChanged={(date) => (this.value = date)}
          />
        </Box>
      </Column>
    );
  }
}
