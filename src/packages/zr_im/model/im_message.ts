import { Attachment } from "@/packages/zr_im/model/im_attachment";
import {
  idField,
  intField,
  listField,
  mapOf,
  readFields,
  textField,
  writeFields,
  type Readers,
} from "@/packages/zr_im/model/record_fields";
import { isMap, type JsonMap } from "@/toolkit/json";

type MessageFields = Omit<Message, "contentStr" | "toJson">;

export class Message {
  orderIndex: string | undefined;
  /** "0" until the server has accepted the message. */
  msgId: string | undefined;
  msgType: number | undefined;
  conversationId: string | undefined;
  conversationShortId: string | undefined;
  conversationType: number | undefined;
  uuid: string | undefined;
  sender: string | undefined;
  createdAt: number | undefined;
  content: string | undefined;
  index: string | undefined;
  version: string | undefined;
  deleted: number | undefined;
  svrStatus: number | undefined;
  msgStatus: number | undefined;
  readStatus: number | undefined;
  ext: JsonMap | undefined;
  localExt: JsonMap | undefined;
  mKeyedTags: JsonMap | undefined;
  attachments: (Attachment | undefined)[] | undefined;

  constructor(fields: Partial<MessageFields> = {}) {
    Object.assign(this, fields);
  }

  static fromJson(this: void, json: unknown): Message {
    return new Message(readFields(json, readers));
  }

  toJson(): JsonMap {
    return writeFields<MessageFields>(this, readers);
  }

  /** The text of the body, or the body itself if it holds none that can be read. */
  get contentStr(): string | undefined {
    if (!this.content?.startsWith("{")) return this.content;
    try {
      const body: unknown = JSON.parse(this.content);
      const text = isMap(body) ? (body.text ?? undefined) : undefined;
      return text === undefined || typeof text === "string" ? text : this.content;
    } catch {
      return this.content;
    }
  }
}

const readers: Readers<MessageFields> = {
  orderIndex: idField,
  msgId: idField,
  msgType: intField,
  conversationId: textField,
  conversationShortId: idField,
  conversationType: intField,
  uuid: textField,
  sender: idField,
  createdAt: intField,
  content: textField,
  index: idField,
  version: idField,
  deleted: intField,
  svrStatus: intField,
  msgStatus: intField,
  readStatus: intField,
  ext: mapOf,
  localExt: mapOf,
  mKeyedTags: mapOf,
  attachments: listField(Attachment.fromJson),
};
