import { PageFlag } from "@/common/component/video_page_flag";
import { dark } from "@/common/constant/colors";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { ScreenBrightnessPlugin } from "@/common/plugin/screen_brightness_plugin";
import { homeKey } from "@/common/util/home_key";
import { Alog } from "@/packages/zr_alog/alog";
import { FpsMonitor } from "@/packages/zr_monitor/fps_monitor";
import type { NavigatorObserver } from "@/toolkit/navigator";
import { platform } from "@/toolkit/platform";
import type { Route } from "@/toolkit/route";

/** What a route shows, as far as its frame rate and the phone's screen are concerned. */
export interface Scene {
  readonly name: string;
  readonly markers: readonly string[];
}

/** A route whose content is measured by itself: the app's pages and sheets. */
export interface SceneRoute extends Route {
  readonly scene: Scene;
}

const mainScene = "MainPage";
const wordTab = 1;
const speakingTab = 2;

let sceneName = mainScene;
let monitor: { scene: string; fps: FpsMonitor } | undefined;

/** The name of the page on top. */
export const currentSceneName = (): string => sceneName;

const isMain = (route: Route | undefined) => route?.name === "/";
const sceneOf = (route: Route | undefined) => (route as Partial<SceneRoute> | undefined)?.scene;
const counts = (route: Route) => isMain(route) || sceneOf(route) !== undefined;

/** Measures the page on top and sets up the phone's screen for it. */
export class CommonPageObserver implements NavigatorObserver {
  didPush(route: Route): void {
    if (!counts(route)) return;
    stopFpsMonitor();
    // Any other page starts its monitor when it is built.
    if (isMain(route)) startFpsMonitor();
  }

  didPop(route: Route, previous: Route | undefined): void {
    if (!counts(route)) return;
    stopFpsMonitor();
    const scene = sceneOf(previous);
    if (scene || isMain(previous)) startFpsMonitor(scene);
  }
}

/** Without a scene it is the main page that came on top. */
export function startFpsMonitor(scene?: Scene): void {
  // A page that was replaced has not been stopped.
  stopFpsMonitor();
  sceneName = scene?.name ?? mainScene;
  monitor = { scene: sceneName, fps: new FpsMonitor(sceneName) };
  monitor.fps.start();
  void Alog.debug("fps_monitor", `进入 ${sceneName}`);

  const main = homeKey.state;
  if (!main) return;
  const has = (flag: string) => scene?.markers.includes(flag) ?? false;
  if (has(PageFlag.video) || (!scene && main.selectedIndex === wordTab)) {
    onCurrentPageChanged(true);
  } else if (!scene && main.selectedIndex === speakingTab) {
    setStatusBarColor(true);
  } else {
    setScreenKeepOn(has(PageFlag.screenKeepOn));
    setStatusBarColor(has(PageFlag.whiteStatusBar));
  }
}

function stopFpsMonitor(): void {
  if (!monitor) return;
  monitor.fps.stop();
  monitor.fps.flushFps();
  void Alog.debug("fps_monitor", `退出 ${monitor.scene}`);
  monitor = undefined;
}

/** `isVideo` asks for what pages with videos need. */
export function onCurrentPageChanged(isVideo: boolean): void {
  setScreenKeepOn(isVideo);
  setStatusBarColor(isVideo);
}

/** `white` asks for light signs over a dark page. */
export function setStatusBarColor(white: boolean): void {
  if (platform.isIOS) {
    void DevicePlugin.instance.setStatusBarStyle(white);
    return;
  }
  if (!white) {
    void platform.setSystemBars({
      navigationBarColor: 0xffffffff,
      statusBarColor: 0x00000000,
      statusBarIcons: "dark",
    });
    return;
  }
  const atRoot = !homeKey.context?.navigator.canPop;
  void platform.setSystemBars({
    navigationBarColor: atRoot ? dark : 0xff000000,
    statusBarIcons: "light",
  });
}

export function setScreenKeepOn(on: boolean): void {
  ScreenBrightnessPlugin.instance.setScreenKeepOn(on);
}
