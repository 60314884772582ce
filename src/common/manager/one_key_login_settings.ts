import { accountChannel } from "@/channels/account";
import { updatePhoneInfoForOneKeyLogin } from "@/common/util/upper_services";
import { Timer } from "@/toolkit/timer";

/** Hands the remote settings, as JSON, to the host's one-key sign-in. */
export function updateOneKeyLoginSettings(settings: string): void {
  void accountChannel.invoke("updateOneKeyLoginSettings", { settings });
  Timer.once(1000, () => void updatePhoneInfoForOneKeyLogin());
}
