/*
 * Checks the values that reach the native monitorEvent call, in order: the event's name, its
 * categories, its numbers and its log.
 */
import { expect, test } from "vitest";
import * as metrics from "@/common/manager/gauntry_monitor_manager";
import { startPhone } from "../../../demo/phone/phone";

test("outcomes are sent with the values that were known", async () => {
  const phone = await startPhone({ frame: false });
  const events = () =>
    phone.calls
      .filter(({ method }) => method === "monitorEvent")
      .map(({ args }) => Object.values(args as object));

  // A missing score goes out as 0, whereas a failure without an error sends no log at all.
  metrics.monitorAIRateResult(true, undefined);
  metrics.monitorLoginResult(false);
  metrics.monitorLoginResult(false, { error: "passport_error" });
  // The status 0 is not WiFi, so the event is expected to say 非WiFi.
  phone.answer("com.qz.mirelo/reachability_method", "currentReachabilityStatus", 0);
  await metrics.monitorVideoPreload(300);
  expect(events()).toEqual([
    ["audio_upload", '{"AI_rate_success":true}', '{"AI_rate_score":0}', null],
    ["login_success", '{"result":"failed"}', null, null],
    ["login_success", '{"result":"failed"}', null, '{"error":"passport_error"}'],
    ["video_preload", '{"network_status":"非WiFi"}', '{"duraion":300}', null],
  ]);
});
