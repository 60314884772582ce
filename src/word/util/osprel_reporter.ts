/*
 * Reports each feed item's first showing, and a click once playback reaches half of the video. One
 * shared instance remembers what was reported, so progress may be passed in as often as it
 * changes.
 */
import { onQZEvent } from "@/common/util/applog";
import type { VideoPlayerValue } from "@/packages/zr_video_player_qz/video_player_value";

const channelId = "94349540661";

/** Tells which items of the feeds were shown, and which were watched to their half. */
export class OsprelReporter {
  static readonly instance = new OsprelReporter();

  private readonly shown = new Set<string>();
  private lastClicked: string | undefined;

  private constructor() {}

  reportShow(id: string | undefined): void {
    if (!id || this.shown.has(id)) return;
    this.shown.add(id);
    // Lets an earlier item be reported as clicked again when it is played after this one.
    this.lastClicked = undefined;
    report("osprel_item_show", id);
  }

  reportClick(id: string | undefined): void {
    report("osprel_item_click", id);
  }

  onVideoProgress(
    id: string | undefined,
    { value }: { readonly value: Pick<VideoPlayerValue, "duration" | "position"> },
  ): void {
    const { duration, position } = value;
    if (!id || duration === undefined || id === this.lastClicked) return;
    // Written as a negation so that 0 / 0, which is NaN, also stops here.
    if (!(position / duration >= 0.5)) return;
    this.lastClicked = id;
    this.reportClick(id);
  }
}

function report(event: string, id: string | undefined): void {
  onQZEvent(event, { extMap: { item_id: id, channel_id: channelId } });
}
