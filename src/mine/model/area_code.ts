import { assetAddress } from "@/toolkit/assets";
import { asText, fieldsOf, isMap, parseJson } from "@/toolkit/json";

export interface AreaCode {
  name: string;
  /** Without "+". */
  code: string;
}

export interface AreaGroup {
  title: string;
  /** Stands for the group in the index. */
  letter: string;
  codes: AreaCode[];
}

/** The countries and regions by their first letter, after those that are chosen most. */
export async function loadAreaCodes(): Promise<AreaGroup[]> {
  const response = await fetch(assetAddress("assets/AreaCode.json"));
  const json = parseJson(await response.text());
  if (!isMap(json)) throw new TypeError("The area codes are no object");
  return Object.entries(json).map(([title, codes]) => ({
    title,
    letter: title === "常用" ? "#" : title,
    codes: (Array.isArray(codes) ? codes : []).map(readCode),
  }));
}

function readCode(json: unknown): AreaCode {
  const { CNName, Num } = fieldsOf(json);
  return { name: asText(CNName) ?? "", code: asText(Num) ?? "" };
}
