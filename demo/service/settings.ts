/*
 * Answers with two constant objects, the same for all callers, and with one choice that is stored.
 * The clipboard preference has a table of its own, in which reading and updating use the one id
 * "this", so it does not depend on who is signed in.
 */
import type { AppSettings, CourseConfig, SettingsRoutes } from "@/channels/service/settings";
import { stillAddress } from "./covers";
import { success, successWithoutCode } from "./envelope";
import { serve } from "./serve";
import { Table } from "./store";

const devicePreferences = new Table<{ id: string; is_clipboard_open: boolean }>(
  "device_preferences",
  () => [{ id: "this", is_clipboard_open: true }],
);

/**
 * Some switches are texts such as "no" and "true", others are numbers; a text "false" would still
 * count as true in a bare condition.
 */
const appSettings: AppSettings = {
  common_config: {
    launch_in_word_tab: "no",
    reconnect_WS: "true",
    clipboard_detect: "true",
    native_decode_image: "no",
  },
  qz_pay_config: { review_mode_enabled: 0 },
  qz_iap_config: { PaySDK: "store" },
  qz_ab_config: {
    ab_config: {
      plan_calender: { text: "每天同一时间背单词，更容易坚持。要在日历里加个提醒吗？" },
      video_resolution: { wifi: 3, other: 2 },
      query_machine_practice: { time: 10 },
      topic_game: { mode: 1 },
    },
  },
};

/**
 * The text in `scholarship_usage` names half the fee, and `deduction_rule` gives it as `rate`:
 * change them together. `title_regex` holds the source of an expression that takes a tag with the
 * space after it, as "#hello " in "#hello world".
 */
const courseConfig: CourseConfig = {
  red_packet_text: {
    rules: [
      "每节课完成场景挑战，可以得到一个红包",
      "挑战得分 90 以上，红包会变大",
      "红包里的奖学金可以抵扣课程学费",
    ],
  },
  title_regex: ["[@#][^ ]+ ?"],
  challenge_sub_title: "和老师对台词，录下你的英语",
  challenge_static_images: {
    opening: stillAddress("camera"),
    reward: stillAddress("money"),
    plain: stillAddress("heart"),
    review: stillAddress("camera"),
  },
  download_channel: {
    official: { avatar: "https://www.mirelo.example/avatar/1.svg", lesson_id: 1101 },
    test: { avatar: "https://www.mirelo.example/avatar/1.svg", lesson_id: 1101 },
  },
  scholarship_usage: ["购买课程时，奖学金最多可以抵扣一半学费", "奖学金不能提现，也不能转赠"],
  deduction_rule: { limit_type: "rate", rate: 0.5 },
  report_reason: ["色情低俗", "辱骂谩骂", "政治敏感", "垃圾广告", "诈骗欺骗", "其它违规"],
  user_status_valid_interval: 30_000,
  pre_download_resources: [],
};

/** Settings of the app, of courses and of this phone. */
export const settings = serve<SettingsRoutes>({
  "GET /service/settings/v2/": (context) => successWithoutCode(context, { app: appSettings }),
  "GET /qz_course/v1/course_config": (context) => success(context, courseConfig),
  "GET /qz_user/v1/get_device_preference": (context) => {
    // Falls back to the value of the first row, so a missing row reads as open.
    const { is_clipboard_open } = devicePreferences.get("this") ?? { is_clipboard_open: true };
    return success(context, { is_clipboard_open });
  },
  "POST /qz_user/v1/update_device_preference": async (context) => {
    const form = await context.req.parseBody();
    // Form fields are text, so only the exact "true" turns it on; a missing field turns it off.
    devicePreferences.put({ id: "this", is_clipboard_open: form.is_clipboard_open === "true" });
    return success(context, {});
  },
  "POST /qz_user/v1/msg_push?is_open=:choice": (context) => success(context, {}),
});
