import type { UploadAnswer, UploadedPicture } from "@/channels/service/feedback";
import type { ArgsOf, ReplyOf } from "@/channels/service/route";
import { hosts } from "@/common/constant/hosts";
import { ask, badData, get, post, upload } from "@/common/util/http_util";
import { learnerStore, OfLearner, watchLearner } from "@/common/util/learner";
import { FeedbackItem, FeedbackType } from "@/mine/model/feedback_item";
import { Alog } from "@/packages/zr_alog/alog";
import { asInt, asList, asText, fieldsOf, isMap, parseJson } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";

const lastIdKey = "last_feedback_id";
const noAnswer = 600;
const notTaken = "提交失败";
const service = { baseUrl: hosts.feedback };

/** The ids of messages that got no answer, by what is in them: the service takes each once. */
const unanswered = new OfLearner(() => new Map<string, string>());

export const feedbackInfoLog = (text: string) => void Alog.info("Feedback", text);
export const feedbackErrorLog = (text: string) => void Alog.error("Feedback", text);

/** Takes the learner's messages to the service and its answers back. */
export const FeedbackManager = {
  /**
   * Answers null, or what to tell the learner when the message has not been taken. Nothing goes out
   * once `isHere` says that she has gone.
   */
  async postFeedbackMessage(
    content: string,
    contact: string,
    paths: readonly string[],
    isHere = watchLearner(),
  ): Promise<string | null> {
    const images = isHere() ? await Promise.all(paths.map(uploadImage)) : [];
    if (!isHere()) return notTaken;
    const failure = images.find((image) => typeof image === "string");
    if (failure !== undefined) return failure;
    const uploaded = images.filter((image) => typeof image !== "string");
    const message = { content, contact, ...imageFields(uploaded) };
    const { value: ids } = unanswered;
    const key = JSON.stringify([content, contact, paths]);
    const id = ids.get(key) ?? crypto.randomUUID();
    ids.set(key, id);
    const options = { ...service, headers: { "x-request-id": id }, isRepeatable: true };
    const reply = await ask(post, "/feedback/1/post_message/", message, options);
    if (typeof reply === "string") return "反馈出现错误，请重试";
    ids.delete(key);
    return reply.message === "success" ? null : notTaken;
  },

  /** The whole conversation, the oldest entry first, or a text to show. */
  async fetchFeedbackList(): Promise<FeedbackItem[] | string> {
    const store = await learnerStore();
    const list = await fetchList();
    if (typeof list === "string") return list;
    const { items, greeting } = list;
    const all = greeting ? [...items, greeting] : items;
    const latest = all[0]?.id;
    if (latest !== undefined) await store.setInt(lastIdKey, latest);
    return all.reverse();
  },

  /** Whether the service has answered since the last time. */
  async checkHasFeedbackReply(): Promise<boolean> {
    const store = await learnerStore();
    const lastId = store.getInt(lastIdKey);
    if (lastId === undefined) return false;
    const list = await fetchList({ count: 1 });
    const latest = typeof list === "string" ? undefined : list.items[0];
    if (latest?.id === undefined || latest.id === lastId) return false;
    await store.setInt(lastIdKey, latest.id);
    return latest.type === FeedbackType.reply;
  },
};

interface FeedbackList {
  items: FeedbackItem[];
  /** What the service says to everybody. */
  greeting: FeedbackItem | undefined;
}

async function fetchList(params?: { count: number }): Promise<FeedbackList | string> {
  const reply = await ask(get, "/feedback/2/list/", params, service);
  if (typeof reply === "string") return reply;
  const { message, data, default_item: greeting } = reply;
  const items = message === "success" ? asList(data, FeedbackItem.fromJson) : undefined;
  if (!items) {
    feedbackErrorLog(`反馈列表接口返回数据错误 ${textOf(reply)}`);
    return badData;
  }
  return {
    items,
    greeting: isMap(greeting) ? FeedbackItem.fromJson({ ...greeting, type: 1 }) : undefined,
  };
}

/** The service wants one picture in fields of the form, and several as a list of JSON texts. */
function imageFields(
  images: readonly UploadedPicture[],
): Partial<ArgsOf<"POST", "/feedback/1/post_message/">> {
  const [first] = images;
  if (!first) return {};
  if (images.length === 1) return { ...first, multi_image: "0" };
  const list = images.map((image) => JSON.stringify(image)).join(", ");
  return { image_list: `[${list}]`, multi_image: "1" };
}

/** Answers how the service knows the picture, or a text to show. */
async function uploadImage(path: string, index: number): Promise<UploadedPicture | string> {
  const fail = (reason: unknown, message = "图片上传失败，请重试") => {
    feedbackErrorLog(`上传第${index + 1}图失败: ${textOf(reason)}`);
    return message;
  };
  try {
    const image = { fileName: "image", mimeType: "images/*", data: path };
    const form = { image, watermark: "1" };
    const response = await upload("/feedback/image/v1/upload/", form, service);
    const { statusCode, reasonPhrase } = response;
    if (statusCode === noAnswer) return fail(reasonPhrase, "网络异常");
    if (statusCode !== 200) return fail(reasonPhrase);
    const reply = new TextDecoder().decode(response.body);
    return readUpload(parseJson(reply)) ?? fail(reply);
  } catch (error) {
    return fail(error);
  }
}

function readUpload(reply: unknown): UploadedPicture | undefined {
  if (!isMap<ReplyOf<"POST", "/feedback/image/v1/upload/">>(reply)) return undefined;
  const { message, data } = reply;
  if (message !== "success" || !isMap<UploadAnswer>(data)) return undefined;
  const [first] = Array.isArray(data.url_list) ? data.url_list : [];
  const url = asText(fieldsOf<UploadAnswer["url_list"][0]>(first).url);
  return {
    image_width: asInt(data.width) ?? null,
    image_height: asInt(data.height) ?? null,
    image_uri: url,
  };
}
