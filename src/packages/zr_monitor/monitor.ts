/*
 * Passes events, durations and performance values to the host over a channel, with their maps
 * encoded as JSON text. Frame counts take another way: they wait in a list until a timer or the
 * end of the page merges them by scene and sends the averages. Encoding a map also starts the
 * monitor, so a report that carries maps brings the start-up times and the timer with it.
 */
import { monitorChannel } from "@/channels/monitor";
import { onFirstFrame } from "@/packages/zr_monitor/first_frame";
import { FrameCount } from "@/packages/zr_monitor/frame_count";
import { type JsonMap, jsonOrNull } from "@/toolkit/json";

const reportPeriod = 120_000;

interface FpsRecord {
  scene: string;
  count: FrameCount;
}

let isStarted = false;
let fpsRecords: FpsRecord[] = [];

/** Reports the start-up times, and from then on the frame rates. Only the first call counts. */
export function initMonitor(): void {
  if (isStarted) return;
  // Set before anything is reported: onFirstFrame may call back at once, and monitorPerformance
  // comes back here through encode, which would otherwise go on without end.
  isStarted = true;
  onFirstFrame(({ firstPaint, firstContent }) => {
    const times = { vendel_fw_init_time: firstPaint, vendel_first_renderer_time: firstContent };
    monitorPerformance("start", null, times, null);
  });
  const timer = setInterval(reportFrameRates, reportPeriod);
  // Sends the counts gathered since the last period, which would be lost with the page.
  const finish = () => {
    clearInterval(timer);
    reportFrameRates();
  };
  addEventListener("pagehide", finish, { once: true });
}

/** Keeps the frame rate of a visit for the next report. */
export function addFpsMonitorData(record: FpsRecord): void {
  fpsRecords.push(record);
}

export function monitorEvent(
  serviceName: string,
  category: JsonMap | null,
  metric: JsonMap | null,
  { extraLog }: { extraLog?: JsonMap | undefined } = {},
): void {
  void monitorChannel.invoke("monitorEvent", {
    serviceName,
    category: encode(category),
    metric: encode(metric),
    extraLog: encode(extraLog),
  });
}

interface Extra {
  extMap?: JsonMap | undefined;
}

export function monitorDuration(
  serviceName: string,
  duration: JsonMap | null,
  { extMap }: Extra = {},
): void {
  void monitorChannel.invoke("monitorDuration", {
    serviceName,
    duration: encode(duration),
    extraLog: encode(extMap),
  });
}

export function monitorStatusRate(
  serviceName: string,
  status: number,
  { extMap }: Extra = {},
): void {
  void monitorChannel.invoke("monitorStatusRate", {
    serviceName,
    status,
    extraLog: encode(extMap),
  });
}

export function monitorStatusAndDuration(
  serviceName: string,
  status: number,
  duration: JsonMap | null,
  { extMap }: Extra = {},
): void {
  void monitorChannel.invoke("monitorStatusAndDuration", {
    serviceName,
    status,
    duration: encode(duration),
    extraLog: encode(extMap),
  });
}

export function monitorPerformance(
  serviceName: string,
  metricSwitchName: string | null,
  extraValues: JsonMap | null,
  extraStatus: JsonMap | null,
  { extMap }: Extra = {},
): void {
  // Here extMap goes out as extValue, not as extraLog.
  void monitorChannel.invoke("monitorPerformance", {
    serviceName,
    metricSwitchName,
    extraValues: encode(extraValues),
    extraStatus: encode(extraStatus),
    extValue: encode(extMap),
  });
}

/**
 * Hands its promise to the caller, unlike the monitor functions above, so that a report that fails
 * can be dealt with there.
 */
export async function reportUncaughtError(text: string): Promise<void> {
  await monitorChannel.invoke("reportUncaughtError", {
    errorString: text,
    customData: null,
    customLongData: null,
  });
}

/** Lets the host upload its log; the times are in milliseconds since the epoch. */
export async function uploadAlog(
  scene: string,
  beginTime: number,
  endTime: number,
): Promise<boolean> {
  // Any answer but true, such as null, counts as not uploaded.
  return (await monitorChannel.invoke("uploadAlog", { scene, beginTime, endTime })) === true;
}

/**
 * A missing map becomes null, and so does one that cannot be written as JSON; an empty map is
 * still encoded.
 */
function encode(map: JsonMap | null | undefined): string | null {
  initMonitor();
  return map ? jsonOrNull(map) : null;
}

/** Sends one average for each scene, and an error for each visit without a frame. */
function reportFrameRates(): void {
  const records = fpsRecords;
  fpsRecords = [];
  const scenes = new Map<string, FrameCount>();
  for (const { scene, count } of records) {
    if (count.frames === 0) {
      monitorStatusRate("fps_error", 0, { extMap: { sceneName: scene } });
      continue;
    }
    // Summing into a new count leaves the records unchanged and weighs each visit by its frames,
    // so a long visit counts for more than a short one.
    const total = scenes.get(scene) ?? new FrameCount();
    total.add(count);
    scenes.set(scene, total);
  }
  for (const [scene, { rate, averageTime }] of scenes) {
    const values = { fps: rate, avg_t: averageTime, gpu_avg_t: averageTime };
    monitorPerformance("fps", scene, values, { scene });
  }
}
