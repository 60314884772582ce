/*
 * Checks which calls the monitor functions make to the host, read from a phone started anew for
 * each test. The monitor itself starts once and keeps its timer and waiting records from test to
 * test, so the order of the tests matters: the first one sees the start-up report, and the last
 * one ends the timer.
 */
import { afterAll, beforeEach, expect, test, vi } from "vitest";
import { FpsMonitor } from "@/packages/zr_monitor/fps_monitor";
import { FrameCount } from "@/packages/zr_monitor/frame_count";
import { addFpsMonitorData, monitorEvent, uploadAlog } from "@/packages/zr_monitor/monitor";
import { nextFrame } from "@/toolkit/testing";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const reportPeriod = 120_000;

// Only the interval is faked, before the monitor sets its own. Animation frames and
// performance.now keep running in real time.
vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
afterAll(() => void vi.useRealTimers());

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
});

const reports = () => phone.calls.map(({ method, args }) => ({ method, ...(args as object) }));

const smooth = new FrameCount();
smooth.addFrame(10);
const rough = new FrameCount();
// 50 ms span three frame times of 16.7 ms, so two frames count as dropped and the rate is 60 * 1 /
// 3 = 20.
rough.addFrame(50);

test("the first report of a run sends the start-up times before itself", async () => {
  document.body.append("Hello");
  // Once the paint entry is there, the start-up report goes out during the first call and so comes
  // before it.
  await expect.poll(() => performance.getEntriesByName("first-contentful-paint")).toHaveLength(1);
  // A map that contains itself cannot be written as JSON and is sent as null.
  const endless: Record<string, unknown> = {};
  endless.self = endless;
  monitorEvent("visit", { from: "link" }, null, { extraLog: endless });
  expect(reports()).toEqual([
    {
      method: "monitorPerformance",
      serviceName: "start",
      metricSwitchName: null,
      extraValues: expect.stringMatching(
        /^\{"vendel_fw_init_time":[\d.]+,"vendel_first_renderer_time":[\d.]+\}$/,
      ),
      extraStatus: null,
      extValue: null,
    },
    {
      method: "monitorEvent",
      serviceName: "visit",
      category: '{"from":"link"}',
      metric: null,
      extraLog: null,
    },
  ]);
});

test("frame rates go out every two minutes, one average for each scene", () => {
  vi.advanceTimersByTime(reportPeriod);
  expect(reports()).toEqual([]);

  addFpsMonitorData({ scene: "Words", count: smooth });
  addFpsMonitorData({ scene: "Words", count: rough });
  addFpsMonitorData({ scene: "Course", count: new FrameCount() });
  vi.advanceTimersByTime(reportPeriod);
  vi.advanceTimersByTime(reportPeriod);
  // The two counts for Words have 2 drawn and 2 dropped frames together, which makes 60 * 2 / 4 =
  // 30 for the rate and (10 + 50) / 2 = 30 ms for the time.
  expect(reports()).toEqual([
    {
      method: "monitorStatusRate",
      serviceName: "fps_error",
      status: 0,
      extraLog: '{"sceneName":"Course"}',
    },
    {
      method: "monitorPerformance",
      serviceName: "fps",
      metricSwitchName: "Words",
      extraValues: '{"fps":30,"avg_t":30,"gpu_avg_t":30}',
      extraStatus: '{"scene":"Words"}',
      extValue: null,
    },
  ]);
});

test("a page's frames are counted while it moves and reported when it is left", async () => {
  const monitor = new FpsMonitor("Words");
  monitor.start();
  for (let frame = 0; frame < 5; frame++) await nextFrame();
  monitor.stop();
  expect(reports()).toEqual([]);
  monitor.flushFps();
  monitor.flushFps();
  expect(reports()).toEqual([
    expect.objectContaining({
      method: "monitorPerformance",
      serviceName: "fps",
      metricSwitchName: "Words",
      extraValues: expect.stringMatching(
        /^\{"fps":[\d.]+,"gpu_fps":[\d.]+,"avg_t":[\d.]+,"gpu_avg_t":[\d.]+\}$/,
      ),
    }),
  ]);
});

test("the log is uploaded only when the host says so", async () => {
  expect(await uploadAlog("feedback", 1000, 2000)).toBe(true);
  expect(reports()).toEqual([
    { method: "uploadAlog", scene: "feedback", beginTime: 1000, endTime: 2000 },
  ]);
  phone.answer("monitor", "uploadAlog", null);
  expect(await uploadAlog("feedback", 1000, 2000)).toBe(false);
});

test("what was counted last is sent when the app ends", () => {
  addFpsMonitorData({ scene: "Late", count: smooth });
  dispatchEvent(new Event("pagehide"));
  const scenes = reports().map((report) => "metricSwitchName" in report && report.metricSwitchName);
  // Words_new was left by the page test, whose record no period has sent yet.
  expect(scenes).toEqual(["Words_new", "Late"]);
  addFpsMonitorData({ scene: "Later", count: smooth });
  vi.advanceTimersByTime(reportPeriod);
  // The timer ended with pagehide, so the later count is not sent.
  expect(reports()).toHaveLength(2);
});
