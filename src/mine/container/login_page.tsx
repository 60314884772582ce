import { useState } from "react";
import type { LoginViewProps } from "@/mine/component/login_parts";
import { OneKeyLoginView } from "@/mine/component/onekey_login_page";
import { SMSLoginView } from "@/mine/component/sms_login_view";
import { oneKeyLogin } from "@/mine/manager/one_key_login";
import { Box } from "@/toolkit/layout";
import { PopScope } from "@/toolkit/route_view";
import { useViewContext } from "@/toolkit/view_context";

interface LoginPageArgs {
  /** Who opened the page, for the statistics. */
  enterFrom: string;
  fromVideoChat?: boolean;
  /** Offers the phone's own number where that is possible. */
  oneKeyLogin?: boolean;
  /** Has a new learner complete the profile after the sign-in. */
  checkProfile?: boolean;
}

/** Where every sign-in happens. Closed with true after one, else with false. */
export function LoginPage(args: LoginPageArgs) {
  const { enterFrom, fromVideoChat = false, checkProfile = true } = args;
  const wantsOneKey = args.oneKeyLogin ?? true;
  const { screen, route } = useViewContext();
  // What the page once shows stays, or a half-filled form could vanish.
  const [isOneKey] = useState(() => wantsOneKey && oneKeyLogin.isEnabled);
  const props: LoginViewProps = { enterFrom, fromVideoChat, checkProfile };
  const close = () => {
    route?.close(false);
    return false;
  };
  return (
    <PopScope onPop={close}>
      <Box height="100%" color={0xffffffff} padding={screen.padding}>
        {isOneKey ? (
          <OneKeyLoginView {...props} />
        ) : (
          <SMSLoginView {...props} type={wantsOneKey ? "new_login_fail" : "normal"} />
        )}
      </Box>
    </PopScope>
  );
}
