import { CustomizedDialog } from "@/common/component/customized_dialog";
import { VideoPlayManager } from "@/common/manager/video_play_manager";
import { showCommonDialog } from "@/common/util/dialog_queue";
import type { ViewContext } from "@/toolkit/view_context";

const goOn = "继续播放";

/** Answers whether films may play on mobile data, from now on all of them. */
export async function showVideoAutoPlayDialog(context: ViewContext): Promise<boolean> {
  const child = (
    <CustomizedDialog subtext="当前为非WiFi环境，已为您暂停播放" left="暂停播放" right={goOn} />
  );
  const mayPlay = (await showCommonDialog<string>({ context, child })) === goOn;
  if (mayPlay) VideoPlayManager.instance.mobilePlayConfirmed = true;
  return mayPlay;
}
