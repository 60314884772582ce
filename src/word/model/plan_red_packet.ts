import type { RedPacket as SentPacket } from "@/channels/service/red_packet";
import { RedPacket, type RedPacketLines, RedPacketType } from "@/common/model/red_packet";
import type { Unread } from "@/toolkit/json";

const reviewTypes = new Set([RedPacketType.wordReview, RedPacketType.wordReviewExtra]);
const extraTypes = new Set([RedPacketType.wordLearningExtra, RedPacketType.wordReviewExtra]);

/** The reward for a finished plan or review round. */
export class PlanRedPacket extends RedPacket {
  /** For having kept it up for some days. */
  readonly isExtra: boolean;
  readonly closedLines: RedPacketLines;
  openedLines: RedPacketLines;

  /** `day` counts the days of the plan. */
  constructor(json: Unread<SentPacket>, day: number) {
    super(json);
    const kind = reviewTypes.has(this.type) ? "复习" : "计划";
    this.isExtra = extraTypes.has(this.type);
    if (this.isExtra) {
      const sizes = { titleFontSize: 20, subtitleFontSize: 20, subtitleSpacing: 0 };
      this.closedLines = {
        title: `坚持${kind}第${day}天`,
        subtitle: "获得额外红包",
        ...sizes,
      };
      this.openedLines = this.closedLines;
    } else {
      this.closedLines = { title: `完成${kind}，获得红包！` };
      this.openedLines = { title: `再坚持${this.extraDaysLeft ?? 1}天会有额外红包` };
    }
  }

  /** The extra packet need not be announced by one that comes with it. */
  updateWithRedPacket(other: PlanRedPacket): void {
    if (!this.isExtra || other.isExtra) this.openedLines = this.closedLines;
  }
}
