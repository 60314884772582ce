/*
 * Shows the app's logo and version above a list of documents that open in a web page. Five taps on
 * the logo also fetch the ids of the phone, which then stay at the foot of the page and are copied
 * as far as they are of use there. The version and the ids both come late from the device plugin
 * and reach the screen through `setState`.
 */
import type { ReactNode } from "react";
import { CommonPageRoute } from "@/common/component/common_route";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { SimpleButton } from "@/common/component/customized_button";
import { CustomizedListTile } from "@/common/component/customized_list_tile";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { grey } from "@/common/constant/colors";
import { hosts } from "@/common/constant/hosts";
import { type DeviceInfo, DevicePlugin } from "@/common/plugin/device_plugin";
import { pages } from "@/pages";
import { Image } from "@/toolkit/image";
import { Box, Column } from "@/toolkit/layout";
import { platform } from "@/toolkit/platform";
import { ScrollView } from "@/toolkit/scroll_view";
import { Text } from "@/toolkit/text";

/**
 * Each title is the row's text, its key and the title of the opened page, so no two may be the
 * same. The path is appended to `hosts.web` and needs its leading slash.
 */
const documents = [
  ["用户协议", "/share/rule"],
  ["隐私政策", "/share/policy"],
  ["权限使用说明", "/share/permissions"],
  ["第三方SDK列表", "/share/sdk"],
] as const;

const tapsForInfo = 5;

/** The app's name, version and terms. */
export class AboutAppPage extends SafeState {
  private taps = 0;
  /**
   * Shown until the plugin answers, and kept if the answer is empty.
   */
  private version = "1.0.0";
  /**
   * While this is undefined, the foot of the page is left out.
   */
  private info: DeviceInfo | undefined;

  protected override initState(): void {
    super.initState();
    void DevicePlugin.instance.getVersionCode().then((version) => {
      if (version) this.setState(() => (this.version = version));
    });
  }

  /** Those who help learners tell them to tap the logo, to learn which phone it is. */
  private countTap(): void {
    // The count is not reset, and the comparison is for equality, so the fifth tap alone starts
    // the fetch; a sixth or later one does nothing while this page lives.
    this.taps++;
    if (this.taps === tapsForInfo) void this.showInfo();
  }

  private async showInfo(): Promise<void> {
    const info = await DevicePlugin.instance.getDeviceInfo();
    const { deviceID, installID, userID } = info;
    // The page may have been left during the wait, and without any of the three ids there is
    // nothing to show.
    if (!this.mounted || !(deviceID || installID || userID)) return;
    this.setState(() => (this.info = info));
    // A missing id leaves an undefined entry, which the filter drops. A device id d1 and a user id
    // 7 give two lines; an install id alone gives none, and the clipboard is then left as it was.
    const lines = [deviceID && `did = ${deviceID}`, userID && `uid = ${userID}`].filter(Boolean);
    if (lines.length === 0) return;
    await platform.writeClipboard(lines.join("\n"));
    // Comes after the awaited write, so it is not shown if the copy fails.
    QZToast.showToast("已复制到剪贴板", { duration: 2000 });
  }

  private open(title: string, path: string): void {
    const page = pages.WebViewPage({ url: hosts.web + path, title });
    void this.context.navigator.push(new CommonPageRoute({ page }));
  }

  protected build(): ReactNode {
    return (
      <Column height="100%" cross="stretch" color={0xffffffff}>
        <CustomizedAppBar context={this.context} title="关于Mirelo英语" />
        <ScrollView flex={1}>
          <SimpleButton label="Mirelo英语" width="100%" onPressed={() => this.countTap()}>
            <Column padding={{ vertical: 38 }}>
              <Image name="images/ic_app_logo.png" width={50} height={50} radius={10} />
              <Box padding={{ top: 15, bottom: 9 }}>
                <Text size={18} weight={600}>
                  Mirelo英语
                </Text>
              </Box>
              <Text size={15} color={grey}>{`version ${this.version}`}</Text>
            </Column>
          </SimpleButton>
          {documents.map(([title, path]) => (
            <CustomizedListTile
              key={title}
              title={title}
              showAccessoryArrow
              onTap={() => this.open(title, path)}
            />
          ))}
        </ScrollView>
        {this.info && this.buildInfo(this.info)}
      </Column>
    );
  }

  private buildInfo({ deviceID, installID, userID }: DeviceInfo): ReactNode {
    // The rows for device and install stay even without a value, with nothing after the colon,
    // while the row for the user is left out.
    return (
      <Box padding={{ horizontal: 15, top: 15, bottom: 15 + this.padding.bottom }}>
        <Text size={13} color={grey}>{`Device ID：${deviceID ?? ""}`}</Text>
        <Text size={13} color={grey}>{`Install ID：${installID ?? ""}`}</Text>
        {userID && <Text size={13} color={grey}>{`User ID：${userID}`}</Text>}
      </Box>
    );
  }
}
