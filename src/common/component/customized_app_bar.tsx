import type { ReactNode } from "react";
import { BadgeView } from "@/common/component/badge_view";
import { SimpleButton } from "@/common/component/customized_button";
import { dark, pale } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Curves } from "@/toolkit/animation";
import { withOpacity } from "@/toolkit/color";
import { Image } from "@/toolkit/image";
import { Box, Hairline, Row, Stack } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text, type TextStyle } from "@/toolkit/text";
import { useViewContext, type ViewContext } from "@/toolkit/view_context";

const barHeight = 44;
const titleInset = 70;

interface CustomizedAppBarProps {
  /** The page's own: the back arrow closes the page when there is no `onBackTap`. */
  context?: ViewContext | undefined;
  title?: string | undefined;
  titleStyle?: TextStyle;
  /** Shown in place of the title. */
  titleView?: ReactNode;
  /** Shown in place of the back arrow. */
  leading?: ReactNode;
  onBackTap?: (() => void) | undefined;
  /** Turns the back arrow, in radians. */
  closeButtonAngle?: number;
  actions?: ReactNode;
  backgroundColor?: number;
  /** Beside the back arrow: nothing for 0, a dot below 0. */
  badgeCount?: number | undefined;
  /** Goes back unless it is given. */
  onTapBadgeView?: (() => void) | undefined;
  showBottomLine?: boolean;
  /** Fades texts and icons; they are gone at 0.25. */
  toolbarOpacity?: number;
}

/** The bar at the top of a page, below the status bar. */
export function CustomizedAppBar(props: CustomizedAppBarProps) {
  const { context, onBackTap, badgeCount = 0, actions, toolbarOpacity = 1 } = props;
  const { backgroundColor = 0xffffffff, showBottomLine = false } = props;
  const { top, left, right } = useViewContext().screen.padding;
  const goBack = onBackTap ?? (() => closePage(context));
  return (
    <Box width="100%" color={backgroundColor} padding={{ top, left, right }}>
      <Stack height={barHeight} opacity={visibility(toolbarOpacity)}>
        <Row height="100%" main="between">
          <Row height="100%">
            {props.leading ?? (
              <BackButton
                angle={props.closeButtonAngle}
                hasBadge={badgeCount !== 0}
                onTap={goBack}
              />
            )}
            {badgeCount !== 0 && (
              <Badge count={badgeCount} onTap={props.onTapBadgeView ?? goBack} />
            )}
          </Row>
          <Row height="100%">{actions}</Row>
        </Row>
        <Title {...props} />
      </Stack>
      {showBottomLine && <Hairline color={pale} />}
    </Box>
  );
}

function closePage(context: ViewContext | undefined): void {
  if (context?.navigator.canPop) void context.navigator.maybePop();
}

function visibility(toolbarOpacity: number): number {
  return Curves.fastOutSlowIn(Math.min(Math.max((toolbarOpacity - 0.25) / 0.75, 0), 1));
}

interface BackButtonProps {
  angle: number | undefined;
  hasBadge: boolean;
  onTap: () => void;
}

function BackButton({ angle = 0, hasBadge, onTap }: BackButtonProps) {
  return (
    <SimpleButton
      label="返回"
      height="100%"
      minWidth={hasBadge ? undefined : titleInset}
      align="left"
      highlightColor={0}
      onPressed={onTap}
    >
      <div style={{ marginLeft: 15, transform: `rotate(${angle}rad)` }}>
        <Image name="images/ic_titlebar_back_black.png" width={11} height={17} tint={dark} />
      </div>
    </SimpleButton>
  );
}

function Badge({ count, onTap }: { count: number; onTap: () => void }) {
  return (
    <Tap height="100%" feedback={false} onTap={onTap}>
      <Box height="100%" padding={{ left: 9 }} align="center">
        <BadgeView
          badgeCount={count}
          height={22}
          badgeColor={withOpacity(0xff999999, 0.2)}
          countTextStyle={{ size: 13, weight: 400, color: 0xff212121 }}
        />
      </Box>
    </Tap>
  );
}

/** In the middle of the screen, whatever stands on its sides. */
function Title({ title, titleStyle, titleView }: CustomizedAppBarProps) {
  const text = title !== undefined && (
    <Text maxLines={1} size={17} weight={QZFonts.medium} color={dark} {...titleStyle}>
      {title}
    </Text>
  );
  return (
    <div className="place-center">
      <div role="heading" aria-level={1} style={{ maxWidth: `calc(100% - ${2 * titleInset}px)` }}>
        {titleView ?? text}
      </div>
    </div>
  );
}
