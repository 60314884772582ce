import { hosts } from "@/common/constant/hosts";
import { badData } from "@/common/util/http_util";
import { Alog } from "@/packages/zr_alog/alog";
import { postMultiPart } from "@/packages/zr_network/network";
import { isMap, parseJson } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";

const tag = "ImageUploader";
const noAnswer = 600;

/** The picture's address, or what to tell the learner. */
export type UploadImageResult = { url: string; msg?: undefined } | { url?: undefined; msg: string };

/** Uploads the picture at `path`. */
export async function uploadImage(
  path: string,
  { isAvatar = false } = {},
): Promise<UploadImageResult> {
  const name = isAvatar ? "avatar" : "image";
  const address = isAvatar ? "/qz_user/v1/avatar" : "/qz_user/v1/upload_image";
  try {
    const part = { type: "file" as const, key: name, fileName: name, data: path };
    const response = await postMultiPart(hosts.api + address, { parts: [part] });
    if (response.statusCode === noAnswer) return { msg: "网络异常" };
    if (response.statusCode !== 200) return { msg: "请求错误" };
    return readReply(new TextDecoder("utf-8", { fatal: true }).decode(response.body));
  } catch {
    return { msg: "出现错误，请重试" };
  }
}

function readReply(text: string): UploadImageResult {
  const { code, msg, data = {} } = parseJson(text) as Record<string, unknown>;
  if (code !== 0) {
    void Alog.error(tag, `图片上传失败: ${textOf(msg)}`);
    if (msg != null && typeof msg !== "string") throw new TypeError("msg is no text");
    return { msg: msg ?? badData };
  }
  if (!isMap(data)) throw new TypeError("The reply holds no data");
  if (typeof data.url !== "string" || !data.url) {
    void Alog.error(tag, "图片地址错误");
    return { msg: "出现错误，请重试" };
  }
  void Alog.info(tag, "图片上传成功");
  return { url: data.url };
}
