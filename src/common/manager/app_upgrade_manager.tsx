/*
 * Asks the service for a newer version, offers it in a dialog and carries out the answer. A forced
 * version skips the pacing, has no close button, and closes the app when it is declined; a
 * recommended one must pass mayOffer, and declining it is counted. Accepting opens a page on iOS;
 * elsewhere it downloads and installs the package, or opens the market if there is no address. The
 * text of the pressed button is the answer, so the labels decide which way it goes.
 */
import { CustomizedDialog } from "@/common/component/customized_dialog";
import { QZToast } from "@/common/component/toast";
import { storePageUrl } from "@/common/constant/store_pages";
import { countDecline, mayOffer } from "@/common/manager/upgrade_pacing";
import {
  type AppUpgradeInfo,
  AppUpgradeOption,
  readUpgradeInfo,
  upgradeNow,
} from "@/common/model/app_upgrade_info";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { DownloaderPlugin } from "@/common/plugin/downloader_plugin";
import { NetworkStatus, ReachabilityPlugin } from "@/common/plugin/reachability_plugin";
import { URLLauncherPlugin } from "@/common/plugin/url_launcher_plugin";
import { onQZEvent } from "@/common/util/applog";
import { canShowDialog, showCommonDialog } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { askFor, get } from "@/common/util/http_util";
import { Alog } from "@/packages/zr_alog/alog";
import { platform } from "@/toolkit/platform";
import type { Subscription } from "@/toolkit/stream";
import { Timer } from "@/toolkit/timer";

const tag = "QZUpgrade";
const log = (text: string) => void Alog.info(tag, text);
const goOn = "确定";

/**
 * Outlives a single offer, so that accepting twice does not add a second listener and show each
 * failure twice.
 */
let downloads: Subscription | undefined;

/** Offers new versions of the app. */
export const AppUpgradeManager = {
  async checkUpgradeIfNeeded(): Promise<void> {
    const info = await askFor(get, "/qz_user/v1/update_info", readUpgradeInfo);
    if (typeof info === "string") return;
    if (info.status === AppUpgradeOption.none) return log("无新版本可以更新");
    log(`存在可更新版本: ${info.version}`);
    if (!canShowDialog()) return;
    // The offer is not awaited: the check ends while the dialog may still be open.
    if (isForced(info) || (await mayOffer(info.version))) void offer(info);
    else log("建议升级下未通过弹窗策略");
  },
};

const isForced = ({ status }: AppUpgradeInfo) => status === AppUpgradeOption.force;

function report(event: string, info: AppUpgradeInfo): void {
  onQZEvent(event, { extMap: { type: isForced(info) ? "mandatory" : "proposed" } });
}

async function offer(info: AppUpgradeInfo): Promise<void> {
  const { version, desc, buttonText } = info;
  // An empty list gives one button with the upgrade text; ["退出"] gives one button that declines.
  const [left = upgradeNow, right] = buttonText;
  report("upgrade_show", info);
  log(`${isForced(info) ? "强制" : "建议"}升级: ${version}`);
  log("显示升级弹窗");
  const answer = await showCommonDialog<string>({
    context: homeKey.context,
    barrierDismissible: false,
    mustBeAnswered: isForced(info),
    isOfPhone: true,
    child: (
      <CustomizedDialog
        text={`新版本更新提示(V${version})`}
        subtext={desc}
        splitContent
        left={left}
        {...(right !== undefined && { right })}
        showClose={!isForced(info)}
        showCat
        barrierDismissible={false}
      />
    ),
  });
  // Whatever is not exactly the upgrade text counts as declining, closing the dialog included.
  await (answer === upgradeNow ? accept(info) : decline(info));
}

async function accept(info: AppUpgradeInfo): Promise<void> {
  report("upgrade_update", info);
  log("select upgrade option");
  if (platform.isIOS) await openPageOf(info);
  else if (info.downloadAddr) await downloadAndInstall(info);
  else await URLLauncherPlugin.instance.openAppMarket();
}

async function openPageOf(info: AppUpgradeInfo): Promise<void> {
  // An empty address also leads to the store page, which ?? would not do.
  const address = info.downloadAddr || storePageUrl;
  const launcher = URLLauncherPlugin.instance;
  if (await launcher.canOpenURL(address)) await launcher.openURL(address);
  if (!isForced(info)) return;
  const isInStore = address === storePageUrl;
  // A forced version must not be passed by. After an address outside the store, or in the
  // local_test channel, the app closes; after the store page a timer brings the same dialog back,
  // so a learner who returns without upgrading meets it again.
  if (!isInStore || (await DevicePlugin.instance.getChannelName()) === "local_test") exitApp();
  else Timer.once(1000, () => void offer(info));
}

async function decline(info: AppUpgradeInfo): Promise<void> {
  report("upgrade_close", info);
  // Leaves before the count and the silent download, which concern recommended versions alone.
  if (isForced(info)) return exitApp();
  log("select cancel option");
  await countDecline(info.version);
  await downloadSilently(info);
}

function exitApp(): void {
  log("select exit option");
  platform.closeApp();
}

async function downloadAndInstall({ version, downloadAddr }: AppUpgradeInfo): Promise<void> {
  const downloader = DownloaderPlugin.instance;
  // A package that is already there, perhaps from a silent download, needs no network, so this
  // comes before the look at the connection.
  if (await downloader.checkIfDownloaded(version)) {
    log(`have downloaded this version:${version}, start install`);
    await downloader.installApp();
    return;
  }
  const status = await ReachabilityPlugin.instance.currentReachabilityStatus();
  // Subscribed before a download starts, so that its result finds a listener.
  downloads ??= downloader.listenDownloadResult((succeeded) => {
    log(`download result:${succeeded}`);
    if (!succeeded) QZToast.showToast("下载失败");
  });
  if (status === NetworkStatus.notReachable) {
    log("start download, but network error");
    QZToast.showNetworkErrorToast();
  } else if (status === NetworkStatus.reachableViaWiFi) {
    log("start download with Wifi");
    await downloader.downloadApp(downloadAddr);
  } else if (await confirmMobileData()) {
    log("start download with WWAN");
    await downloader.downloadApp(downloadAddr);
  } else {
    log("do not download");
  }
}

async function confirmMobileData(): Promise<boolean> {
  const subtext = "  当前处于移动网络\n是否继续执行下载任务";
  const child = <CustomizedDialog subtext={subtext} left="取消" right={goOn} />;
  // Only the right button is consent; any other end of the dialog leaves the mobile data unused.
  return (await showCommonDialog<string>({ context: homeKey.context, child })) === goOn;
}

async function downloadSilently({ version, downloadAddr }: AppUpgradeInfo): Promise<void> {
  // On iOS accepting opens a page, so a loaded package would be of no use there.
  if (platform.isIOS || !downloadAddr) return;
  const status = await ReachabilityPlugin.instance.currentReachabilityStatus();
  // Nobody was asked about this download, so it runs on WiFi only.
  if (status !== NetworkStatus.reachableViaWiFi) return;
  const downloader = DownloaderPlugin.instance;
  if (await downloader.checkIfDownloaded(version)) {
    log(`have downloaded this version:${version}`);
  } else {
    log("start silent download");
    await downloader.silentDownload(downloadAddr);
  }
}
