import { RedPacket, type RedPacketLines } from "@/common/model/red_packet";
import { fieldsOf } from "@/toolkit/json";

/** The reward for a day's plan of chats. */
export class ChatPlanFinishRedPacket extends RedPacket {
  readonly closedLines: RedPacketLines = { title: this.text ?? "" };
  readonly openedLines = this.closedLines;

  static fromJson(this: void, json: unknown): ChatPlanFinishRedPacket | undefined {
    const packet = new ChatPlanFinishRedPacket(fieldsOf(json));
    const hasContent = packet.amount !== undefined || packet.emptyText !== undefined;
    return hasContent ? packet : undefined;
  }
}
