import { CustomActivityIndicator } from "@/common/component/custom_activity_indicator";
import { CustomizedButton } from "@/common/component/customized_button";
import { SafeState } from "@/common/component/safe_state";
import { grey } from "@/common/constant/colors";
import { openPage } from "@/common/util/push_page_route";
import { checkNeedSupplement } from "@/mine/util/profile_supplement_util";
import { pages } from "@/pages";
import { Image } from "@/toolkit/image";
import { Row } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Span, Text, type TextStyle } from "@/toolkit/text";
import { TextLink } from "@/toolkit/text_link";
import { useViewContext } from "@/toolkit/view_context";

export interface LoginViewProps {
  enterFrom: string;
  fromVideoChat: boolean;
  checkProfile: boolean;
}

export const tipText = "请先勾选同意再登录";

/** What a sign-in page shows. The page makes way as soon as somebody has signed in elsewhere. */
export abstract class LoginView<P extends LoginViewProps> extends SafeState<P> {
  /** While the page itself signs in. */
  protected isBusy = false;

  protected override initState(): void {
    super.initState();
    this.observeLoginStatusChange((isLogin) => {
      if (isLogin && !this.isBusy) this.context.route?.close(true);
    });
  }

  /** Whoever has just signed in completes the profile first where that is needed. */
  protected async leaveSignedIn(): Promise<void> {
    const { enterFrom, fromVideoChat, checkProfile } = this.props;
    const supplement = { enterFrom, fromVideoChat, fromLogin: true };
    if (checkProfile && (await checkNeedSupplement(supplement))) {
      await openPage(pages.ProfileSupplementPage(supplement));
    }
    if (this.mounted) this.context.route?.close(true);
  }
}

export function LoginTitleBar() {
  const { route } = useViewContext();
  return (
    <Row height={44} width="100%" main="end">
      <Tap padding={{ horizontal: 20, vertical: 10 }} onTap={() => route?.close(false)}>
        <Text size={16} color={grey}>
          关闭
        </Text>
      </Tap>
    </Row>
  );
}

interface LoginButtonProps {
  title: string;
  enabled?: boolean;
  isBusy: boolean;
  onTap: () => void;
}

export function LoginButton({ title, enabled = true, isBusy, onTap }: LoginButtonProps) {
  return (
    <CustomizedButton.mainYellowStyle
      height={52}
      title={title}
      enabled={enabled}
      titleWidget={isBusy ? <CustomActivityIndicator /> : undefined}
      onTap={onTap}
    />
  );
}

export function AgreementBox({ isTicked, onTap }: { isTicked: boolean; onTap: () => void }) {
  const look = isTicked ? "selected" : "unselected";
  return (
    <Tap role="checkbox" selected={isTicked} label="同意用户协议和隐私政策" onTap={onTap}>
      <Image name={`images/ic_${look}.png`} width={18} height={18} />
    </Tap>
  );
}

interface TermsLinkProps extends TextStyle {
  title: string;
  url: string;
  /** While somebody signs in, the page stays. */
  isBusy: boolean;
}

/** A page of terms within a sentence. */
export function TermsLink({ title, url, isBusy, ...style }: TermsLinkProps) {
  const open = () => {
    if (!isBusy) void openPage(pages.WebViewPage({ url, title }));
  };
  return (
    <TextLink onTap={open}>
      <Span {...style} decoration="underline">
        {title}
      </Span>
    </TextLink>
  );
}
