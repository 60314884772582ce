/*
 * Opens a sheet with two sources and hands the path of the chosen photo to a callback. A tapped
 * row leads through the permissions its source needs to the system's picker. Refusals and errors
 * on that way end as null with a line in the log, so the caller has one case for having no photo.
 */
import { createElement } from "react";
import { deviceInfoChannel } from "@/channels/device_info";
import { QZBottomSheet } from "@/common/component/qz_bottom_sheet";
import { ImagePickerPlugin, ImagePickerSource } from "@/common/plugin/image_picker_plugin";
import { showPopup } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { executeWithPermissions } from "@/common/util/permission_guards";
import { Alog } from "@/packages/zr_alog/alog";
import { Completer } from "@/toolkit/completer";
import { platform } from "@/toolkit/platform";
import type { Permission } from "@/toolkit/platform_channel";
import { textOf } from "@/toolkit/text_of";

const tag = "Profile";
const largestSide = 400;

/** Has the learner take or choose a photo. `onPicked` gets its path, or null without one. */
export function pickerImage(onPicked: (path: string | null) => void): void {
  // Returns a function, so neither a permission nor the picker is asked for until the row is
  // tapped.
  const pick = (source: ImagePickerSource) => () =>
    void pickImageWithCheckPermission(source).then(onPicked);
  const items = [
    { text: "拍照", onTap: pick(ImagePickerSource.camera) },
    { text: "从相册选取", onTap: pick(ImagePickerSource.gallery) },
  ];
  const builder = () => createElement(QZBottomSheet, { items });
  void showPopup({ context: homeKey.context, builder });
}

async function pickImageWithCheckPermission(source: ImagePickerSource): Promise<string | null> {
  void Alog.info(tag, "start pick image with permission");
  // executeWithPermissions reports through callbacks, and this turns them into one promise. After
  // a refusal both onRefuse and errorCallback may run; the promise keeps its first result.
  const picked = new Completer<string | null>();
  const giveUp = (reason: string) => () => {
    void Alog.info(tag, reason);
    picked.complete(null);
  };
  await executeWithPermissions({
    permissions: await permissionsFor(source),
    // Completes with the promise of the picker, so the result waits until the learner has chosen.
    executeCallback: () => picked.complete(pickImage(source)),
    onRefuse: giveUp("permission refused"),
    errorCallback: giveUp("request permission error"),
  });
  return picked.promise;
}

/**
 * For the camera the answer depends on the phone: an Android phone of brand "OPPO" gives camera
 * and photos, an iPhone just camera.
 */
async function permissionsFor(source: ImagePickerSource): Promise<Permission[]> {
  if (source === ImagePickerSource.gallery) return ["photos"];
  return (await cameraWritesPhotos()) ? ["camera", "photos"] : ["camera"];
}

/** The cameras of some brands put the picture into the common storage. */
async function cameraWritesPhotos(): Promise<boolean> {
  // Comes first so that iOS does not ask the device channel at all.
  if (platform.isIOS) return false;
  const info = await deviceInfoChannel.invoke("read");
  const brands = ["HUAWEI", "Xiaomi", "Samsung", "SAMSUNG", "samsung", "OPPO"];
  // The comparison heeds upper and lower case, which is why Samsung is listed in three spellings.
  // Without a brand the empty text matches none, and photos is not asked for.
  return brands.includes(info?.brand ?? "");
}

/**
 * Turns an error into null, because the caller passes the result on without handling a rejection.
 */
async function pickImage(source: ImagePickerSource): Promise<string | null> {
  try {
    return await ImagePickerPlugin.instance.pickImageUsingSystemPicker({
      source,
      maxWidth: largestSide,
      maxHeight: largestSide,
    });
  } catch (error) {
    void Alog.error(tag, `pick image failed: ${textOf(error)}`);
    return null;
  }
}
