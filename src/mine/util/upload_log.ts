import { uploadAlog } from "@/packages/zr_monitor/monitor";

const day = 86_400_000;

/** Sends the log of the last 24 hours. */
export function uploadLogOfDay(scene: string): Promise<boolean> {
  const now = Date.now();
  return uploadAlog(scene, now - day, now);
}
