/** Where something is shared to; the host is told the member's number. */
export enum ShareType {
  wx_timeline,
  wx,
  qq_zone,
  qq,
  copy,
}

export enum ShareResult {
  not_install,
  success,
  failed,
  cancel,
  linkFail,
}

const resultTexts = ["uninstall", "success", "fail", "cancel", "link_fail"];

/** The result's name in the statistics. */
export function getShareResultString(result: ShareResult | null): string | null {
  return result === null ? null : (resultTexts[result] ?? null);
}
