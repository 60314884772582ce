/*
 * Reports how logins, payments, audio uploads, launches and video preloads went. Each function
 * builds one event: texts and flags go into the second argument, numbers into the third, and the
 * error of a failed login step into extraLog. Nothing is kept between calls.
 */
import { NetworkStatus, ReachabilityPlugin } from "@/common/plugin/reachability_plugin";
import { monitorDuration, monitorEvent } from "@/packages/zr_monitor/monitor";

// What became of the steps that the business depends on.

const outcome = (success: boolean) => (success ? "success" : "failed");

interface Failure {
  error?: unknown;
}

/**
 * The loose comparison covers null and undefined, which send no log; an error such as 0 or an
 * empty text is still sent.
 */
const failureLog = ({ error }: Failure) => ({ extraLog: error == null ? undefined : { error } });

export function monitorLoginSendAuthCodeResult(result: string): void {
  monitorEvent("login_send_auth_code", { result }, null);
}

export function monitorLoginSDKResult(result: string, failure: Failure = {}): void {
  monitorEvent("login_SDK_success", { result }, null, failureLog(failure));
}

export function monitorLoginUserInfoResult(result: string, failure: Failure = {}): void {
  monitorEvent("login_user_info", { result }, null, failureLog(failure));
}

export function monitorLoginResult(success: boolean, failure: Failure = {}): void {
  monitorEvent("login_success", { result: outcome(success) }, null, failureLog(failure));
}

export function monitorRedeemResult(success: boolean): void {
  monitorEvent("course_redeem", { result: outcome(success) }, null);
}

/**
 * An unknown amount is sent as 0, so a 0 in the metric need not be a real amount.
 */
export function monitorBalanceRechargeResult(result: string, amount: number | undefined): void {
  monitorEvent(
    "balance_recharge",
    { balance_recharge_result: result },
    { balance_recharge_amount: amount ?? 0 },
  );
}

export function monitorBuyCourseResult(success: boolean, amount: number | undefined): void {
  monitorEvent(
    "buy_course",
    { buy_course_result: outcome(success) },
    { buy_course_amount: amount ?? 0 },
  );
}

export function monitorAudioSliceUploadResult(success: boolean): void {
  monitorEvent("audio_upload", { audio_slice_success: success }, null);
}

/**
 * Shares the event name audio_upload with the slice result; the key AI_rate_success tells them
 * apart.
 */
export function monitorAIRateResult(success: boolean, score: number | undefined): void {
  monitorEvent("audio_upload", { AI_rate_success: success }, { AI_rate_score: score ?? 0 });
}

export function monitorLaunchDuration(duration: number): void {
  monitorDuration("launch_duration", { duration });
}

export async function monitorVideoPreload(duration: number | undefined): Promise<void> {
  // This is the network at the time of the report, which may differ from that during the preload.
  // The event goes out only after the status is known.
  const status = await ReachabilityPlugin.instance.currentReachabilityStatus();
  // No network at all is also reported as 非WiFi.
  const network = status === NetworkStatus.reachableViaWiFi ? "WiFi" : "非WiFi";
  // The service knows the metric by this spelling.
  monitorEvent("video_preload", { network_status: network }, { duraion: duration ?? 0 });
}
