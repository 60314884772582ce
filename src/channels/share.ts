import { MethodChannel } from "@/toolkit/channel";

export interface ShareRequest {
  title: string | null;
  description: string | null;
  targetUrl: string;
  imgUrl: string;
  /** Where to: 0 and 1 are the moments and the chats of "wechat", 2 and 3 those of "qq". */
  shareType: number;
  /** A page of the target's own small programs. */
  path: string | null;
}

export const shareChannel = new MethodChannel<{
  /** Answers 0 without the other app, 1 for success, 2 for a failure, 3 when it was given up. */
  share(args: ShareRequest): number;
  checkIfAppInstalled(args: { name: "wechat" | "qq" }): boolean;
}>("com.qz.mirelo/share_plugin");
