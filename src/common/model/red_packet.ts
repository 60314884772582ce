/*
 * Gives red packets a common base: the constructor reads the type, amount and texts from JSON, and
 * each subclass adds the lines shown before and after opening. Apart from the type, missing fields
 * stay undefined, so subclasses must provide for a packet without an amount or text.
 */
import type { RedPacket as SentPacket } from "@/channels/service/red_packet";
import { asEnum, asInt, asText, type Unread } from "@/toolkit/json";

/**
 * The service sends the position, so new types belong at the end.
 */
export enum RedPacketType {
  low,
  high,
  courseFinished,
  empty,
  wordLearning,
  wordReview,
  wordLearningExtra,
  wordReviewExtra,
  wordHeroPass,
  wordHeroFail,
  chatPlanFinish,
}

export interface RedPacketLines {
  title: string;
  subtitle?: string;
  titleFontSize?: number;
  subtitleFontSize?: number;
  subtitleSpacing?: number;
}

/** A small reward in money. Each feature that hands some out says what stands on them. */
export abstract class RedPacket {
  readonly type: RedPacketType;
  readonly amount: number | undefined;
  readonly text: string | undefined;
  readonly emptyText: string | undefined;
  /** The days until an extra packet. */
  readonly extraDaysLeft: number | undefined;

  /**
   * Subclass fields are set after this constructor has run, so these lines may be built from
   * amount, text and the rest.
   */
  abstract readonly closedLines: RedPacketLines;
  abstract readonly openedLines: RedPacketLines;

  constructor(json: Unread<SentPacket>) {
    // A type that is not in the enum is treated as low.
    this.type = asEnum(json.type, RedPacketType, RedPacketType.low);
    this.amount = asInt(json.amount);
    this.text = asText(json.text);
    this.emptyText = asText(json.empty_red_packet_text);
    this.extraDaysLeft = asInt(json.extra_diff);
  }
}
