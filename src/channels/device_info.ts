import { MethodChannel } from "@/toolkit/channel";

export interface PhoneInfo {
  /** As the maker writes it: "HUAWEI", "Xiaomi". */
  brand: string;
  /** "17.4.1" */
  systemVersion: string;
  /** The model's own name: "iPhone15,2". */
  machine: string;
}

export const deviceInfoChannel = new MethodChannel<{ read(): PhoneInfo }>("device_info");
