import type { ReactNode } from "react";
import { white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Box, Column } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

// What stands on the pages that end a plan or a book.

const buttonYellow = 0xfffde230;

/** For `ShareButtons`. */
export const shareImages = ["wechat", "wechat_timeline", "qq", "qzone"].map(
  (target) => `images/ic_${target}_yellow.png`,
);

interface CounterProps {
  value: ReactNode;
  label: string;
  size: number;
  onTap: () => void;
}

/** What the learner has reached; a tap says more about it. */
export function Counter({ value, label, size, onTap }: CounterProps) {
  return (
    <Tap flex={1} onTap={onTap}>
      <Column>
        <Text size={size} color={white} family="DINCondensed">
          {value}
        </Text>
        <Text size={14} color={0x99ffffff}>
          {label}
        </Text>
      </Column>
    </Tap>
  );
}

export function Divider() {
  return <div style={{ width: 1, height: 27, backgroundColor: "#ffffff99" }} />;
}

/** One of the ways on from the end of a plan or a book. */
export function EndButton(props: { text: string; isMain?: boolean; onTap: () => void }) {
  const { text, isMain = false, onTap } = props;
  return (
    <Tap
      flex={1}
      height={50}
      radius={25}
      color={isMain ? buttonYellow : undefined}
      border={isMain ? undefined : { width: 1, color: 0x80fde230 }}
      onTap={onTap}
    >
      <Box height="100%" align="center">
        <Text
          size={16}
          weight={isMain ? QZFonts.medium : undefined}
          color={isMain ? 0xff000000 : buttonYellow}
        >
          {text}
        </Text>
      </Box>
    </Tap>
  );
}
