/*
 * Lets testers send the events elsewhere, change the environment and type an address that stands
 * for a region. Both switches show the new position at once: the field of `AppSettingManager` is
 * set and drawn first, then the slow part runs, and the field is put back if that part fails or is
 * refused. The region is held by the page and stored only when it is disposed.
 */
import type { ReactNode } from "react";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { CustomizedDialog } from "@/common/component/customized_dialog";
import { CustomizedListTile } from "@/common/component/customized_list_tile";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { hosts } from "@/common/constant/hosts";
import { AppSettingManager } from "@/common/manager/app_setting_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { LogConfigPlugin } from "@/common/plugin/log_config_plugin";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { phoneStore } from "@/common/util/learner";
import { signOut } from "@/mine/util/sign_out";
import { Box, Column, Hairline } from "@/toolkit/layout";
import { platform } from "@/toolkit/platform";
import { TextField } from "@/toolkit/text_field";
import { Timer } from "@/toolkit/timer";

/**
 * Both the button's title and the answer that the dialog gives for it, so the two have to stay the
 * same text.
 */
const confirm = "确认";

/** For testers: where the events go, which services are used, where the phone seems to be. */
export class AdvancedSettingsPage extends SafeState {
  private region = "";

  protected override dispose(): void {
    // Read before the store is there, so the late write does not depend on a page that is already
    // gone.
    const { region } = this;
    void phoneStore().then((store) => store.setString("fake_ip", region));
    super.dispose();
  }

  private async redirectLog(isOn: boolean): Promise<void> {
    const settings = AppSettingManager.instance;
    settings.redirectLog = isOn;
    this.updateUI();
    const path = platform.isIOS ? "verify" : "android_sdk_verify";
    const plugin = LogConfigPlugin.instance;
    // Either direction gives a promise of success or failure, so the handling below serves both.
    const change = isOn
      ? plugin.setLogServerAddressTo(`${hosts.api}/qz_api/logview/${path}/`)
      : plugin.resetLogSerAddress();
    // A rejection is treated like an answer of false: both lead to the toast and back to the old
    // position.
    if (await change.catch(() => false)) return;
    QZToast.showToast("切换失败");
    // The switch goes back only when the time of the toast is over, so the learner of the failure
    // sees both in turn. `isOn` is the position asked for, so its opposite is the one before the
    // tap.
    Timer.once(QZToast.middleShowDuration, () => {
      settings.redirectLog = !isOn;
      this.updateUI();
    });
  }

  private async switchDovra(isOn: boolean): Promise<void> {
    const settings = AppSettingManager.instance;
    // This changes only the shown position while the question is open; the lasting change is made
    // by `settings.switchDovra` after the confirmation.
    settings.dovraEnabled = isOn;
    this.updateUI();
    const change = isOn ? "开启" : "关闭";
    const answer = await showCommonDialog<string>({
      context: homeKey.context,
      child: (
        <CustomizedDialog
          text="切换 Dovra 环境吗"
          subtext={`${change} Dovra 环境需要注销并重启应用，点确认后应用将自动注销退出`}
          left="取消"
          right={confirm}
          modal
        />
      ),
    });
    // Anything but the confirming button counts as a refusal, also a dialog closed without an
    // answer.
    if (answer !== confirm) {
      settings.dovraEnabled = !isOn;
      this.updateUI();
      return;
    }
    if (UserAccountManager.instance.isLogin) {
      await signOut("退出登录");
    }
    // Runs after the sign-out has finished, and is awaited because `closeApp` could otherwise end
    // the app before the choice is stored.
    await settings.switchDovra(isOn);
    platform.closeApp();
  }

  protected build(): ReactNode {
    // The positions are read from the manager at each build, not from the page's state, so a
    // change to them needs `updateUI` to be seen.
    const { redirectLog, dovraEnabled } = AppSettingManager.instance;
    return (
      <Column height="100%" cross="stretch" color={0xffffffff}>
        <CustomizedAppBar context={this.context} title="高级调试" />
        <CustomizedListTile.switchTile
          title="埋点重定向至验证平台"
          value={redirectLog}
          onChanged={(isOn) => void this.redirectLog(isOn)}
        />
        <CustomizedListTile.switchTile
          title="Dovra 环境"
          value={dovraEnabled}
          onChanged={(isOn) => void this.switchDovra(isOn)}
        />
        <Box padding={{ horizontal: 15, vertical: 10 }}>
          <TextField
            placeholder="请输入地区ip"
            keyboard="number"
            size={17}
            onChanged={(text) => (this.region = text)}
          />
          <Hairline margin={{ top: 8 }} color={0xffdedede} />
        </Box>
      </Column>
    );
  }
}
