import { imageChannel } from "@/channels/image";
import { type HttpReply, networkChannel } from "@/channels/network";
import type { Phone } from "./host";

export function serveImage(phone: Phone): void {
  phone.serve(imageChannel, {
    fetchImage: async ({ url, url_list }) => {
      for (const address of [url, ...(url_list ?? [])]) {
        const reply = (await phone.answerCall({
          channel: networkChannel.name,
          method: "send",
          args: { method: "GET", url: address },
        })) as HttpReply;
        if (reply.status_code === 200) return { data: reply.body ?? null, filePath: null };
      }
      return { data: null, filePath: null };
    },
  });
}
