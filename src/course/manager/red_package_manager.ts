import type { Winner } from "@/channels/service/course";
import type { DataFrom } from "@/channels/service/route";
import { askFor, get } from "@/common/util/http_util";
import { asList, asText, fieldsOf } from "@/toolkit/json";

/** A line about a learner who has got a red packet. */
export interface RedPacketBroadcast {
  text: string | undefined;
  avatar: string | undefined;
}

/** Empty when there is no answer. */
export async function getRedPacketBroadcastInfo(courseId: string): Promise<RedPacketBroadcast[]> {
  const params = { course_id: courseId, count: 50 };
  const lines = await askFor(get, "/qz_pay/v1/red_packet_broadcast", readLines, params);
  return typeof lines === "string" ? [] : lines;
}

const readLines = ({ broadcast }: DataFrom<"GET /qz_pay/v1/red_packet_broadcast">) =>
  asList(broadcast, readLine) ?? [];

function readLine(json: unknown): RedPacketBroadcast {
  const { text, avatar } = fieldsOf<Winner>(json);
  return { text: asText(text), avatar: asText(avatar) };
}
