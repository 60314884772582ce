/*
 * Shows a ring that counts down, a score, or nothing. It is driven from outside through its public
 * methods, which all go through `show` to replace the content and raise `count`. A score hides
 * itself when its animation ends; nothing here removes a ring, which stays until the next call.
 */
import type { ReactNode } from "react";
import { SafeState } from "@/common/component/safe_state";
import { white, yellow } from "@/common/constant/colors";
import { DuetRecordEffect } from "@/course/component/duet_challenge/duet_record_effect";
import { ScoreAnimationWidget } from "@/course/component/duet_challenge/score_animation_widget";
import { Box, Column } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";

const passedColor = 0xff2a4dff;
const missedColor = 0xffe82424;

type Content =
  | { kind: "ring"; total: number; left: number }
  | { kind: "score"; score: number; isPassed: boolean };

/** The time that is left for the learner's line, then its score. The recording ends by itself. */
export class AudioRecordWidget extends SafeState {
  private content: Content | undefined;
  /** Each ring and each score begins anew. */
  private count = 0;

  showRecordCountdownEffect({ second }: { second: number }): void {
    this.show({ kind: "ring", total: second, left: second });
  }

  showScore(score: number, isPassed: boolean): void {
    this.show({ kind: "score", score, isPassed });
  }

  hide(): void {
    this.show(undefined);
  }

  private show(content: Content | undefined): void {
    // Serves as the React key: without a new one, a second ring of the same length would keep the
    // running effect.
    this.count++;
    this.setState(() => (this.content = content));
  }

  private onProgress(ring: Content & { kind: "ring" }, remaining: number): void {
    // `remaining` is a fraction: half of 7 seconds is 3.5, shown as 4.
    const left = Math.round(ring.total * remaining);
    // Redraws only when the whole second changes. The callback holds its own ring, so a late one
    // cannot alter newer content.
    if (left !== ring.left) this.setState(() => (ring.left = left));
  }

  protected build(): ReactNode {
    const { content, count } = this;
    if (!content) return null;
    if (content.kind === "score") {
      return (
        <Box key={count} margin={{ bottom: 28 }}>
          <ScoreAnimationWidget
            score={content.score}
            scoreColor={content.isPassed ? passedColor : missedColor}
            radius={31}
            scoreFont={22}
            textFont={16}
            onAnimationDone={() => this.hide()}
          />
        </Box>
      );
    }
    // The total is in seconds, the effect's duration in milliseconds.
    return (
      <Column key={count} gap={7}>
        <DuetRecordEffect
          duration={content.total * 1000}
          radius={31}
          color={yellow}
          progressBgColor={0x33f8f8f8}
          progressStrokeWidth={2.5}
          volumeStrokeWidth={3}
          volumePadding={8}
          progressCallback={(remaining) => this.onProgress(content, remaining)}
        />
        <Text size={16} color={white}>{`${content.left}s`}</Text>
      </Column>
    );
  }
}
