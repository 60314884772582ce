import "@/common/constant/fonts.css";
import { applyTextScaleFactor } from "@/common/component/text_scale";
import { CommonPageObserver } from "@/common/util/common_page_observer";
import { maskSecrets } from "@/common/util/mask_secrets";
import { MainPage } from "@/main/container/main_tab_page";
import { homeKey, homeShown } from "@/main/home_key";
import { pageRouteObserver, routeObserver } from "@/main/observer/global_route_aware";
import { startManagers } from "@/main/start_up";
import { runMonitoredApp } from "@/packages/zr_monitor/run_utils";
import { pages } from "@/pages";
import { type App, runApp, startPlatform } from "@/toolkit/app";
import { Column } from "@/toolkit/layout";
import { loadPagesInIdleTime } from "@/toolkit/page";
import { platform } from "@/toolkit/platform";
import { Text } from "@/toolkit/text";

/** Starts the app in the element that it is to fill. */
export function main(screen: HTMLElement): void {
  runMonitoredApp(() => openApp(screen), { maskSecrets });
}

async function openApp(screen: HTMLElement): Promise<void> {
  let app: App | undefined;
  await startPlatform(() => app);
  void platform.setOrientation("portraitUp");
  startManagers();
  app = runApp({
    screen,
    home: () => applyTextScaleFactor(<MainPage viewKey={homeKey} />),
    observers: [new CommonPageObserver(), pageRouteObserver, routeObserver],
    errorView: () => <BrokenPage />,
    onViewError: reportError,
  });
  const { offerUpperServices } = await import("@/main/upper_services");
  offerUpperServices();
  homeShown.complete();
  const { startLaunchManagers } = await import("@/main/launch_checks");
  startLaunchManagers();
  loadPagesInIdleTime(Object.values(pages));
}

function BrokenPage() {
  return (
    <Column height="100%" main="center" color={0xffffffff}>
      <Text color={0xff888888}>这个页面出错了，请返回重试</Text>
    </Column>
  );
}
