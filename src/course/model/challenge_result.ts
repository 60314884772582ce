import type { ChallengeVerdict } from "@/channels/service/challenge";
import type { RedPacket as SentPacket } from "@/channels/service/red_packet";
import { RedPacket, type RedPacketLines } from "@/common/model/red_packet";
import { ChallengeBottomArrow } from "@/course/model/challenge_types";
import { asEnum, asInt, asList, asText, isMap, type Unread } from "@/toolkit/json";

const highScorePassed = 7;

class ClassRedPacket extends RedPacket {
  readonly closedLines: RedPacketLines;
  readonly openedLines: RedPacketLines;

  constructor(json: Unread<SentPacket>, score: number | undefined) {
    super(json);
    const lines = { title: `${score ?? 0}分`, subtitle: this.text ?? "" };
    this.closedLines = lines;
    this.openedLines = lines;
  }
}

/** What the service says of a challenge. */
export class ChallengeResult {
  redPackets: ClassRedPacket[] = [];
  resultHint: string | undefined;
  /** Takes the place of the hint once the challenge is passed. */
  shareTextExtra: string | undefined;
  bottomArrow = ChallengeBottomArrow.challengeImmediately;
  score: number | undefined;
  scholarship: number | undefined;
  /** Whether the learner has had the lesson's high red packet. */
  hasSpecialBonusBefore = false;
  highScoreFinished = false;
  /** What the tips button shows in place of the hint. */
  clickHint = "";
  /** Whether an earlier challenge is shown again. */
  isPlayback = false;

  static fromJson(this: void, json: Unread<ChallengeVerdict>): ChallengeResult {
    const result = new ChallengeResult();
    const { scholar_ship: scholarship = json.scholarship } = json;
    result.score = asInt(json.score);
    result.resultHint = asText(json.share_text);
    result.shareTextExtra = asText(json.share_text_extra);
    result.bottomArrow = asEnum(json.bottom_arrow, ChallengeBottomArrow, result.bottomArrow);
    result.scholarship = asInt(scholarship);
    result.hasSpecialBonusBefore = json.had_high_red_packet === 1;
    result.highScoreFinished = json.status === highScorePassed;
    result.redPackets = redPacketsOf(json.red_packets, result.score);
    result.clickHint = asText(json.click_hint_text) ?? "";
    return result;
  }
}

export function redPacketsOf(json: unknown, score: number | undefined): ClassRedPacket[] {
  const build = (packet: unknown) =>
    isMap<SentPacket>(packet) ? new ClassRedPacket(packet, score) : undefined;
  return asList(json, build) ?? [];
}
