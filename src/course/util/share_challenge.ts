import { QZToast } from "@/common/component/toast";
import { ShareContentType, ShareManager } from "@/common/manager/share_manager";
import { type CourseDetail, getLessonFromLessonID } from "@/common/model/course_detail";
import type { ShareItem, ShareModel } from "@/common/model/share_model";

/** Shares the learner's challenge of a lesson; `model` is missing when it could not be had. */
export async function shareChallenge(
  lessonID: string,
  courseDetail: CourseDetail | undefined,
  item: ShareItem,
  model: ShareModel | undefined,
): Promise<void> {
  const shares = ShareManager.instance;
  const share = { courseDetail, lessonID, shareContentType: ShareContentType.challenge };
  shares.onCourseShareEvent("share_to_platform", item.platform, share);
  if (!model) {
    const result = { ...share, shareResult: "link_fail" } as const;
    shares.onCourseShareEvent("share_result", item.platform, result);
    QZToast.showHud("分享内容获取失败", { duration: QZToast.middleShowDuration });
    return;
  }
  model.imgUrl = getLessonFromLessonID(courseDetail?.lessons, lessonID)?.coverImage;
  await shares.doShare({ shareItem: item, shareModel: model, course: share });
}
