import { hosts } from "@/common/constant/hosts";
import { badData, get } from "@/common/util/http_util";
import { FeedbackItem, FeedbackType } from "@/mine/model/feedback_item";
import { Alog } from "@/packages/zr_alog/alog";
import { post, postMultiPart } from "@/packages/zr_network/network";
import { isMap, type JsonMap, parseJson } from "@/toolkit/json";
import { Preferences } from "@/toolkit/preferences";
import { textOf } from "@/toolkit/text_of";

const lastIdKey = "last_feedback_id";
const noAnswer = 600;

export const feedbackInfoLog = (text: string) => void Alog.info("Feedback", text);
export const feedbackErrorLog = (text: string) => void Alog.error("Feedback", text);

/** What went wrong, in words for the learner. */
export class FeedbackError extends Error {}

/** Takes the learner's messages to the service and its answers back. */
export const FeedbackManager = {
  /** Answers whether the service has accepted the message. */
  async postFeedbackMessage(
    content: string,
    contact: string,
    paths: readonly string[],
  ): Promise<boolean> {
    const images = await uploadImages(paths);
    const response = await post(`${hosts.feedback}/feedback/1/post_message/`, {
      body: { content, contact, ...imageFields(images) },
    });
    const reply = parseJson(new TextDecoder().decode(response.body));
    if (!isMap(reply)) {
      feedbackErrorLog(`提交反馈接口请求失败: ${textOf(reply)}`);
      throw new FeedbackError("反馈出现错误，请重试");
    }
    feedbackInfoLog("提交反馈接口请求成功");
    return reply.message === "success";
  },

  /** The whole conversation, the oldest entry first. */
  async fetchFeedbackList(): Promise<FeedbackItem[]> {
    const { items, greeting } = await fetchList({});
    const list = greeting ? [...items, greeting] : [...items];
    await rememberLast(list[0]);
    return list.reverse();
  },

  /** Whether the service has answered since the last time. */
  async checkHasFeedbackReply(): Promise<boolean> {
    const lastId = (await Preferences.instance()).getInt(lastIdKey);
    if (lastId === undefined) return false;
    const [latest] = (await fetchList({ count: 1 })).items;
    if (!latest || latest.id === lastId) return false;
    await rememberLast(latest);
    return latest.type === FeedbackType.reply;
  },
};

async function rememberLast(item: FeedbackItem | undefined): Promise<void> {
  if (item?.id !== undefined) await (await Preferences.instance()).setInt(lastIdKey, item.id);
}

interface FeedbackList {
  items: FeedbackItem[];
  /** What the service says to everybody. */
  greeting: FeedbackItem | undefined;
}

function fetchList(params: { count?: number }): Promise<FeedbackList> {
  return new Promise((resolve, reject) => {
    const errorCallback = (message: string) => {
      feedbackErrorLog(`反馈列表接口请求失败 ${message}`);
      reject(new FeedbackError(message));
    };
    const handle = (reply: JsonMap) => {
      try {
        resolve(readList(reply));
      } catch {
        feedbackErrorLog(`反馈列表接口返回数据错误 ${textOf(reply)}`);
        reject(new FeedbackError(badData));
      }
    };
    const baseUrl = hosts.feedback;
    void get("/feedback/2/list/", handle, { baseUrl, params, errorCallback });
  });
}

function readList({ message, data, default_item: greeting }: JsonMap): FeedbackList {
  if (message !== "success" || !Array.isArray(data)) throw new TypeError("This is no list");
  feedbackInfoLog("反馈列表接口请求成功");
  return {
    items: data.map(FeedbackItem.fromJson),
    greeting: isMap(greeting) ? FeedbackItem.fromJson({ ...greeting, type: 1 }) : undefined,
  };
}

/** The service wants one picture in fields of the form, and several as a list of JSON texts. */
function imageFields(images: readonly JsonMap[]): Record<string, unknown> {
  const [first] = images;
  if (!first) return {};
  if (images.length === 1) return { ...first, multi_image: "0" };
  const list = images.map((image) => JSON.stringify(image)).join(", ");
  return { image_list: `[${list}]`, multi_image: "1" };
}

async function uploadImages(paths: readonly string[]): Promise<JsonMap[]> {
  if (paths.length === 0) return [];
  feedbackInfoLog(`准备上传附加的${paths.length}张图片`);
  const uploads = await Promise.allSettled(paths.map(uploadImage));
  const failure = uploads.find((upload) => upload.status === "rejected");
  if (failure) throw failure.reason;
  feedbackInfoLog("上传图片完毕");
  return uploads.flatMap((upload) => (upload.status === "fulfilled" ? [upload.value] : []));
}

async function uploadImage(path: string, index: number): Promise<JsonMap> {
  const fail = (reason: string, message = "图片上传失败，请重试") => {
    feedbackErrorLog(`上传第${index + 1}图失败: ${reason}`);
    return new FeedbackError(message);
  };
  const response = await postMultiPart(`${hosts.feedback}/feedback/image/v1/upload/`, {
    parts: [
      { type: "file", key: "image", fileName: "image", mimeType: "images/*", data: path },
      { type: "string", key: "watermark", data: "1" },
    ],
  }).catch((error: unknown) => {
    throw fail(textOf(error));
  });
  const { statusCode, reasonPhrase } = response;
  if (statusCode === noAnswer) throw fail(textOf(reasonPhrase), "网络异常");
  if (statusCode !== 200) throw fail(textOf(reasonPhrase));
  const reply = new TextDecoder().decode(response.body);
  const image = readUpload(reply);
  if (!image) throw fail(reply);
  feedbackInfoLog(`上传第${index + 1}图成功`);
  return image;
}

function readUpload(text: string): JsonMap | undefined {
  try {
    const reply = parseJson(text);
    if (!isMap(reply) || reply.message !== "success" || !isMap(reply.data)) return undefined;
    const { width = null, height = null, url_list: urls } = reply.data;
    const [first] = Array.isArray(urls) ? urls : [];
    const url = isMap(first) ? first.url : undefined;
    return { image_width: width, image_height: height, ...(url != null && { image_uri: url }) };
  } catch {
    return undefined;
  }
}
