/*
 * Answers the app's monitoring calls without acting on what they report; the upload of logs alone
 * depends on the phone, and yields false without a connection.
 */
import { monitorChannel } from "@/channels/monitor";
import type { Phone } from "./host";

/** Takes all reports; `phone.calls` shows them. */
export function serveMonitor(phone: Phone): void {
  phone.serve(monitorChannel, {
    monitorEvent: () => {},
    monitorDuration: () => {},
    monitorStatusRate: () => {},
    monitorStatusAndDuration: () => {},
    monitorPerformance: () => {},
    reportUncaughtError: () => true,
    uploadAlog: () => phone.connection !== "none",
  });
}
