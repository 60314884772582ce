import { CommonShareListWidget } from "@/common/component/common_share_list_widget";
import { dark } from "@/common/constant/colors";
import { type ShareContentType, ShareManager } from "@/common/manager/share_manager";
import type { CourseDetail } from "@/common/model/course_detail";
import { type ShareItem, shareItems, ShareModel } from "@/common/model/share_model";
import { getShareResultString, type ShareResult } from "@/common/model/share_type";
import { onQZEvent } from "@/common/util/applog";
import { ActionSheetCloseButton } from "@/common/util/ui_components";
import { Box } from "@/toolkit/layout";
import { useViewContext } from "@/toolkit/view_context";

type Fetcher = () => Promise<ShareModel | null>;

interface ShareDialogProps {
  shareModelFetcher: Fetcher;
  /** Told twice of every attempt: where it went, and then what became of it. */
  onShareResult?: (event: string, platform: string, result?: ShareResult) => void;
  onShareItemClick?: (item: ShareItem) => void;
}

/** The panel from which something is sent to friends. */
export function ShareDialog({ shareModelFetcher, onShareResult, ...props }: ShareDialogProps) {
  const { screen } = useViewContext();
  const report = (item: ShareItem, result: ShareResult) => {
    onShareResult?.("share_to_platform", item.platform);
    onShareResult?.("share_result", item.platform, result);
  };
  return (
    <Box width={screen.width}>
      <Box color={0xfff6f6f6} radius={[16, 16, 0, 0]} padding={{ vertical: 24 }}>
        <CommonShareListWidget
          shareItems={[...shareItems.values()]}
          shareModelFetcher={shareModelFetcher}
          onShareResult={report}
          onShareItemClick={props.onShareItemClick}
          shareTextColor={dark}
          shareImageSize={45}
          paddingBetweenImageAndText={10}
        />
      </Box>
      <Box color={0xffffffff} padding={{ bottom: screen.padding.bottom }}>
        <ActionSheetCloseButton />
      </Box>
    </Box>
  );
}

interface CourseShareDialogProps {
  imageUrl?: string | undefined;
  shareContentType: ShareContentType;
  courseID?: string;
  lessonID?: string;
  courseDetail?: CourseDetail;
}

/** Shares a course or one of its lessons. */
export function CourseShareDialog(props: CourseShareDialogProps) {
  const { imageUrl, shareContentType, courseID, lessonID, courseDetail } = props;
  const manager = ShareManager.instance;
  const wanted = { shareContentType, courseId: courseID, lessonId: lessonID };
  return (
    <ShareDialog
      shareModelFetcher={withPicture(imageUrl, () => manager.getCourseShareModel(wanted))}
      onShareResult={(event, platform, result) =>
        manager.onCourseShareEvent(event, platform, {
          courseDetail,
          lessonID,
          shareContentType,
          shareResult: resultText(result),
        })
      }
    />
  );
}

interface WordShareDialogProps {
  imageUrl?: string | undefined;
  gid: string;
  bookId: string;
  word: string;
}

export function WordShareDialog({ imageUrl, ...word }: WordShareDialogProps) {
  const manager = ShareManager.instance;
  return (
    <ShareDialog
      shareModelFetcher={withPicture(imageUrl, () => manager.getWordShareModel(word))}
      onShareResult={(event, platform, result) =>
        manager.onWordShareEvent(event, platform, resultText(result))
      }
    />
  );
}

interface VideoChatShareDialogProps {
  topicId: string;
  star: number;
  source: string;
}

/** Shares the scene that was just practised. */
export function VideoChatShareDialog({ topicId, star, source }: VideoChatShareDialogProps) {
  const fetchWithSource = async () => {
    const model = await ShareManager.instance.getFinishVideoChatShareModel({ topicId, star });
    if (model) model.targetUrl += `&source=${source}`;
    return model;
  };
  return (
    <ShareDialog
      shareModelFetcher={fetchWithSource}
      onShareItemClick={({ platform }) =>
        onQZEvent("share_video_chat", {
          extMap: { enter_from: "free_talk", action: "click", star, platform },
        })
      }
    />
  );
}

function withPicture(imgUrl: string | undefined, fetch: Fetcher): Fetcher {
  return async () => {
    const fetched = await fetch();
    return fetched && new ShareModel({ ...fetched, imgUrl });
  };
}

function resultText(result: ShareResult | undefined): string | undefined {
  return result === undefined ? undefined : (getShareResultString(result) ?? undefined);
}
