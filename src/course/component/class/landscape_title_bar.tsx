import { asset, Images } from "@/common/constant/images";
import { Box, Row } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface LandscapeTitleBarProps {
  title: string | undefined;
  onBack: () => void;
  onChallenge: (() => void) | undefined;
  onShare: () => void;
}

/** Over a film that is watched sideways. */
export function LandscapeTitleBar({ title, onBack, onChallenge, onShare }: LandscapeTitleBarProps) {
  return (
    <Row padding={{ top: 20, bottom: 16 }} background="linear-gradient(#0000007f, transparent)">
      <Tap label="返回" padding={{ left: 32, right: 14 }} onTap={onBack}>
        {asset(Images.backIcon)}
      </Tap>
      <Box flex={1}>
        <Text size={16} weight={500} color={0xffffffff} maxLines={1}>
          {title}
        </Text>
      </Box>
      {onChallenge && (
        <Tap padding={{ left: 8, top: 8, right: 16 }} onTap={onChallenge}>
          <Text size={16} weight={500} color={0xffffffff}>
            挑战
          </Text>
        </Tap>
      )}
      <Tap padding={{ left: 8, top: 8, right: 32 }} onTap={onShare}>
        <Text size={16} weight={500} color={0xffffffff}>
          分享
        </Text>
      </Tap>
    </Row>
  );
}
