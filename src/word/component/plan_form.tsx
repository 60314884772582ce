import type { ReactNode } from "react";
import { TimePicker } from "@/common/component/time_picker";
import { WheelView } from "@/common/component/wheel_view";
import { dark } from "@/common/constant/colors";
import { dayText } from "@/common/util/date_text";
import { showPopup } from "@/common/util/ui_utils";
import { Image } from "@/toolkit/image";
import { Column, Row } from "@/toolkit/layout";
import { State, ViewKey } from "@/toolkit/state";
import { Text } from "@/toolkit/text";
import type { ViewContext } from "@/toolkit/view_context";
import type { DailyCounts } from "@/word/util/word_plan_http_utils";

// What a learner fills in for a plan.

interface PlanWheelsProps {
  choices: DailyCounts;
  countTitle: string;
  columnWidth: number | string;
  /** Told when a wheel has come to rest, and of the proposal at the start. */
  onCount: (count: number) => void;
  onDays: (days: number) => void;
}

/** New words a day and the days that the book then takes; each wheel takes the other with it. */
export class PlanWheels extends State<PlanWheelsProps> {
  private readonly countWheel = new ViewKey<WheelView>();
  private readonly dayWheel = new ViewKey<WheelView>();

  protected build(): ReactNode {
    const { choices, countTitle, columnWidth, onCount, onDays } = this.props;
    const build = (
      title: string,
      unit: string,
      numbers: number[],
      wheel: ViewKey<WheelView>,
      onChosen: (value: number) => void,
    ) => (
      <Column width={columnWidth} cross="stretch" gap={15}>
        <Text size={16} color={dark} align="center">
          {title}
        </Text>
        <WheelView
          viewKey={wheel}
          label={title}
          data={numbers.map(String)}
          textRight={unit}
          jump2Index={choices.defaultIndex}
          height={172}
          fontSize={28}
          loop={false}
          diameterRatio={3}
          perspective={1e-11}
          onSelect={(value, _, offset) => {
            onChosen(Number(value));
            const other = wheel === this.countWheel ? this.dayWheel : this.countWheel;
            other.state?.scroll2Offset(offset);
          }}
        />
      </Column>
    );
    return (
      <Row main="evenly">
        {build(countTitle, "个", choices.counts, this.countWheel, onCount)}
        {build("完成天数", "天", choices.days, this.dayWheel, onDays)}
      </Row>
    );
  }
}

/** When the phone reminds of the plan; never without a time. */
export interface Reminder {
  /** "19:00" */
  time?: string | undefined;
}

export function RemindTime({ time }: Reminder) {
  return (
    <Row gap={5}>
      {time === undefined ? (
        <Text size={14} color={dark}>
          已关闭
        </Text>
      ) : (
        <Text size={20} color={dark} family="DINCondensed">
          {time}
        </Text>
      )}
      <Image name="images/ic_arrow_next.png" width={8} height={13} />
    </Row>
  );
}

/** Answers what the learner has chosen, and nothing when she leaves it as it is. */
export async function askReminder(
  context: ViewContext,
  time: string,
): Promise<Reminder | undefined> {
  const [hour = "", min = ""] = time.split(":").map((part) => part.padStart(2, "0"));
  const answer = await showPopup<string>({
    context,
    barrierColor: 0xa6000000,
    builder: () => <TimePicker hour={hour} min={min} />,
  });
  if (answer === null) return undefined;
  return { time: answer === TimePicker.close ? undefined : answer };
}

/** The day that lies so many days ahead. */
export function finishDay(days: number): string {
  const day = new Date();
  day.setDate(day.getDate() + days);
  return dayText(day);
}
