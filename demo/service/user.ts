import { Hono } from "hono";
import { success } from "./envelope";

export const user = new Hono().get("/qz_user/v1/update_info", (context) =>
  success(context, {
    version: "1.0.0",
    status: 1,
    desc: "当前已是最新版本",
    download_addr: "https://www.mirelo.example/download/mirelo.apk",
    ios_download_addr: "",
    button_text: ["以后再说", "立即更新"],
  }),
);
