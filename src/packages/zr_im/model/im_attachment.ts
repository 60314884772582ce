import {
  intField,
  readFields,
  textField,
  textMapField,
  writeFields,
  type Readers,
} from "@/packages/zr_im/model/record_fields";
import type { JsonMap } from "@/toolkit/json";

type AttachmentFields = Omit<Attachment, "toJson">;

export class Attachment {
  msgUuid: string | undefined;
  localPath: string | undefined;
  remoteUrl: string | undefined;
  length: number | undefined;
  type: string | undefined;
  index: number | undefined;
  uploadProgress: number | undefined;
  ext: Record<string, string | undefined> | undefined;
  status: number | undefined;
  hash: string | undefined;
  displayType: string | undefined;
  mimeType: string | undefined;

  static fromJson(this: void, json: unknown): Attachment {
    return Object.assign(new Attachment(), readFields(json, readers));
  }

  toJson(): JsonMap {
    return writeFields<AttachmentFields>(this, readers);
  }
}

const readers: Readers<AttachmentFields> = {
  msgUuid: textField,
  localPath: textField,
  remoteUrl: textField,
  length: intField,
  type: textField,
  index: intField,
  uploadProgress: intField,
  ext: textMapField,
  status: intField,
  hash: textField,
  displayType: textField,
  mimeType: textField,
};
