import type { ReactNode } from "react";
import { blue, dark, pale, yellow } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { asset, Images } from "@/common/constant/images";
import { textHeightWrapOS } from "@/common/util/ui_utils";
import type { BoxStyle } from "@/toolkit/box_style";
import { withOpacity } from "@/toolkit/color";
import { Box } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text, type TextStyle } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";

const titleLine = 24;

interface CustomizedButtonProps {
  /** The screen's width unless it is given; never more than there is room for. */
  width?: number | undefined;
  height?: number | undefined;
  borderRadius?: number | undefined;
  borderColor?: number | undefined;
  borderWidth?: number | undefined;
  boxShadow?: BoxStyle["shadow"];
  title?: string | undefined;
  titleStyle?: TextStyle | undefined;
  buttonColor?: number | undefined;
  disableColor?: number | undefined;
  /** Laid over the button while it is pressed. */
  highlightedColor?: number | undefined;
  onTap?: (() => void) | undefined;
  /** Shown in place of the title. */
  titleWidget?: ReactNode;
  enable?: boolean | undefined;
  /** Takes taps although it is not enabled. */
  alwaysTouchable?: boolean | undefined;
}

type PresetProps = Omit<
  CustomizedButtonProps,
  "buttonColor" | "disableColor" | "highlightedColor" | "boxShadow" | "enable"
> & { enabled?: boolean | undefined };

const defaultTitle: TextStyle = { color: 0xffffffff, size: 16, weight: 600 };

/** The app's rounded button. */
export function CustomizedButton(props: CustomizedButtonProps) {
  const { screen } = useViewContext();
  const { width = screen.width, height = 50, borderRadius = 25, enable = true } = props;
  const { borderWidth = 0, borderColor = 0x00ffffff, buttonColor = blue } = props;
  const { title, titleStyle = defaultTitle, titleWidget, alwaysTouchable = false } = props;
  const disabledFill = props.disableColor ?? withOpacity(buttonColor, 0.5);
  const isTouchable = enable || alwaysTouchable;
  const lines = Math.max(Math.floor(height / titleLine), 1);
  return (
    <Tap
      width={width}
      maxWidth="100%"
      height={height}
      radius={borderRadius}
      border={borderWidth > 0 ? { width: borderWidth, color: borderColor } : undefined}
      shadow={props.boxShadow}
      color={isTouchable ? buttonColor : disabledFill}
      highlight={props.highlightedColor}
      onTap={isTouchable ? () => props.onTap?.() : undefined}
    >
      <Box height="100%" align="center">
        {titleWidget ?? (
          <Text
            // The "…" of a centred line would stand out of its place.
            align={lines > 1 ? "center" : undefined}
            maxLines={lines}
            lineHeight={textHeightWrapOS()}
            {...titleStyle}
          >
            {title}
          </Text>
        )}
      </Box>
    </Tap>
  );
}

interface MainButtonProps extends PresetProps {
  buttonColor: number;
  disableColor?: number;
}

function MainButton(props: MainButtonProps) {
  const { enabled = true, height = 50, borderRadius = height / 2, titleStyle, ...rest } = props;
  const color = enabled ? dark : withOpacity(dark, 0.5);
  return (
    <CustomizedButton
      {...rest}
      height={height}
      borderRadius={borderRadius}
      titleStyle={{ color, size: 16, weight: QZFonts.medium, ...titleStyle }}
      enable={enabled}
    />
  );
}

/** The call to action. */
CustomizedButton.mainYellowStyle = function MainYellowButton(props: PresetProps) {
  return <MainButton {...props} buttonColor={yellow} />;
};

CustomizedButton.mainWhiteStyle = function MainWhiteButton(props: PresetProps) {
  return <MainButton {...props} buttonColor={0xffffffff} disableColor={pale} />;
};

CustomizedButton.whiteStyle = function WhiteButton(props: PresetProps) {
  const { enabled = true, height = 50, titleStyle, ...rest } = props;
  return (
    <CustomizedButton
      {...rest}
      height={height}
      borderRadius={height / 2}
      buttonColor={0xffffffff}
      borderWidth={0.5}
      borderColor={0xffdedede}
      titleStyle={titleStyle ?? { color: dark, size: 15 }}
      enable={enabled}
    />
  );
};

interface SimpleButtonProps extends Omit<BoxStyle, "color"> {
  children: ReactNode;
  onPressed?: (() => void) | undefined;
  /** Where the content stands when it is smaller than the button. */
  align?: "center" | "left" | "right" | "top" | "bottom" | undefined;
  /** Laid behind the content while the button is pressed; transparent shows no press at all. */
  highlightColor?: number | undefined;
  /** What the button says to those who do not see its picture. */
  label?: string | undefined;
}

/** Anything that can be tapped, without a look of its own. The padding adds to its size. */
export function SimpleButton(props: SimpleButtonProps) {
  const { children, onPressed, align = "center", highlightColor, label, ...style } = props;
  const { width, height } = style;
  return (
    <Tap
      {...style}
      width={typeof width === "string" ? width : "fit-content"}
      height={typeof height === "string" ? height : undefined}
      label={label}
      highlight={highlightColor}
      onTap={onPressed}
    >
      <Box width={width} height={height ?? "100%"} align={align}>
        {children}
      </Box>
    </Tap>
  );
}

interface CircleFlatButtonProps {
  children: ReactNode;
  onPressed?: (() => void) | undefined;
  label: string;
}

/** A small round button over pictures and videos. */
export function CircleFlatButton({ children, onPressed, label }: CircleFlatButtonProps) {
  return (
    <SimpleButton width={30} height={30} onPressed={onPressed} label={label}>
      <Box width={30} height={30} radius={15} color={0x80000000} align="center">
        {children}
      </Box>
    </SimpleButton>
  );
}

/** Closes a page that fills the screen. */
export function CloseButtonWidget() {
  const { route, screen } = useViewContext();
  const { top, left } = screen.padding;
  return (
    <Box width="fit-content" padding={{ top: top + 15, left: left + 15 }}>
      <CircleFlatButton label="关闭" onPressed={() => route?.close()}>
        {asset(Images.closeIcon)}
      </CircleFlatButton>
    </Box>
  );
}
