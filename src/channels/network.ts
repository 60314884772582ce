import { MethodChannel } from "@/toolkit/channel";

/** Null stands for a header that the host chooses itself. */
export type HttpHeaders = Record<string, string | null>;

export interface HttpReply {
  /** Below 100 when no answer came. */
  status_code?: number;
  headers?: Record<string, string>;
  body?: Uint8Array;
  error_message?: string;
}

export interface HttpPart {
  key: string;
  type: "string" | "binary" | "file" | "";
  fileName: string | null;
  /** The text of a string part, the bytes of a binary one, the path of a file. */
  data: string | Uint8Array;
  mimeType: string | null;
}

interface NetworkMethods {
  send(args: {
    method: string;
    url: string;
    headers?: HttpHeaders;
    body?: Uint8Array;
    /** The fields of a form, which `body` holds as well. */
    bodyFields?: Record<string, string>;
  }): HttpReply;
  postMultiPart(args: {
    url: string;
    queryMap: Record<string, unknown> | null;
    headers: HttpHeaders | null;
    stringParts: HttpPart[];
    binaryParts: HttpPart[];
    fileParts: HttpPart[];
    /** In seconds. */
    timeout: number | null;
  }): HttpReply;
  downloadFile(args: {
    url: string;
    fileName: string | null;
    path: string | null;
    headers: HttpHeaders | null;
  }): { tempFilePath: string };
}

export const networkChannel = new MethodChannel<NetworkMethods>("kw_network");
