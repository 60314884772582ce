import { accountChannel } from "@/channels/account";
import { updatePhoneInfoForOneKeyLogin } from "@/common/util/upper_services";

/** Hands the remote settings, as JSON, to the host's one-key sign-in. */
export function updateOneKeyLoginSettings(settings: string): void {
  void accountChannel.invoke("updateOneKeyLoginSettings", { settings });
  setTimeout(updatePhoneInfoForOneKeyLogin, 1000);
}
