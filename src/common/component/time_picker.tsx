import type { ReactNode } from "react";
import { RowDivider, WheelView } from "@/common/component/wheel_view";
import { blue } from "@/common/constant/colors";
import { ChineseCupertinoLocalizations as texts } from "@/common/model/chinese_cupertino_localizations";
import { Box, Row, Stack } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text, type TextStyle } from "@/toolkit/text";

const hours = Array.from({ length: 24 }, (_, hour) => texts.datePickerHour(hour));
const minutes = [0, 30].map(texts.datePickerMinute);
const plain: TextStyle = { size: 16, weight: 400, color: 0xcc202020 };

interface TimePickerProps {
  /** Two digits, as is `min`. */
  hour: string;
  min: string;
}

/**
 * Asks for the time of a reminder. Its route is closed with a time such as "08:30", with
 * `TimePicker.close` for no reminder, or without a value.
 */
export class TimePicker extends State<TimePickerProps> {
  static readonly close = "close";

  private hour = this.props.hour;
  private min = this.props.min;

  protected build(): ReactNode {
    const { screen, route } = this.context;
    const { hour, min } = this.props;
    return (
      <Stack
        width={screen.width}
        height={289 + screen.padding.bottom}
        color={0xffffffff}
        radius={[6, 6, 0, 0]}
      >
        <Row left={0} right={0} top={60} main="center">
          <Box width={84}>
            <WheelView
              label="小时"
              readOut={texts.datePickerHourSemanticsLabel}
              data={hours}
              jump2Index={Math.max(hours.indexOf(hour), 0)}
              height={165}
              perspective={0.008}
              onSelect={(value) => (this.hour = value)}
            />
          </Box>
          <Box width={84}>
            <WheelView
              label="分钟"
              readOut={(index) => texts.datePickerMinuteSemanticsLabel(index * 30)}
              data={minutes}
              jump2Index={min === "00" ? 0 : 1}
              height={165}
              perspective={0.008}
              onSelect={(value) => (this.min = value)}
            />
          </Box>
        </Row>
        <RowDivider top={130} />
        <RowDivider top={163} />
        <Action left={20} top={20} style={plain} text="取消" onTap={() => route?.close()} />
        <Action
          right={20}
          top={20}
          style={{ size: 16, weight: 500, color: blue }}
          text="确定"
          onTap={() => route?.close(`${this.hour}:${this.min}`)}
        />
        <Row left={0} right={0} top={244} main="center">
          <Action style={plain} text="不开提醒" onTap={() => route?.close(TimePicker.close)} />
        </Row>
      </Stack>
    );
  }
}

interface ActionProps {
  text: string;
  style: TextStyle;
  onTap: () => void;
  left?: number;
  right?: number;
  top?: number;
}

function Action({ text, style, ...tap }: ActionProps) {
  return (
    <Tap {...tap}>
      <Text {...style}>{text}</Text>
    </Tap>
  );
}
