import { onQZEvent } from "@/common/util/applog";

export function onEnterCreditPageEvent({ enterFrom }: { enterFrom?: string | undefined }): void {
  onQZEvent("my_score", { extMap: { enter_from: enterFrom } });
}

export function onUseCreditActionEvent({ exchangeScholarship = false } = {}): void {
  onQZEvent("score_action", { extMap: { type: exchangeScholarship ? "scholarship" : "withdraw" } });
}

export function onEnterCreditDetailPageEvent({ withdrawPage = false } = {}): void {
  onQZEvent("score_detail", { extMap: { type: withdrawPage ? "withdraw" : "score" } });
}
