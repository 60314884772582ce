/*
 * Uploads a picture and answers either its address or a text for the learner; failures do not come
 * as exceptions. The status of the response is judged first, then the reply in its body, and a
 * picture counts as uploaded once a code 0 brings an address that is not empty.
 */
import type { DataFrom, Reply } from "@/channels/service/route";
import { lossPauses, messageOf, upload } from "@/common/util/http_util";
import { Alog } from "@/packages/zr_alog/alog";
import { asText, fieldsOf, isMap, parseJson } from "@/toolkit/json";
import { insist } from "@/toolkit/timer";

const tag = "ImageUploader";
/**
 * The status of a request that got no response, as without a network.
 */
const noAnswer = 600;
const uploadFailed = "出现错误，请重试";

/** The picture's address, or what to tell the learner. */
type UploadImageResult = { url: string; msg?: undefined } | { url?: undefined; msg: string };

interface UploadOptions {
  /**
   * Chooses both the route and the name of the form field; the reply is read the same way.
   */
  isAvatar?: boolean;
  /** As it was taken: a second upload beside a slow one would hold up both. */
  isLarge?: boolean;
}

export async function uploadImage(
  path: string,
  { isAvatar = false, isLarge = false }: UploadOptions = {},
): Promise<UploadImageResult> {
  try {
    const send = () =>
      isAvatar
        ? upload("/qz_user/v1/avatar", { avatar: { fileName: "avatar", data: path } })
        : upload("/qz_user/v1/upload_image", { image: { fileName: "image", data: path } });
    // A normal picture is sent again after 5 seconds without a response, then after 8 more.
    const response = await (isLarge ? send() : insist(lossPauses, send));
    if (response.statusCode === noAnswer) return { msg: "网络异常" };
    if (response.statusCode !== 200) return { msg: "请求错误" };
    return readUpload(new TextDecoder("utf-8", { fatal: true }).decode(response.body));
  } catch {
    return { msg: uploadFailed };
  }
}

/**
 * Bytes that are no valid UTF-8 have thrown before this and end in the catch above. Here text that
 * is no JSON object gets the same message.
 */
function readUpload(text: string): UploadImageResult {
  const reply = parseJson(text);
  if (!isMap<Reply<unknown>>(reply)) return { msg: uploadFailed };
  if (reply.code !== 0) {
    const msg = messageOf(reply);
    void Alog.error(tag, `图片上传失败: ${msg}`);
    return { msg };
  }
  const url = asText(fieldsOf<DataFrom<"POST /qz_user/v1/upload_image">>(reply.data).url);
  if (url) return { url };
  void Alog.error(tag, "图片地址错误");
  return { msg: uploadFailed };
}
