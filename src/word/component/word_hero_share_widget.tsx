/*
 * Offers the live quiz's four share targets and connects them to loading and logging. The share
 * model is fetched by a callback, not when the row is drawn. The same enterFrom goes into the
 * request, the shared link and both logged events, so it ties a share to the place it came from.
 */
import { CommonShareListWidget } from "@/common/component/common_share_list_widget";
import { ShareManager } from "@/common/manager/share_manager";
import {
  qqItem,
  qqZoneItem,
  type ShareModel,
  wechatItem,
  wechatTimelineItem,
} from "@/common/model/share_model";
import { getShareResultString } from "@/common/model/share_type";
import { onQZEvent } from "@/common/util/applog";

interface WordHeroShareWidgetProps {
  /** Where the row stands: "success" in the dialog of those who passed. */
  enterFrom: string;
  /** The event that was passed. */
  eventId?: number;
  /**
   * Counts as true when left out, so a caller has to pass false to turn it off.
   */
  autoPop?: boolean;
}

const shareItems = [wechatItem, wechatTimelineItem, qqItem, qqZoneItem];

/** Invites friends to the live quiz. */
export function WordHeroShareWidget({ enterFrom, eventId, autoPop }: WordHeroShareWidgetProps) {
  return (
    <CommonShareListWidget
      shareItems={shareItems}
      shareModelFetcher={() => fetchShareModel(enterFrom, eventId)}
      onShareUIComplete={() => onQZEvent("vocab_share_show", { extMap: { enterFrom } })}
      onShareResult={({ platform }, result) => {
        const extMap = { enterFrom, result: getShareResultString(result), platform };
        onQZEvent("vocab_share_result", { extMap });
      }}
      autoPop={autoPop ?? true}
    />
  );
}

async function fetchShareModel(
  enterFrom: string,
  id: number | undefined,
): Promise<ShareModel | null> {
  // An id of 0 is kept and becomes "0"; undefined alone stays undefined.
  const eventId = id === undefined ? undefined : String(id);
  const event = { eventId, forSuccess: enterFrom === "success" };
  const model = await ShareManager.instance.getWordHeroShareModel(event);
  if (model) {
    // A link that has a query already is continued with "&", another gets "?": one ending in ?id=3
    // becomes ?id=3&enter_from=success. A null model skips this step.
    model.targetUrl += `${model.targetUrl?.includes("?") ? "&" : "?"}enter_from=${enterFrom}`;
  }
  return model;
}
