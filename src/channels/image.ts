import { MethodChannel } from "@/toolkit/channel";

interface ImageMethods {
  /** Answers the encoded picture, or the path of a file with it, or neither. */
  fetchImage(args: { url: string; url_list: readonly string[] | null }): {
    data: Uint8Array | null;
    filePath: string | null;
  };
}

export const imageChannel = new MethodChannel<ImageMethods>("kw_image");
