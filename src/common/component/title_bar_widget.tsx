import type { ReactNode } from "react";
import { CircleFlatButton } from "@/common/component/customized_button";
import { type Asset, asset, Images } from "@/common/constant/images";
import { Box, Row } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";

interface TitleBarWidgetProps {
  onBackPressed?: (() => void) | undefined;
  onMorePressed?: (() => void) | undefined;
  title?: string | undefined;
  topPadding?: number;
  /** Leaves the notch out of account. */
  landscape?: boolean;
}

/** Lies over a video that fills the screen; between the buttons touches reach the video. */
export function TitleBarWidget(props: TitleBarWidgetProps) {
  const { onBackPressed, onMorePressed, title, topPadding = 15, landscape = false } = props;
  const { padding } = useViewContext().screen;
  return (
    <div style={{ width: "100%", pointerEvents: "none" }}>
      <Box padding={landscape ? undefined : padding}>
        <Row main="between" cross="start" padding={{ top: topPadding, horizontal: 15 }}>
          <BarButton label="返回" icon={Images.backIcon} onPressed={onBackPressed} />
          <BarButton label="更多" icon={Images.moreIcon} onPressed={onMorePressed} />
          {title !== undefined && <Title top={topPadding}>{title}</Title>}
        </Row>
      </Box>
    </div>
  );
}

interface BarButtonProps {
  label: string;
  icon: Asset;
  onPressed: (() => void) | undefined;
}

function BarButton({ label, icon, onPressed }: BarButtonProps) {
  return (
    <div style={{ width: 30, height: 30, pointerEvents: "auto" }}>
      {onPressed && (
        <CircleFlatButton label={label} onPressed={onPressed}>
          {asset(icon)}
        </CircleFlatButton>
      )}
    </div>
  );
}

function Title({ top, children }: { top: number; children: ReactNode }) {
  return (
    <Box left={60} right={60} top={top} height={30} align="center">
      <Text size={17} color={0xffffffff} maxLines={1}>
        {children}
      </Text>
    </Box>
  );
}
