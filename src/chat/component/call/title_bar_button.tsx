/*
 * Draws an icon with a line of small white text beneath it as one tap target; it keeps no state
 * and hands each tap to its caller.
 */
import type { ReactNode } from "react";
import { white } from "@/common/constant/colors";
import { Column } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface TitleBarButtonProps {
  /** 24 wide and high. */
  icon: ReactNode;
  text: string;
  onTap: () => void;
}

export function TitleBarButton({ icon, text, onTap }: TitleBarButtonProps) {
  return (
    <Tap onTap={onTap}>
      <Column gap={4}>
        {icon}
        <Text size={12} color={white}>
          {text}
        </Text>
      </Column>
    </Tap>
  );
}
