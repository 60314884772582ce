import type { ReactNode } from "react";
import { CustomizedSwitch } from "@/common/component/customized_switch";
import { dark, grey, light } from "@/common/constant/colors";
import { type BoxStyle, boxStyle, type Edges } from "@/toolkit/box_style";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import { LongPress } from "@/toolkit/long_press";
import { highlightStyle, Tap } from "@/toolkit/tap";
import { Text, type TextStyle } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";

const pale = 0x66bcbcbc;

export enum TitleArrangementType {
  upAndDown,
  /** The subtitle takes the place of the accessory view. */
  leftAndRight,
}

interface CustomizedListTileProps {
  imageView?: ReactNode;
  imageViewPadding?: Edges;
  title?: string | undefined;
  titleMaxLines?: number;
  titleStyle?: TextStyle;
  mainTitlePadding?: Edges;
  subtitle?: string | undefined;
  subTitleStyle?: TextStyle;
  /** Shown in place of `subtitle`. */
  subTitleWidget?: ReactNode;
  /** Around a subtitle under the title. */
  titlesPadding?: Edges;
  titleArrangementType?: TitleArrangementType;
  contentPadding?: Edges;
  /** null: as high as the content. */
  height?: number | null;
  onTap?: (() => void) | undefined;
  onLongPress?: (() => void) | undefined;
  enabled?: boolean;
  selected?: boolean;
  accessoryView?: ReactNode;
  /** Between the accessory view and the arrow. */
  accessoryViewPadding?: number;
  showAccessoryArrow?: boolean;
  color?: number;
  highlightedColor?: number;
  disabledColor?: number;
}

export function CustomizedListTile(props: CustomizedListTileProps) {
  const { contentPadding = { horizontal: 15 }, height = 46, onLongPress } = props;
  const { enabled = true, selected, onTap } = props;
  const { color = 0xffffffff, highlightedColor = pale, disabledColor = pale } = props;
  const { left, right } = useViewContext().screen.padding;
  const style: BoxStyle = {
    width: `calc(100% - ${left + right}px)`,
    height: height ?? undefined,
    margin: { left, right },
    padding: contentPadding,
    color: enabled ? (selected ? highlightedColor : color) : disabledColor,
  };
  const highlight = enabled && !selected ? highlightedColor : undefined;
  const tile = (
    <TileSurface
      style={style}
      highlight={highlight}
      selected={selected}
      enabled={enabled}
      onTap={onTap}
    >
      <TileContent {...props} />
    </TileSurface>
  );
  return onLongPress ? (
    <LongPress onLongPress={enabled ? onLongPress : undefined}>{tile}</LongPress>
  ) : (
    tile
  );
}

/** The settings row with a switch. */
CustomizedListTile.switchTile = function SwitchTile(props: {
  title: string;
  value: boolean;
  onChanged: (value: boolean) => void;
}) {
  const { title, value, onChanged } = props;
  const accessory = <CustomizedSwitch label={title} value={value} onChanged={onChanged} />;
  return <CustomizedListTile title={title} accessoryView={accessory} />;
};

interface TileSurfaceProps {
  style: BoxStyle;
  highlight: number | undefined;
  selected: boolean | undefined;
  enabled: boolean;
  onTap: (() => void) | undefined;
  children: ReactNode;
}

/** Only a row that does something is a button; every one shows where it is pressed. */
function TileSurface(props: TileSurfaceProps) {
  const { style, highlight, selected, enabled, onTap, children } = props;
  if (!onTap) {
    const look = { ...boxStyle(style), ...highlightStyle(highlight) };
    return (
      <div className={highlight === undefined ? undefined : "highlighted"} style={look}>
        {children}
      </div>
    );
  }
  return (
    <Tap
      {...style}
      role={selected === undefined ? "button" : "radio"}
      selected={selected}
      feedback={false}
      highlight={highlight}
      onTap={enabled ? onTap : undefined}
    >
      {children}
    </Tap>
  );
}

function TileContent(props: CustomizedListTileProps) {
  const { imageView, imageViewPadding = { right: 8 }, accessoryView } = props;
  const { accessoryViewPadding = 12, showAccessoryArrow = false } = props;
  const subtitle = subtitleOf(props);
  const isBeside = props.titleArrangementType === TitleArrangementType.leftAndRight;
  const besideTitle = isBeside ? subtitle : undefined;
  const gap = showAccessoryArrow ? accessoryViewPadding : 0;
  return (
    <Row height="100%">
      <Row flex={besideTitle ? 2 : 1}>
        {imageView && <Box padding={imageViewPadding}>{imageView}</Box>}
        <Titles {...props} subtitle={isBeside ? undefined : subtitle} />
      </Row>
      <Row flex={besideTitle ? 1 : undefined} main="end" padding={{ left: 16 }}>
        {besideTitle ? (
          <Box flex={1} padding={{ right: gap }} align="right">
            {besideTitle}
          </Box>
        ) : (
          accessoryView && <Box padding={{ right: gap }}>{accessoryView}</Box>
        )}
        {showAccessoryArrow && (
          <Image name="images/ic_arrow_next.png" tint={light} width={8} height={14} />
        )}
      </Row>
    </Row>
  );
}

const defaultTitle: TextStyle = { color: dark, size: 15, weight: 600 };
const defaultSubtitle: TextStyle = { color: grey, size: 15 };

function subtitleOf(props: CustomizedListTileProps): ReactNode {
  const { subTitleWidget, subtitle, subTitleStyle = defaultSubtitle } = props;
  if (subTitleWidget || subtitle === undefined) return subTitleWidget;
  return (
    <Text maxLines={1} {...subTitleStyle}>
      {subtitle}
    </Text>
  );
}

function Titles(props: Omit<CustomizedListTileProps, "subtitle"> & { subtitle: ReactNode }) {
  const { title, titleMaxLines = 1, titleStyle = defaultTitle, mainTitlePadding } = props;
  const { subtitle, titlesPadding = { top: 6 } } = props;
  return (
    <Column flex={1} cross="start">
      <Box maxWidth="100%" padding={mainTitlePadding}>
        <Text maxLines={titleMaxLines} {...titleStyle}>
          {title}
        </Text>
      </Box>
      {subtitle && (
        <Box maxWidth="100%" padding={titlesPadding}>
          {subtitle}
        </Box>
      )}
    </Column>
  );
}
