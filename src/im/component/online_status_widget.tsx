import type { ReactNode } from "react";
import { SafeState } from "@/common/component/safe_state";
import { ConfigManager } from "@/common/manager/config_manager";
import { UserInfoManager } from "@/im/manager/user_info_manager";
import { UserStatus } from "@/im/model/friend_info";
import { Image } from "@/toolkit/image";
import { Box, Row } from "@/toolkit/layout";
import { Timer } from "@/toolkit/timer";

interface OnlineStatusWidgetProps {
  userId: string | undefined;
  /** Whether the state is asked for again and again. */
  constantCheck?: boolean;
  /** Moves the sign down, or up when it is negative. */
  verticalOffset?: number;
  children: ReactNode;
}

const defaultPeriod = 30_000;

const signs: Partial<Record<UserStatus, { name: string; width: number }>> = {
  [UserStatus.online]: { name: "images/chat/ic_user_status_online.png", width: 32 },
  [UserStatus.inChat]: { name: "images/chat/ic_user_status_chatting.png", width: 44 },
};

/** Says behind a name whether that user is online or in a call. */
export class OnlineStatusWidget extends SafeState<OnlineStatusWidgetProps> {
  private timer: Timer | undefined;

  private get status(): UserStatus | undefined {
    return UserInfoManager.instance.userStatus(this.props.userId, { asyncEnabled: false });
  }

  protected override initState(): void {
    super.initState();
    if (this.status === undefined) void this.fetchUserStatus();
    this.startCheckTimer();
  }

  protected override didUpdateWidget({ userId, constantCheck }: OnlineStatusWidgetProps): void {
    const isOther = userId !== this.props.userId;
    if (isOther) void this.fetchUserStatus();
    if (isOther || constantCheck !== this.props.constantCheck) this.startCheckTimer();
  }

  private startCheckTimer(): void {
    this.timer?.cancel();
    if (this.props.constantCheck === false) return;
    const period = ConfigManager.instance.config?.userStatusValidInterval ?? defaultPeriod;
    this.timer = this.own(
      Timer.periodic(period, () => {
        // What is outdated goes at once.
        this.updateUI();
        void this.fetchUserStatus();
      }),
    );
  }

  private async fetchUserStatus(): Promise<void> {
    await UserInfoManager.instance.fetchUserStatus(this.props.userId);
    // The same state as before is news when it had become outdated.
    this.updateUI();
  }

  protected build(): ReactNode {
    const { verticalOffset = 0, children } = this.props;
    const sign = signs[this.status ?? UserStatus.offline];
    if (!sign) return children;
    return (
      <Row>
        <Box flex={1}>{children}</Box>
        <Box
          margin={{
            ...{ left: 4, right: -4 },
            ...{ top: Math.max(verticalOffset, 0), bottom: Math.max(-verticalOffset, 0) },
          }}
        >
          <Image name={sign.name} width={sign.width} height={16} />
        </Box>
      </Row>
    );
  }
}
