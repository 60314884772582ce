import type { ReviewPage } from "@/chat/manager/review_items";
import { getToBeImprovedSentenceRecord, getToBeImprovedWordRecord } from "@/chat/util/study_api";

type Request = typeof getToBeImprovedWordRecord;

const fetchWith = (request: Request) => (count: number, offset: number | undefined) =>
  new Promise<ReviewPage>((resolve, reject) => {
    const onFailure = (message: string) => reject(new Error(message));
    request({ count, offset }, { onSuccess: resolve, onFailure });
  });

export const fetchWordsToImprove = fetchWith(getToBeImprovedWordRecord);
export const fetchSentencesToImprove = fetchWith(getToBeImprovedSentenceRecord);
