/*
 * Keeps the conversation between learners and the makers, with pictures. A picture is uploaded
 * first, and its address then comes back in the form of a posted message. Nothing runs in the
 * background: the makers' answer is written when the learner next reads the list, if her last
 * message is old enough. Messages and answers share one table, told apart by type.
 */
import type { FeedbackPictureFields, FeedbackRoutes } from "@/channels/service/feedback";
import { failureWithoutCode, successWithoutCode } from "./envelope";
import { now } from "./now";
import { keepPicture } from "./profile";
import { serve } from "./serve";
import { Table } from "./store";
import { learnerOf } from "./topics";

interface Entry {
  readonly id: string;
  learner: string;
  /**
   * 0 is the learner's message, 1 the makers' answer.
   */
  type: number;
  /**
   * Seconds since 1970, as text.
   */
  pub_date: string;
  content: string;
  multi_image: number;
  image_url?: string;
  image_width?: number;
  image_height?: number;
  image_list?: FeedbackPictureFields[];
}

const entries = new Table<Entry>("feedback", () => {
  // Three days back in seconds; the answer below follows 7200 seconds, or two hours, later.
  const start = now() - 3 * 24 * 3600;
  const learner = "12000001";
  return [
    {
      id: "1",
      learner,
      type: 0,
      pub_date: String(start),
      content: "跟读的时候能不能放慢一点？",
      multi_image: 0,
    },
    {
      id: "2",
      learner,
      type: 1,
      pub_date: String(start + 7200),
      content:
        "谢谢你的建议，慢速跟读已经在做了。送你一门课表示感谢，复制兑换码就能用：MIRE-LO26-COFF-EE12",
      multi_image: 0,
    },
  ];
});

/**
 * Ids follow the number of entries, so after the two samples comes "3". This holds as long as no
 * entry is removed.
 */
const add = (entry: Omit<Entry, "id" | "pub_date">) =>
  entries.put({ ...entry, id: String(entries.all().length + 1), pub_date: String(now()) });

const conversationOf = (learner: string) =>
  entries.all().filter((entry) => entry.learner === learner);

/** The makers take a minute for it. */
function answerLast(learner: string): void {
  const last = conversationOf(learner).at(-1);
  // Returns when there is no message, when the last one is already an answer, or when it is under
  // 60 seconds old. The new answer has type 1, so reading the list again adds no second one.
  if (last?.type !== 0 || now() - Number(last.pub_date) < 60) return;
  add({ learner, type: 1, content: "谢谢你的反馈！我们都看到了，会尽快处理。", multi_image: 0 });
}

const greeting = {
  id: 0,
  type: 1,
  content: "你好，我是Mirelo君。用得不顺手的地方，想要的功能，都可以告诉我。",
  pub_date: "1780000000",
  multi_image: 0,
};

interface Upload {
  image_uri: string;
  image_width: number;
  image_height: number;
}

/**
 * Sizes from a form are text, whatever the type says, hence the conversion.
 */
const imageOf = ({ image_uri, image_width, image_height }: Upload) => ({
  image_url: image_uri,
  image_width: Number(image_width),
  image_height: Number(image_height),
});

/** What learners write to the makers, and the answers. */
export const feedback = serve<FeedbackRoutes>({
  "POST /feedback/image/v1/upload/": async (context) => {
    const { image } = await context.req.parseBody();
    if (!(image instanceof File)) return failureWithoutCode(context);
    const url = await keepPicture(image);
    const { width, height } = await createImageBitmap(image);
    return successWithoutCode(context, { width, height, url_list: [{ url }] });
  },
  "POST /feedback/1/post_message/": async (context) => {
    const form = await context.req.parseBody<Record<string, string>>();
    const { content = "", image_list: list } = form;
    // Several pictures come as JSON text in one form field; a single one comes as plain fields of
    // the form, read on the next line.
    const images: Upload[] = list ? JSON.parse(list) : [];
    const single = form.image_uri ? imageOf(form as unknown as Upload) : {};
    add({
      learner: learnerOf(context),
      type: 0,
      content,
      multi_image: images.length > 0 ? 1 : 0,
      image_list: images.map(imageOf),
      ...single,
    });
    return successWithoutCode(context);
  },
  "GET /feedback/2/list/": (context) => {
    const learner = learnerOf(context);
    // Must come before the list is read, or a due answer would show up one request late.
    answerLast(learner);
    const count = Number(context.req.query("count") ?? 100);
    // Reversed before the cut, so count keeps the newest entries. The filter and map give new
    // arrays, which leaves the table's order alone.
    const data = conversationOf(learner)
      .map((entry) => ({ ...entry, id: Number(entry.id) }))
      .reverse()
      .slice(0, count);
    return successWithoutCode(context, data, { default_item: greeting });
  },
});
