import { Alog } from "@/packages/zr_alog/alog";
import { parseJson } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";

/** The records of a JSON list. A damaged one costs only itself; what is no list fails. */
export function parseRecords<T>(text: string, fromJson: (json: unknown) => T): T[] {
  const list = parseJson(text);
  if (!Array.isArray(list)) throw new TypeError("The host answered no list");
  return list.flatMap((json) => {
    try {
      return [fromJson(json)];
    } catch (error) {
      void Alog.error("im_utils", `a record is left out: ${textOf(error)}`);
      return [];
    }
  });
}
