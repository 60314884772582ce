/*
 * Builds the two sets of texts for the red packet: the closed one counts the questions that were
 * left, the opened one names the start of the next event. Both are set once in the constructor,
 * from the facts passed beside the packet's JSON.
 */
import type { RedPacket as SentPacket } from "@/channels/service/red_packet";
import { RedPacket, type RedPacketLines } from "@/common/model/red_packet";
import { clockText } from "@/common/util/date_text";
import { twoDigits } from "@/common/util/number_text";
import type { Unread } from "@/toolkit/json";
import { daysUntil } from "@/word/util/hero_day_text";

interface EventFacts {
  /** Which the player would still have had to answer. */
  questionsLeft: number;
  nextEventStartTime: number | undefined;
}

/** Comforts a player of the live quiz who is out. */
export class HeroRedPacket extends RedPacket {
  readonly closedLines: RedPacketLines;
  readonly openedLines: RedPacketLines;

  constructor(json: Unread<SentPacket>, { questionsLeft, nextEventStartTime }: EventFacts) {
    super(json);
    this.closedLines = {
      title: `还差${questionsLeft}题就通关了`,
      subtitle: "开个红包，拼拼手气",
      subtitleSpacing: 12,
    };
    this.openedLines = {
      title: startText(nextEventStartTime),
      subtitle: "vuva不见不散",
      titleFontSize: 20,
      subtitleFontSize: 20,
      subtitleSpacing: 0,
    };
  }
}

/** "今天21:00", "明天09:05", "03.03 07:30" */
function startText(time: number | undefined): string {
  if (time === undefined) return "明晚21:00";
  const start = new Date(time);
  const clock = clockText(start).slice(0, 5);
  const day = [start.getMonth() + 1, start.getDate()].map(twoDigits).join(".");
  // Index 0 or 1 picks the word for today or tomorrow; another count, also a negative one, finds
  // undefined and falls back to the date.
  return `${["今天", "明天"][daysUntil(time)] ?? `${day} `}${clock}`;
}
