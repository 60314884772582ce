import type { VideoChatScheduler } from "@/chat/manager/video_chat_scheduler";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { CreditConfig } from "@/common/model/credit_config";

/** Shows points as they are earned, before the service has added them up. */
export class CallPoints {
  constructor(private readonly engine: VideoChatScheduler) {}

  addForLine({ isWithoutSubtitle }: { isWithoutSubtitle: boolean }): void {
    const config = this.engine.rtcConfig?.creditConfig ?? new CreditConfig();
    const amount = isWithoutSubtitle
      ? config.increaseBonusPointWithoutSubtitle
      : config.increaseBonusPoint;
    this.engine.progress.shownPoints += amount;
    void this.add(amount);
  }

  async add(amount: number): Promise<void> {
    const account = UserAccountManager.instance;
    const { user } = account;
    if (amount === 0 || user?.creditPoint === undefined) return;
    await account.updateUser(user.copyWith({ creditPoint: user.creditPoint + amount }));
    this.engine.keys.titleBarKey.state?.updateUI();
  }

  /** Asks the service what the learner has. */
  async refresh(): Promise<void> {
    const money = await UserAccountManager.instance.getUserBalance();
    if (typeof money !== "string") this.engine.keys.titleBarKey.state?.updateUI();
  }
}
