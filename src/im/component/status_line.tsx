import type { ReactNode } from "react";
import { grey } from "@/common/constant/colors";
import { UserStatus } from "@/im/model/friend_info";
import { Span, Text } from "@/toolkit/text";

interface StatusLineProps {
  /** Of whom the text speaks. */
  status: UserStatus | undefined;
  children: ReactNode;
}

/** The line under a name in the lists of the messages. */
export function StatusLine({ status, children }: StatusLineProps) {
  return (
    <Text size={14} weight={400} color={grey} maxLines={1}>
      {status === UserStatus.online && <Span color={0xfff58c14}>[在线] </Span>}
      {status === UserStatus.inChat && "[闪聊中] "}
      {children}
    </Text>
  );
}
