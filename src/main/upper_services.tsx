import { CommonDialog } from "@/common/component/common_dialog";
import { CustomizedDialog } from "@/common/component/customized_dialog";
import { QZBottomSheet } from "@/common/component/qz_bottom_sheet";
import { QZToast } from "@/common/component/toast";
import { openPageByUrl as openLink } from "@/common/util/page_links";
import { openPage } from "@/common/util/push_page_route";
import { showCommonDialog, showPopup } from "@/common/util/ui_utils";
import {
  checkNeedSupplement,
  endRecording,
  getClassDetail,
  getCourseDetail,
  gotoClassOrChallengePageIfNeeded,
  gotoCourseDetailPage,
  openLoginPage,
  openPageByUrl,
  openRedeemPage,
  openProfileSupplementPage,
  showActionSheet,
  showCustomizedDialog,
  showFeedbackReplayDialog,
  showGeneralDialog,
  showHud,
  showToast,
  showTokenDialog,
  updatePhoneInfoForOneKeyLogin,
} from "@/common/util/upper_services";
import { CourseManager } from "@/course/manager/course_manager";
import { RecorderPlugin } from "@/course/plugin/recorder_plugin";
import {
  gotoClassOrChallengePageIfNeeded as openLesson,
  gotoCourseDetailPage as openCourse,
} from "@/course/util/tools";
import { CourseDetailManager } from "@/home/manager/course_detail_manager";
import { showFeedbackReplayDialog as showReplyDialog } from "@/main/feedback_reply_dialog";
import { homeKey } from "@/main/home_key";
import { TokenDialog } from "@/mine/component/token_dialog";
import { updatePhoneInfo } from "@/mine/manager/one_key_login";
import { checkNeedSupplement as checkSupplement } from "@/mine/util/profile_supplement_util";
import { pages } from "@/pages";

/** Gives the services below the dialogs and pages that they ask for. */
export function offerUpperServices(): void {
  showToast.fill((text, options) => QZToast.showToast(text, options));
  showHud.fill((text, options) => QZToast.showHud(text, options));
  showCustomizedDialog.fill(({ forceShow, ...options }) => {
    const child = <CustomizedDialog {...options} />;
    return showCommonDialog<string>({ context: homeKey.context, child, forceShow });
  });
  showGeneralDialog.fill(({ buttonsText = [], ...options }) => {
    const child = <CommonDialog {...options} buttonsText={buttonsText} />;
    return showCommonDialog<string>({ context: homeKey.context, child });
  });
  showActionSheet.fill(async (items) => {
    const builder = () => <QZBottomSheet items={items} />;
    await showPopup({ context: homeKey.context, builder });
  });
  openLoginPage.fill(
    async (args) => (await openPage<boolean>(pages.LoginPage(args), { fromBottom: true })) ?? null,
  );
  checkNeedSupplement.fill(checkSupplement);
  openProfileSupplementPage.fill(async (args) => {
    await openPage(pages.ProfileSupplementPage(args));
  });
  gotoCourseDetailPage.fill(openCourse);
  gotoClassOrChallengePageIfNeeded.fill(openLesson);
  getCourseDetail.fill((...args) => CourseDetailManager.instance.getCourseDetail(...args));
  getClassDetail.fill((...args) => CourseManager.instance.getClassDetail(...args));
  endRecording.fill(async () => RecorderPlugin.instance.endRecording());
  openPageByUrl.fill(openLink);
  openRedeemPage.fill((args) => void openPage(pages.RedeemPage(args)));
  showFeedbackReplayDialog.fill(showReplyDialog);
  showTokenDialog.fill(({ imageUrl, text, buttonTitle }) => {
    const child = <TokenDialog imageUrl={imageUrl} text={text} buttonTitle={buttonTitle} />;
    return showCommonDialog<string>({
      context: homeKey.context,
      barrierDismissible: false,
      child,
    });
  });
  updatePhoneInfoForOneKeyLogin.fill(() => void updatePhoneInfo());
}
