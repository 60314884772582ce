/*
 * Brings the app up inside one element, in stages: the platform first, then the managers and the
 * main page, and after that the parts that are loaded on demand. A view that fails is replaced by
 * a small page that offers another try.
 */
import "@/common/constant/fonts.css";
import { applyTextScaleFactor } from "@/common/component/text_scale";
import { grey, yellow } from "@/common/constant/colors";
import { CommonPageObserver } from "@/common/util/common_page_observer";
import { pageRouteObserver, routeObserver } from "@/common/util/global_route_aware";
import { homeKey, homeShown } from "@/common/util/home_key";
import { maskSecrets } from "@/common/util/mask_secrets";
import { MainPage } from "@/main/container/main_tab_page";
import { startManagers } from "@/main/start_up";
import { runMonitoredApp } from "@/packages/zr_monitor/run_utils";
import { pages } from "@/pages";
import { type App, runApp, startPlatform } from "@/toolkit/app";
import { Column, Row } from "@/toolkit/layout";
import { loadPagesInIdleTime } from "@/toolkit/page";
import { platform } from "@/toolkit/platform";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";

/** Starts the app in the element that it is to fill. */
export function main(screen: HTMLElement): void {
  runMonitoredApp(() => openApp(screen), { maskSecrets });
}

async function openApp(screen: HTMLElement): Promise<void> {
  // Still undefined when the platform starts, so startPlatform gets a getter and sees the app once
  // runApp has returned.
  let app: App | undefined;
  await startPlatform(() => app);
  void platform.setOrientation("portraitUp");
  startManagers();
  app = runApp({
    screen,
    home: () => applyTextScaleFactor(<MainPage viewKey={homeKey} />),
    observers: [new CommonPageObserver(), pageRouteObserver, routeObserver],
    errorView: (_error, tryAgain) => <BrokenPage tryAgain={tryAgain} />,
    onViewError: reportError,
  });
  // Imported after runApp, so that the main page need not wait for this code to load.
  const { offerUpperServices } = await import("@/main/upper_services");
  offerUpperServices();
  // The main page awaits homeShown before its launch checks, so they find the upper services
  // already offered.
  homeShown.complete();
  const { startLaunchManagers } = await import("@/main/launch_checks");
  startLaunchManagers();
  loadPagesInIdleTime(Object.values(pages));
}

function BrokenPage({ tryAgain }: { tryAgain: () => void }) {
  // The way back is offered only when there is a route to pop to; on the root page just the retry
  // remains.
  const { navigator } = useViewContext();
  return (
    <Column height="100%" main="center" gap={24} color={0xffffffff}>
      <Text color={grey}>这个页面出错了</Text>
      <Row gap={16}>
        {navigator.canPop && <PlainButton text="返回" onTap={() => navigator.pop()} />}
        <PlainButton text="重试" onTap={tryAgain} />
      </Row>
    </Column>
  );
}

function PlainButton({ text, onTap }: { text: string; onTap: () => void }) {
  return (
    <Tap padding={{ horizontal: 24, vertical: 10 }} radius={20} color={yellow} onTap={onTap}>
      <Text weight={600}>{text}</Text>
    </Tap>
  );
}
