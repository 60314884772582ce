/*
 * Shows the names of the course and the lesson in two boxes and marks them as gone once a timer
 * has run out. The timer starts with the widget. When isHeld turns true the timer is cancelled,
 * and when it turns false a new one starts with the full time.
 */
import type { ReactNode } from "react";
import { SafeState } from "@/common/component/safe_state";
import { dark, yellow } from "@/common/constant/colors";
import { Box, Column } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";
import "@/course/component/class/class_description_widget.css";
import { Timer } from "@/toolkit/timer";

interface ClassDescriptionWidgetProps {
  courseName: string | undefined;
  lessonName: string | undefined;
  bottomPadding: number;
  /** Whether it stays for the time being. */
  isHeld: boolean;
}

const stay = 5000;

/** Says for a moment what is on. */
export class ClassDescriptionWidget extends SafeState<ClassDescriptionWidgetProps> {
  private isVisible = true;
  private timer: Timer | undefined;

  protected override initState(): void {
    super.initState();
    this.startTimer();
  }

  protected override didUpdateWidget(old: ClassDescriptionWidgetProps): void {
    const { isHeld } = this.props;
    // Other props may change without touching the wait. Once the description has gone it stays so,
    // and a later hold does not bring it back.
    if (isHeld === old.isHeld || !this.isVisible) return;
    if (isHeld) this.timer?.cancel();
    else this.startTimer();
  }

  private startTimer(): void {
    this.timer = this.own(Timer.once(stay, () => this.setState(() => (this.isVisible = false))));
  }

  protected build(): ReactNode {
    const { courseName, lessonName, bottomPadding } = this.props;
    // Both names are needed: while one is undefined or empty, nothing is drawn.
    if (!courseName || !lessonName) return null;
    const bottom = this.padding.bottom + bottomPadding;
    // When the time is up the element stays in the page and merely gets a further class, so the
    // stylesheet can let it fade instead of vanishing at once.
    return (
      <div className={`class-description${this.isVisible ? "" : " gone"}`} style={{ bottom }}>
        <Column cross="start" padding={{ horizontal: 15 }}>
          <Box color={yellow} padding={{ horizontal: 15, vertical: 10 }}>
            <Text size={15} weight={500} color={dark} maxLines={1}>
              {courseName}
            </Text>
          </Box>
          <Box color={dark} padding={{ horizontal: 15, vertical: 10 }}>
            <Text size={18} weight={600} color={0xffffffff} maxLines={2}>
              {lessonName}
            </Text>
          </Box>
        </Column>
      </div>
    );
  }
}
