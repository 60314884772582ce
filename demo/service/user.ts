import type { PushFrequency, PushGuide, UserRoutes } from "@/channels/service/user";
import { success } from "./envelope";
import { serve } from "./serve";

const guide = {
  picture_url: "",
  guide_title: "开启推送通知",
  guide_content: "好友约你练口语时，第一时间告诉你",
  button_text: "开启",
};

const configs: Record<string, PushFrequency & { android?: PushGuide; ios?: PushGuide }> = {
  open_push_privilege: { min_stay_time: 5, max_toast_time: 4, interval: 3 },
  open_msg_push_toast: { android: guide, ios: guide },
};

export const user = serve<UserRoutes>({
  "GET /qz_user/v1/config": (context) =>
    success(context, configs[context.req.query("key") ?? ""] ?? {}),
  "GET /qz_user/v1/update_info": (context) =>
    success(context, {
      version: "1.0.0",
      status: 1,
      desc: "当前已是最新版本",
      download_addr: "https://www.mirelo.example/download/mirelo.apk",
      ios_download_addr: "",
      button_text: ["以后再说", "立即更新"],
    }),
});
