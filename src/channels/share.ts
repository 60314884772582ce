import { MethodChannel } from "@/toolkit/channel";

export interface ShareRequest {
  title: string | null;
  description: string | null;
  targetUrl: string;
  imgUrl: string;
  shareType: number;
  /** A page of the target's own small programs. */
  path: string | null;
}

export const shareChannel = new MethodChannel<{
  /** Answers the index of the result. */
  share(args: ShareRequest): number;
  checkIfAppInstalled(args: { name: "wechat" | "qq" }): boolean;
}>("com.qz.mirelo/share_plugin");
