import { get } from "@/common/util/http_util";
import { asList, asText, isMap, type JsonMap } from "@/toolkit/json";

/** A line about a learner who has got a red packet. */
export interface RedPacketBroadcast {
  text: string | undefined;
  avatar: string | undefined;
}

/** Tells nothing when there is no answer. */
export function getRedPacketBroadcastInfo(
  courseId: string,
  callback: (lines: RedPacketBroadcast[]) => void,
): void {
  const handle = ({ msg, data }: JsonMap) => {
    if (msg !== "success") return;
    const lines = isMap(data) ? asList(data.broadcast, readLine) : undefined;
    callback(lines ?? []);
  };
  const params = { course_id: courseId, count: 50 };
  void get("/qz_pay/v1/red_packet_broadcast", handle, { params });
}

function readLine(json: unknown): RedPacketBroadcast {
  const { text, avatar } = isMap(json) ? json : {};
  return { text: asText(text), avatar: asText(avatar) };
}
