/*
 * Draws the bottom bar of tabs and sorts taps into two signals: a tap on another tab goes to
 * onTap, a quick second tap on the selected one is posted as a notification. The selection belongs
 * to the parent and comes in through currentIndex; the bar itself remembers only a tap that may
 * still become a pair. Items and edge strips share one tap handler.
 */
import type { ReactNode } from "react";
import { BadgedWidget } from "@/common/component/badge_view";
import { pale, white } from "@/common/constant/colors";
import { NotificationCenter } from "@/common/util/notification_center";
import { Box, Column, Hairline, Row } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

const doubleTapTime = 500;
const textColor = 0xff222222;

interface CustomizedTabBarProps {
  itemNames: readonly string[];
  badges: readonly number[];
  onTap?: (index: number) => void;
  currentIndex?: number;
  backgroundColor?: number;
  height?: number;
  hideCourseItem?: boolean;
}

export class CustomizedTabBar extends State<CustomizedTabBarProps> {
  /**
   * When the selected tab was last tapped without completing a pair; undefined when no tap is
   * waiting for a second.
   */
  private lastTapTime: number | undefined;

  private get currentIndex(): number {
    return this.props.currentIndex ?? 0;
  }

  /** The word and speaking tabs are dark pages. */
  private get isWhiteBg(): boolean {
    return this.currentIndex !== 1 && this.currentIndex !== 2;
  }

  protected build(): ReactNode {
    const { itemNames, backgroundColor = 0xccf8f8f8, height = 49, hideCourseItem } = this.props;
    const inset = this.context.screen.padding.bottom;
    // Hiding the first item leaves the other indexes as they are: of five names the row then shows
    // 1 to 4, and the left strip belongs to 1.
    const first = hideCourseItem ? 1 : 0;
    const last = itemNames.length - 1;
    return (
      <Column
        cross="stretch"
        height={height + inset}
        color={backgroundColor}
        padding={{ bottom: inset }}
      >
        <Hairline color={this.isWhiteBg ? pale : backgroundColor} />
        <Row role="tablist" flex={1} cross="stretch">
          {this.buildEdge(first)}
          {itemNames.map((name, index) => index >= first && this.buildItem(name, index))}
          {this.buildEdge(last)}
        </Row>
      </Column>
    );
  }

  /** The strip beside the outermost item belongs to it, but not for the keyboard. */
  private buildEdge(index: number): ReactNode {
    return <div style={{ width: 8 }} onClick={() => this.tapItem(index)} />;
  }

  private buildItem(name: string, index: number): ReactNode {
    const isSelected = index === this.currentIndex;
    const plain = this.isWhiteBg ? textColor : 0xffb3b3b3;
    const strong = this.isWhiteBg ? textColor : white;
    return (
      <Tap
        key={index}
        role="tab"
        label={name}
        selected={isSelected}
        feedback={false}
        flex={2}
        onTap={() => this.tapItem(index)}
      >
        <Column height="100%">
          <Box flex={1} align="center">
            <BadgedWidget badgeCount={this.props.badges[index]}>
              <Text
                size={16}
                weight={isSelected ? 600 : 400}
                color={isSelected ? strong : plain}
                align="center"
              >
                {name}
              </Text>
            </BadgedWidget>
          </Box>
          {isSelected && <Box width={32} height={2} radius={24.5} color={strong} />}
        </Column>
      </Tap>
    );
  }

  private tapItem(index: number): void {
    const last = this.lastTapTime;
    // Cleared first, so that a tap on another tab parts a pair and a completed pair lends nothing
    // to a third tap: taps at 0, 300 and 600 make one double tap, and 600 waits for a partner.
    this.lastTapTime = undefined;
    if (index !== this.currentIndex) {
      this.props.onTap?.(index);
      return;
    }
    const now = performance.now();
    // Compared with undefined, since 0 is a valid time for a first tap.
    if (last !== undefined && now - last <= doubleTapTime) {
      NotificationCenter.instance.postNotificationWithName("tabBarItemDoubleTap", { data: index });
    } else {
      this.lastTapTime = now;
    }
  }
}
