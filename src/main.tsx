import "@/common/constant/fonts.css";
import { maskSecrets } from "@/common/util/mask_secrets";
import { MainPage } from "@/main/container/main_tab_page";
import { homeKey } from "@/main/home_key";
import { runMonitoredApp } from "@/packages/zr_monitor/run_utils";
import { pages } from "@/pages";
import { type App, runApp, startPlatform } from "@/toolkit/app";
import { Column } from "@/toolkit/layout";
import { loadPagesInIdleTime } from "@/toolkit/page";
import { Text } from "@/toolkit/text";

/** Starts the app in the element that it is to fill. */
export function main(screen: HTMLElement): void {
  runMonitoredApp(() => openApp(screen), { maskSecrets });
}

async function openApp(screen: HTMLElement): Promise<void> {
  let app: App | undefined;
  await startPlatform(() => app);
  app = runApp({
    screen,
    home: () => <MainPage viewKey={homeKey} />,
    errorView: () => <BrokenPage />,
    onViewError: reportError,
  });
  loadPagesInIdleTime(Object.values(pages));
}

function BrokenPage() {
  return (
    <Column height="100%" main="center" color={0xffffffff}>
      <Text color={0xff888888}>这个页面出错了，请返回重试</Text>
    </Column>
  );
}
