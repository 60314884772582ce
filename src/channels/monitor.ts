/*
 * Types the calls that hand events, timings, statuses and uncaught errors to the host, and the one
 * that uploads its log.
 */
import { MethodChannel } from "@/toolkit/channel";

/** A map as JSON text. */
type Encoded = string | null;

interface MonitorMethods {
  monitorEvent(args: {
    serviceName: string;
    category: Encoded;
    metric: Encoded;
    extraLog: Encoded;
  }): void;
  /**
   * `duration` is a map as text, not a number: 120 alone does not compile, `'{"load":120}'` does.
   */
  monitorDuration(args: { serviceName: string; duration: Encoded; extraLog: Encoded }): void;
  monitorStatusRate(args: { serviceName: string; status: number; extraLog: Encoded }): void;
  monitorStatusAndDuration(args: {
    serviceName: string;
    status: number;
    duration: Encoded;
    extraLog: Encoded;
  }): void;
  monitorPerformance(args: {
    serviceName: string;
    metricSwitchName: string | null;
    extraValues: Encoded;
    extraStatus: Encoded;
    extValue: Encoded;
  }): void;
  /**
   * Both custom fields must be present but can only be null, so details have to go into
   * `errorString`.
   */
  reportUncaughtError(args: {
    errorString: string;
    customData: null;
    customLongData: null;
  }): boolean;
  /** Uploads the host's log between two times in milliseconds since the epoch. */
  uploadAlog(args: { scene: string; beginTime: number; endTime: number }): boolean;
}

/** The host's performance monitoring. */
export const monitorChannel = new MethodChannel<MonitorMethods>("monitor");
