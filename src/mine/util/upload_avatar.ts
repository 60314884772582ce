import { QZToast } from "@/common/component/toast";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { pickerImage } from "@/common/util/image_picker_util";
import { uploadImage } from "@/common/util/image_uploader";
import { watchLearner } from "@/common/util/learner";

/** Has the learner choose a picture, which becomes the avatar. */
export function uploadAvatar(): void {
  pickerImage((path) => {
    if (path) void upload(path);
  });
}

async function upload(path: string): Promise<void> {
  const isHere = watchLearner();
  const hideHud = QZToast.showProgressHud("上传头像");
  const failure = await send(path, isHere);
  hideHud();
  if (failure === undefined || !isHere()) return;
  QZToast.showHud(failure, { duration: QZToast.middleShowDuration });
}

/** Answers why it failed, if it did. Nothing becomes the avatar of another learner. */
async function send(path: string, isHere: () => boolean): Promise<string | undefined> {
  const { url, msg } = await uploadImage(path, { isAvatar: true });
  if (url === undefined || !isHere()) return msg;
  const changes = { forChange: true, avatarUrl: url };
  const saved = await UserAccountManager.instance.updateUserProfile(changes);
  return typeof saved === "string" ? saved : undefined;
}
