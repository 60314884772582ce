import { ConfigManager } from "@/common/manager/config_manager";

let compiled: { from: string; patterns: RegExp[] } | undefined;

/** The patterns of the present config that can be read. */
function patterns(): RegExp[] {
  const sources = ConfigManager.instance.feedVideoRegex();
  const from = JSON.stringify(sources);
  if (compiled?.from !== from) compiled = { from, patterns: sources.flatMap(readPattern) };
  return compiled.patterns;
}

function readPattern(source: string): RegExp[] {
  try {
    return [new RegExp(source, "g")];
  } catch {
    return [];
  }
}

/** A title without the marks that it has from elsewhere. */
export function videoTextFilter(text: string | undefined): string {
  let result = text ?? "";
  for (const pattern of patterns()) {
    // What has been found is cut out wherever it stands.
    for (const [found] of result.matchAll(pattern)) {
      if (found) result = result.replaceAll(found, "");
    }
  }
  return result;
}
