import { MethodChannel } from "@/toolkit/channel";

interface PhoneInfo {
  /** As the maker writes it: "HUAWEI", "Xiaomi". */
  brand: string;
  /** "17.4.1" */
  systemVersion: string;
}

export const deviceInfoChannel = new MethodChannel<{ read(): PhoneInfo }>("device_info");
