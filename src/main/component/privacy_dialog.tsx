/*
 * Shows the privacy notice in two forms, a full one and a short one for a changed agreement, both
 * on the same card. The card refuses to be popped and closes its route through its button, whose
 * text becomes the answer. Links push a web page on top and leave the card waiting below. The
 * optional clipboard switch writes to the settings by itself, so the answer says nothing about it.
 */
import type { ReactNode } from "react";
import { CommonPageRoute } from "@/common/component/common_route";
import { CustomizedButton } from "@/common/component/customized_button";
import { SafeState } from "@/common/component/safe_state";
import { blue, dark } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { hosts } from "@/common/constant/hosts";
import {
  AppSettingManager,
  showDisableClipboardDetectDialog,
} from "@/common/manager/app_setting_manager";
import { pages } from "@/pages";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import { PopScope } from "@/toolkit/route_view";
import { Tap } from "@/toolkit/tap";
import { Span, Text } from "@/toolkit/text";
import { TextLink } from "@/toolkit/text_link";
import { useViewContext } from "@/toolkit/view_context";

interface PrivacyDialogProps {
  /**
   * Left out, no switch is shown and the notice leaves the clipboard setting alone.
   */
  showClipboardDetectSwitch?: boolean;
}

/**
 * Both the button's text and the value that the route closes with, so a new wording changes the
 * answer too.
 */
const accepted = "我知道了";
const switchText = "剪贴板读取（购买课程用户请打开）";

const points = [
  "1. 我们会遵循隐私政策收集、使用信息，但不会仅因同意本隐私政策而采取强制捆绑的方式收集信息；",
  "2. 在仅浏览时，为保障服务所必需，我们会收集设备信息与日志信息用于学习内容推荐；",
  "3. 敏感权限均不会默认开启，只有经过明示授权才会在为实现功能或服务时使用，不会在功能或服务不需要时而通过您授权的权限收集信息；",
  "4. 在您分享或接收被分享的信息、参加活动等情形下，我们需要访问您的剪切板，读取其中包含的口令、分享码、链接，以实现跳转、分享、活动联动等功能或服务；",
];

/** The first notice of all: what becomes of personal information. */
export function PrivacyDialog({ showClipboardDetectSwitch }: PrivacyDialogProps) {
  const { screen } = useViewContext();
  // Leaves 28 free at each side and 168 of the height: a screen of 390 by 844 gives a card 334
  // wide and at most 676 high. Only the points scroll when they don't fit, so the title and the
  // button stay in view.
  return (
    <Notice width={screen.width - 2 * 28} maxHeight={screen.height - 168}>
      <Text size={18} weight={QZFonts.medium} color={dark} align="center">
        个人信息保护指引
      </Text>
      <div style={{ flex: "0 1 auto", overflowY: "auto" }}>
        <Column cross="start" gap={8}>
          {points.map((point) => (
            <Paragraph key={point}>{point}</Paragraph>
          ))}
          <Paragraph>
            5. 您可以查看完整版
            <Links />
            ，以便了解我们收集、使用、共享、存储信息的情况，以及对信息的保护措施。
          </Paragraph>
          <Paragraph>如果您同意请点击下面的按钮以接受我们的服务。</Paragraph>
        </Column>
      </div>
      {showClipboardDetectSwitch && <ClipboardDetectSwitch />}
    </Notice>
  );
}

/** For learners who know an earlier version of the agreement. */
export function PrivacyUpdateDialog({ showClipboardDetectSwitch }: PrivacyDialogProps) {
  return (
    <Notice width={300}>
      <Paragraph>
        尊敬的Mirelo英语用户：Mirelo英语用户协议和隐私政策已更新，请点击阅读
        <Links />
      </Paragraph>
      {showClipboardDetectSwitch && <ClipboardDetectSwitch />}
    </Notice>
  );
}

interface NoticeProps {
  width: number;
  maxHeight?: number;
  children: ReactNode;
}

/** A card that only its button closes. */
function Notice({ width, maxHeight, children }: NoticeProps) {
  // The button closes the route of this context, not whatever the navigator has on top.
  const { route } = useViewContext();
  return (
    <PopScope onPop={() => false}>
      <div className="place-center">
        <Column
          width={width}
          maxHeight={maxHeight}
          radius={12}
          color={0xffffffff}
          padding={{ vertical: 24, horizontal: 20 }}
          gap={16}
        >
          {children}
          <CustomizedButton.mainYellowStyle
            height={48}
            title={accepted}
            onTap={() => route?.close(accepted)}
          />
        </Column>
      </div>
    </PopScope>
  );
}

function Paragraph({ children }: { children: ReactNode }) {
  return (
    <Text size={16} color={dark}>
      {children}
    </Text>
  );
}

function Links() {
  return (
    <>
      <PageLink title="用户协议" path="/share/rule" />和
      <PageLink title="隐私政策" path="/share/policy" />
    </>
  );
}

function PageLink({ title, path }: { title: string; path: string }) {
  const { navigator } = useViewContext();
  // It goes over the notice, which still waits for its answer.
  const open = () => {
    const page = pages.WebViewPage({ url: hosts.web + path, title });
    void navigator.push(new CommonPageRoute({ page }));
  };
  return (
    <TextLink onTap={open}>
      <Span color={blue}>{`《${title}》`}</Span>
    </TextLink>
  );
}

/** Showing it turns the reading of the clipboard on, as its tick says. */
class ClipboardDetectSwitch extends SafeState {
  /**
   * Begins as on without asking for the stored value, which initState then overwrites.
   */
  private isOn = true;

  protected override initState(): void {
    super.initState();
    // Writes only once loadCompleter has settled. The value is read at that moment, so a learner
    // who has turned the switch off meanwhile gets off stored, not on.
    void AppSettingManager.instance.loadCompleter.promise.then(() => {
      AppSettingManager.instance.debug("force open clipboard detect");
      this.store();
    });
  }

  private async toggle(): Promise<void> {
    const isOn = !this.isOn;
    // Only turning it off asks first. A refusal returns before anything has changed, so the tick
    // and the setting still agree; while the question is open the tick shows the old state.
    if (!isOn && !(await showDisableClipboardDetectDialog())) return;
    this.isOn = isOn;
    this.updateUI();
    this.store();
  }

  /**
   * Nobody waits for the write: the tick has changed already and doesn't depend on how the write
   * ends.
   */
  private store(): void {
    void AppSettingManager.instance.updateSettings({ clipboardDetectEnable: this.isOn });
  }

  protected build(): ReactNode {
    // Completes the picture's name: on gives images/ic_selected.png, off gives
    // images/ic_unselected.png.
    const look = this.isOn ? "selected" : "unselected";
    return (
      <Row main="center">
        <Tap
          role="checkbox"
          selected={this.isOn}
          label={switchText}
          onTap={() => void this.toggle()}
        >
          <Box width={26} height={26} align="center">
            <Image name={`images/ic_${look}.png`} width={16} height={16} />
          </Box>
        </Tap>
        <Text size={13} color={dark}>
          {switchText}
        </Text>
      </Row>
    );
  }
}
