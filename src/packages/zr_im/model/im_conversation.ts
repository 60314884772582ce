import { Message } from "@/packages/zr_im/model/im_message";
import {
  boolField,
  idField,
  intField,
  listField,
  mapOf,
  readFields,
  textField,
  textMapField,
  writeFields,
  type Readers,
} from "@/packages/zr_im/model/record_fields";
import type { JsonMap } from "@/toolkit/json";

type CoreInfoFields = Omit<ConversationCoreInfo, "toJson">;
type SettingInfoFields = Omit<ConversationSettingInfo, "toJson">;
type ConversationFields = Omit<Conversation, "copy" | "toJson">;

export class ConversationCoreInfo {
  conversationId: string | undefined;
  version: string | undefined;
  name: string | undefined;
  desc: string | undefined;
  icon: string | undefined;
  notice: string | undefined;
  ext: Record<string, string | undefined> | undefined;

  static fromJson(this: void, json: unknown): ConversationCoreInfo {
    return Object.assign(new ConversationCoreInfo(), readFields(json, coreInfoReaders));
  }

  toJson(): JsonMap {
    return writeFields<CoreInfoFields>(this, coreInfoReaders);
  }
}

export class ConversationSettingInfo {
  conversationId: string | undefined;
  version: string | undefined;
  stickTop: number | undefined;
  mute: number | undefined;
  favor: number | undefined;
  ext: Record<string, string | undefined> | undefined;

  static fromJson(this: void, json: unknown): ConversationSettingInfo {
    return Object.assign(new ConversationSettingInfo(), readFields(json, settingInfoReaders));
  }

  toJson(): JsonMap {
    return writeFields<SettingInfoFields>(this, settingInfoReaders);
  }
}

export class Conversation {
  conversationId: string | undefined;
  conversationShortId: string | undefined;
  conversationType: number | undefined;
  isMember: boolean | undefined;
  memberCount: number | undefined;
  unreadCount: number | undefined;
  updatedTime: number | undefined;
  minIndex: string | undefined;
  readIndex: string | undefined;
  lastMessageIndex: string | undefined;
  ticket: string | undefined;
  inboxType: number | undefined;
  hasMore: boolean | undefined;
  draftTime: number | undefined;
  draftContent: string | undefined;
  localExt: JsonMap | undefined;
  memberIds: (string | undefined)[] | undefined;
  lastMessage: Message | undefined;
  mentionMessages: (Message | undefined)[] | undefined;
  coreInfo: ConversationCoreInfo | undefined;
  settingInfo: ConversationSettingInfo | undefined;

  constructor(fields: Partial<ConversationFields> = {}) {
    Object.assign(this, fields);
  }

  static fromJson(this: void, json: unknown): Conversation {
    return new Conversation(readFields(json, conversationReaders));
  }

  toJson(): JsonMap {
    return writeFields<ConversationFields>(this, conversationReaders);
  }

  /** Shares its lists, maps and records with this one. */
  copy(): Conversation {
    return new Conversation(this);
  }
}

const coreInfoReaders: Readers<CoreInfoFields> = {
  conversationId: textField,
  version: idField,
  name: textField,
  desc: textField,
  icon: textField,
  notice: textField,
  ext: textMapField,
};

const settingInfoReaders: Readers<SettingInfoFields> = {
  conversationId: textField,
  version: idField,
  stickTop: intField,
  mute: intField,
  favor: intField,
  ext: textMapField,
};

const conversationReaders: Readers<ConversationFields> = {
  conversationId: textField,
  conversationShortId: idField,
  conversationType: intField,
  isMember: boolField,
  memberCount: intField,
  unreadCount: intField,
  updatedTime: intField,
  minIndex: idField,
  readIndex: idField,
  lastMessageIndex: idField,
  ticket: textField,
  inboxType: intField,
  hasMore: boolField,
  draftTime: intField,
  draftContent: textField,
  localExt: mapOf,
  memberIds: listField(idField),
  lastMessage: Message.fromJson,
  mentionMessages: listField(Message.fromJson),
  coreInfo: ConversationCoreInfo.fromJson,
  settingInfo: ConversationSettingInfo.fromJson,
};
