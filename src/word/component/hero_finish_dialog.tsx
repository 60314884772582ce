/*
 * Draws the closing card of an event from its props alone and keeps no state. The upper half hands
 * the number of winners and the prize to the shared result parts, and the lower half looks ahead.
 * If there is a next event, its day, time and prize stand side by side in equal columns, with a
 * switch for the reminder where the push permission is missing. Without a next event one line says
 * that nothing is planned.
 */
import type { ReactNode } from "react";
import { dark, grey, light, pale } from "@/common/constant/colors";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { clockText } from "@/common/util/date_text";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import { Span, Text } from "@/toolkit/text";
import { ResultCard, ResultLines, ResultTitle } from "@/word/component/hero_dialog_parts";
import { PushSwitchButton } from "@/word/component/push_switch_button";
import type { HeroEvent } from "@/word/model/hero_event";
import { heroDayText } from "@/word/util/hero_day_text";
import { convertRewardToString } from "@/word/util/hero_http_utils";
import { heroPicture } from "@/word/util/hero_picture";

interface HeroFinishDialogProps {
  passNum: number | undefined;
  reward: number | undefined;
  nextEvent: HeroEvent | undefined;
  /**
   * When false, a third column offers the switch, which opens the notification settings of the
   * device. When true, two columns share the row.
   */
  hasPushPermission: boolean;
}

/** Tells everybody else how the event has ended, and when the next one is. */
export function HeroFinishDialog(props: HeroFinishDialogProps) {
  const { passNum, reward, nextEvent, hasPushPermission } = props;
  // The unit 万 is added here and not by convertRewardToString, from 1_000_000 on: a reward of
  // 999_999 gets no unit, 1_000_000 gets one. A change to the limit must keep the number and the
  // unit in step.
  return (
    <ResultCard
      height={333}
      top={68}
      side={42}
      front={
        <Box left={0} right={0} top={-72} align="top">
          <Image name={heroPicture("start_scene_logo")} width={153} height={123} />
        </Box>
      }
    >
      <ResultTitle>本场答题结束</ResultTitle>
      <Box height={24} />
      <ResultLines
        count={passNum}
        passed="人闯关成功"
        reward={reward}
        share={["每人赢得", "通关奖金"]}
      />
      <Row main="center" gap={10} padding={{ top: 32, bottom: 16 }}>
        <Box width={86} height={1} color={pale} />
        <Text size={14} color={light}>
          场次预告
        </Text>
        <Box width={86} height={1} color={pale} />
      </Row>
      {nextEvent ? (
        <Row main="evenly" cross="start">
          <Fact caption={heroDayText(nextEvent.startTime)}>
            <Value>{timeOf(nextEvent)}</Value>
          </Fact>
          <Fact caption="奖池">
            <Value>
              {convertRewardToString(nextEvent.reward)}
              {nextEvent.reward >= 1_000_000 && <Span size={22}>万</Span>}
            </Value>
          </Fact>
          {!hasPushPermission && (
            <Fact caption="提醒我">
              <PushSwitchButton
                onChanged={() => void DevicePlugin.instance.gotoNotificationSetting()}
              />
            </Fact>
          )}
        </Row>
      ) : (
        <Text size={20} weight={600} letterSpacing={1.67} color={dark} align="center">
          暂无活动
        </Text>
      )}
    </ResultCard>
  );
}

/**
 * Cuts the text after five characters, so a clock text such as 20:30:00 would leave 20:30.
 */
const timeOf = ({ startTime }: HeroEvent) => clockText(new Date(startTime)).slice(0, 5);

/**
 * The fixed width of 80 keeps the columns alike whatever they hold, so two or three of them spread
 * evenly.
 */
function Fact({ caption, children }: { caption: string; children: ReactNode }) {
  return (
    <Column width={80} gap={4}>
      <Text size={12} color={grey}>
        {caption}
      </Text>
      {children}
    </Column>
  );
}

function Value({ children }: { children: ReactNode }) {
  return (
    <Text size={24} color={dark} family="DINAlternate" lineHeight={1.25}>
      {children}
    </Text>
  );
}
