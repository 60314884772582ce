import { MethodChannel } from "@/toolkit/channel";

interface ImagePickerMethods {
  /** Answers the paths of the pictures. */
  pickImage(args: { allowTakePhoto: boolean; maxImagesCount: number }): string[] | null;
  /** `source` is 0 for the camera and 1 for the gallery. Scales the picture down to the sizes. */
  pickImageUsingSystemPicker(args: {
    source: number;
    maxWidth: number | null;
    maxHeight: number | null;
  }): string | null;
}

export const imagePickerChannel = new MethodChannel<ImagePickerMethods>(
  "com.edu.qz.mirelo/image_picker_method",
);
