import { platform } from "@/toolkit/platform";

/** What the balance is counted in. */
export const currencyUnit = () => (platform.isIOS ? "币" : "元");
