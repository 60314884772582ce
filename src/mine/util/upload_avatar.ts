import { QZToast } from "@/common/component/toast";
import { notSignedIn } from "@/common/manager/account_profile";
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
  const say = (message: string) =>
    QZToast.showHud(message, { duration: QZToast.middleShowDuration });
  const isHere = watchLearner();
  QZToast.showProgressHud("上传头像");
  const { url, msg } = await uploadImage(path, { isAvatar: true });
  if (!isHere()) return say(notSignedIn);
  if (url === undefined) return say(msg);
  const changes = { forChange: true, avatarUrl: url };
  const saved = await UserAccountManager.instance.updateUserProfile(changes);
  if (typeof saved === "string") say(saved);
  else QZToast.dismissHud();
}
