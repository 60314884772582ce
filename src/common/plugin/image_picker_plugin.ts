import { imagePickerChannel } from "@/channels/image_picker";
import { typedReply } from "@/common/plugin/host_reply";

/** The host gets these numbers. */
export enum ImagePickerSource {
  camera,
  gallery,
}

/** The host's windows for choosing pictures. They answer paths. */
export class ImagePickerPlugin {
  static readonly instance = new ImagePickerPlugin();

  private constructor() {}

  async pickImage(options: {
    allowTakePhoto: boolean;
    maxImagesCount: number;
  }): Promise<string[] | null> {
    const reply: unknown = await imagePickerChannel.invoke("pickImage", options);
    if (!Array.isArray(reply)) return null;
    if (reply.some((path) => typeof path !== "string")) {
      throw new TypeError("The host answered a picture without its path");
    }
    return reply;
  }

  /** Scales the picture down to the sizes. Null when the learner chose none. */
  pickImageUsingSystemPicker(options: {
    source: ImagePickerSource;
    maxWidth?: number;
    maxHeight?: number;
  }): Promise<string | null> {
    const { source, maxWidth = null, maxHeight = null } = options;
    const reply = imagePickerChannel.invoke("pickImageUsingSystemPicker", {
      source,
      maxWidth,
      maxHeight,
    });
    return typedReply(reply, "string");
  }
}
