import { acceptVideoChatInvite as acceptInvitation } from "@/chat/util/accept_invite";
import { openPage } from "@/common/util/push_page_route";
import {
  acceptVideoChatInvite,
  checkNeedSupplement,
  downloadFirstLessonResource,
  endRecording,
  gotoChallengePageById,
  gotoClassOrChallengePageIfNeeded,
  gotoCourseDetailPage,
  openFeedbackPage,
  openLoginPage,
  openPageByUrl,
  openProfileSupplementPage,
  showFeedbackReplayDialog,
  updatePhoneInfoForOneKeyLogin,
} from "@/common/util/upper_services";
import { RecorderPlugin } from "@/course/plugin/recorder_plugin";
import { FileDownloadUtils } from "@/course/util/file_download_utils";
import {
  gotoChallengePageById as openChallenge,
  gotoClassOrChallengePageIfNeeded as openLesson,
  gotoCourseDetailPage as openCourse,
} from "@/course/util/tools";
import { showFeedbackReplayDialog as showReplyDialog } from "@/main/feedback_reply_dialog";
import { offerCallServices } from "@/main/util/call_services";
import { openPageByUrl as openLink } from "@/main/util/page_links";
import { updatePhoneInfo } from "@/mine/manager/one_key_login";
import { checkNeedSupplement as checkSupplement } from "@/mine/util/profile_supplement_util";
import { pages } from "@/pages";

/** Gives the services below the pages and managers that they ask for. */
export function offerUpperServices(): void {
  openLoginPage.fill(
    async (args) => (await openPage<boolean>(pages.LoginPage(args), { fromBottom: true })) ?? null,
  );
  checkNeedSupplement.fill(checkSupplement);
  openProfileSupplementPage.fill((args) => openPage(pages.ProfileSupplementPage(args)));
  gotoCourseDetailPage.fill(openCourse);
  gotoClassOrChallengePageIfNeeded.fill(openLesson);
  gotoChallengePageById.fill(openChallenge);
  downloadFirstLessonResource.fill((resources) =>
    FileDownloadUtils.instance.downloadFirstLessonResource(resources),
  );
  acceptVideoChatInvite.fill(acceptInvitation);
  offerCallServices();
  endRecording.fill(() => RecorderPlugin.instance.endRecording());
  openFeedbackPage.fill(() => openPage(pages.WriteFeedbackPage({})));
  openPageByUrl.fill(openLink);
  showFeedbackReplayDialog.fill(showReplyDialog);
  updatePhoneInfoForOneKeyLogin.fill(() => void updatePhoneInfo());
}
