import { MethodChannel } from "@/toolkit/channel";

export const secGuardChannel = new MethodChannel<{
  /** Answers whether the learner has passed the check. */
  showVerificationView(args: { errorCode: number }): boolean;
}>("com.edu.qz.mirelo/sec_guard_plugin");
