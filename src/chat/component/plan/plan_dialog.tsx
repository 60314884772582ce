/*
 * Lets the learner choose a number of calls a day and a reminder time, and saves both through the
 * plan manager. `showSetPlanDialog` opens the dialog and turns the way it closed into a boolean.
 * The dialog's state holds the choices until "save" reports them, sends them and closes with
 * `true`. Each showing is matched by a close event: `save` sends it when saving, the opening
 * function otherwise.
 */
import type { ReactNode } from "react";
import { ChatPlanManager } from "@/chat/manager/chat_plan_manager";
import {
  onVideoChatPlanDialogClose,
  onVideoChatPlanDialogShow,
} from "@/chat/util/chat_plan_event_util";
import { CustomizedButton } from "@/common/component/customized_button";
import { askReminder, RemindTime } from "@/common/component/reminder";
import { WheelView } from "@/common/component/wheel_view";
import { dark, pale, white, yellow } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { timeOfDay } from "@/common/util/date_text";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { Image } from "@/toolkit/image";
import { Box, Hairline, Row, Stack } from "@/toolkit/layout";
import { PopScope } from "@/toolkit/route_view";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { wait } from "@/toolkit/timer";

const usualTime = "20:30";
const pause = 500;

/** Lets the learner plan her calls. Answers whether she has pressed "save". */
export async function showSetPlanDialog(enterFrom: string): Promise<boolean> {
  const plan = ChatPlanManager.instance;
  const answer = await showCommonDialog<true>({
    context: homeKey.context,
    forceShow: true,
    barrierDismissible: false,
    builder: () => <PlanDialog enterFrom={enterFrom} />,
  });
  // `save` closes with `true` and has sent its close event by then, so another one here would
  // count the dialog twice.
  if (answer) return true;
  // Reports what the manager holds after the dialog has gone, not what the wheel was last turned
  // to.
  const { chatCount: count, pushTime: time } = plan;
  void onVideoChatPlanDialogClose(plan, enterFrom, { isSaved: false, count, time });
  return false;
}

/**
 * Lists the counts on the wheel, from the lower limit in steps up to the upper one. Limits 5 and
 * 18 with interval 5 give floor(13 / 5) + 1 = 3 entries: 5, 10, 15. An interval of 0 is taken as
 * 1, and an upper limit below the lower one still leaves one entry, so the list is not empty.
 */
function choicesOf({ config }: ChatPlanManager): number[] {
  const { countLowerLimit: first, countUpperLimit: last, countInterval } = config;
  const step = Math.max(countInterval, 1);
  const count = Math.max(Math.floor((last - first) / step) + 1, 1);
  return Array.from({ length: count }, (_, index) => first + index * step);
}

class PlanDialog extends State<{ enterFrom: string }> {
  /**
   * These fields are set from top to bottom and each builds on earlier ones, so their order must
   * stay.
   */
  private readonly plan = ChatPlanManager.instance;
  private readonly choices = choicesOf(this.plan);
  /**
   * A count of 0 means no plan yet and falls through to the default.
   */
  private readonly proposal = this.plan.chatCount || this.plan.defaultChatCount;
  /**
   * A proposal that is not among the choices gives -1, which becomes the first entry.
   */
  private readonly initIndex = Math.max(this.choices.indexOf(this.proposal), 0);
  private readonly proposedTime =
    timeOfDay(this.plan.pushTime) ?? timeOfDay(this.plan.config.defaultPushTime) ?? usualTime;
  /**
   * Follows the wheel without `setState`, since nothing else in the dialog displays it. It starts
   * at the entry the wheel starts at, so saving without a turn sends what is seen.
   */
  private count = this.choices[this.initIndex] ?? 1;
  /**
   * Undefined stands for no reminder. The time that push was disabled for is not lost to the
   * picker, which then starts from the usual one.
   */
  private time = this.plan.disablePush ? undefined : this.proposedTime;
  private isSaving = false;

  protected override initState(): void {
    onVideoChatPlanDialogShow(this.plan, this.props.enterFrom);
  }

  private readonly setRemindTime = async (): Promise<void> => {
    const answer = await askReminder(this.context, this.time ?? usualTime);
    // No answer leaves the time as it was; an answer replaces it with whatever time it carries.
    if (answer) this.setState(() => (this.time = answer.time));
  };

  private readonly save = async (): Promise<void> => {
    // Stops a second tap from sending the plan twice. The flag is not taken back, because the
    // dialog closes at the end.
    if (this.isSaving) return;
    this.setState(() => (this.isSaving = true));
    const { count, time, plan } = this;
    // The service knows "08:00" as "8:0".
    const pushTime = time?.split(":").map(Number).join(":");
    // Sent before the request, so the event tells of the press and not of the outcome. It carries
    // the time as displayed, "08:00", while the request gets "8:0".
    void onVideoChatPlanDialogClose(plan, this.props.enterFrom, { isSaved: true, count, time });
    await plan.setStudyPlan({ planCount: count, pushTime });
    await wait(pause);
    this.context.route?.close(true);
  };

  protected build(): ReactNode {
    const { isSaving } = this;
    // While saving, going back is refused here, the cross has no handler and the button is
    // disabled, so that `save` is what closes the dialog. The outer stack is 25 higher than the
    // card, which lets the button hang over its lower edge.
    return (
      <PopScope onPop={() => !isSaving}>
        <Stack width={320} height={420}>
          <Stack height={395} radius={16} color={white}>
            {this.buildTitle()}
            <Hairline left={0} right={0} top={65} color={pale} />
            <Box left={0} right={0} top={85}>
              <Text size={16} color={dark} align="center">
                每日真人练口语
              </Text>
            </Box>
            <Box left={60} right={60} top={117}>
              <WheelView
                label="每日真人练口语"
                data={this.choices.map(String)}
                jump2Index={this.initIndex}
                height={172}
                diameterRatio={3}
                perspective={1e-11}
                textRight="次"
                onSelect={(value) => (this.count = Number(value))}
              />
            </Box>
            <Hairline left={0} right={0} bottom={81} color={pale} />
            <Tap left={0} right={0} bottom={30} onTap={() => void this.setRemindTime()}>
              <Row height={50} main="between" padding={{ horizontal: 16 }}>
                <Text size={16} color={dark}>
                  每日提醒
                </Text>
                <RemindTime time={this.time} />
              </Row>
            </Tap>
          </Stack>
          <Box left={49} right={49} bottom={0}>
            <CustomizedButton
              title="保存计划"
              titleStyle={{ size: 16, weight: QZFonts.medium, color: dark }}
              buttonColor={yellow}
              // Opaque: the edge of the card lies under it.
              disableColor={0xfffef19a}
              enable={!isSaving}
              onTap={() => void this.save()}
            />
          </Box>
        </Stack>
      </PopScope>
    );
  }

  private buildTitle(): ReactNode {
    // Closing by the cross passes no value, which `showSetPlanDialog` takes as not saved.
    return (
      <>
        <Box left={35} top={24}>
          <Text size={28} family={QZFonts.Avenir_Heavy} color={0x80ededed}>
            STUDY PLAN
          </Text>
        </Box>
        <Box left={20} top={20}>
          <Text size={18} weight={QZFonts.medium} color={dark}>
            口语学习计划
          </Text>
        </Box>
        <Tap
          right={12}
          top={18}
          label="关闭"
          onTap={this.isSaving ? undefined : () => this.context.route?.close()}
        >
          <Image name="images/ic_dialog_close.png" width={30} height={30} />
        </Tap>
      </>
    );
  }
}
