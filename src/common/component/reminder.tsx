import { TimePicker } from "@/common/component/time_picker";
import { dark } from "@/common/constant/colors";
import { showPopup } from "@/common/util/dialog_queue";
import { Image } from "@/toolkit/image";
import { Row } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";
import type { ViewContext } from "@/toolkit/view_context";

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
  const [hour = "", min = ""] = time.split(":");
  const answer = await showPopup<string>({
    context,
    barrierColor: 0xa6000000,
    builder: () => <TimePicker hour={hour} min={min} />,
  });
  if (answer === null) return undefined;
  return { time: answer === TimePicker.close ? undefined : answer };
}
