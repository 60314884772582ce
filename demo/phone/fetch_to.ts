import { networkChannel } from "@/channels/network";
import { renameEntry } from "./file_store";
import type { Phone } from "./host";

/** Downloads over the phone's own network, and puts the file where it belongs. */
export async function fetchTo(phone: Phone, url: string, path: string): Promise<void> {
  const reply = await phone.answerCall({
    channel: networkChannel.name,
    method: "downloadFile",
    args: { url, fileName: crypto.randomUUID(), path: "downloads", headers: null },
  });
  await renameEntry((reply as { tempFilePath: string }).tempFilePath, path);
}
