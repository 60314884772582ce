/*
 * Shows a web address in a surface of the host, under an optional title bar. Over `webPageChannel`
 * the host asks before it loads an address and tells of each load, with an id by which the open
 * page is found. The title bar's arrow goes back within the web page first, and pops the route
 * only when there is nothing to go back to.
 */
import type { ReactNode } from "react";
import { webPageChannel } from "@/channels/web_page";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { SafeState } from "@/common/component/safe_state";
import { URLLauncherPlugin } from "@/common/plugin/url_launcher_plugin";
import { edgeWidth } from "@/toolkit/back_swipe";
import { HostSurface } from "@/toolkit/host_surface";
import { Box, Column, Stack } from "@/toolkit/layout";
import { platform } from "@/toolkit/platform";

interface WebViewPageArgs {
  url?: string;
  title?: string;
  showAppBar?: boolean;
  safeAreaTop?: boolean;
  safeAreaBottom?: boolean;
  /** Told the address of each page that has been loaded. */
  finishedCallback?: (url: string) => void;
}

const storeHosts = new Set(["itunes.apple.com", "buy.itunes.apple.com", "apps.apple.com"]);
/**
 * Holds a page from `initState` to `dispose`, so that calls on the one channel reach the page they
 * are meant for.
 */
const open = new Map<number, WebViewPage>();
let count = 0;

/** A web address inside the app. */
export class WebViewPage extends SafeState<WebViewPageArgs> {
  /**
   * Ids are not used twice, so a late call for a closed page cannot reach a newer one.
   */
  private readonly id = ++count;
  private hasContent = false;

  protected override initState(): void {
    super.initState();
    open.set(this.id, this);
    // The handlers are tied to no page: the id picks the receiver. For a page that is gone,
    // `mayLoad` answers false and `loaded` does nothing.
    webPageChannel.handle({
      mayLoad: ({ id, url }) => open.get(id)?.mayLoad(url) ?? false,
      loaded: ({ id, url }) => open.get(id)?.props.finishedCallback?.(url),
    });
  }

  protected override dispose(): void {
    open.delete(this.id);
    super.dispose();
  }

  /** On iOS the store's pages open in the store. */
  async mayLoad(url: string): Promise<boolean> {
    if (platform.isAndroid || !storeHosts.has(new URL(url).hostname)) {
      this.hasContent = true;
      return true;
    }
    const launcher = URLLauncherPlugin.instance;
    if (await launcher.canOpenURL(url)) await launcher.openURL(url);
    // A page that has let no address through would stay empty, so it closes; one with content
    // stays open.
    if (!this.hasContent) this.context.route?.close();
    return false;
  }

  private async goBack(): Promise<void> {
    const { id } = this;
    if (await webPageChannel.invoke("canGoBack", { id }).catch(() => false)) {
      await webPageChannel.invoke("goBack", { id });
    } else {
      await this.context.navigator.maybePop();
    }
  }

  protected build(): ReactNode {
    const {
      url,
      title,
      showAppBar = true,
      safeAreaTop = true,
      safeAreaBottom = false,
    } = this.props;
    const { padding, keyboardHeight } = this.context.screen;
    const { left, right } = padding;
    const top = safeAreaTop && !showAppBar ? padding.top : 0;
    // The larger of the two, not their sum: a keyboard of 300 over an inset of 34 leaves 300 free.
    const bottom = Math.max(keyboardHeight, safeAreaBottom ? padding.bottom : 0);
    const args = { id: this.id, url: url ?? null };
    return (
      <Column height="100%" cross="stretch" color={0xffffffff}>
        {showAppBar && <CustomizedAppBar title={title} onBackTap={() => void this.goBack()} />}
        <Stack flex={1} padding={{ top, left, right, bottom }}>
          <HostSurface surface={{ viewType: "web_page", args }} width="100%" height="100%" />
          {/* The web page would keep the swipe that closes this one. */}
          <Box left={0} top={0} bottom={0} width={edgeWidth} />
        </Stack>
      </Column>
    );
  }
}
