import { SimpleButton } from "@/common/component/customized_button";
import { dark, pale } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import type { SheetItem } from "@/common/model/sheet_item";
import { ActionSheetCloseButton } from "@/common/util/ui_components";
import { Image } from "@/toolkit/image";
import { Box, Column, Hairline, Row } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text, type TextStyle } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";

/** Between the rows; a little of the dimmed page shines through. */
const lineColor = 0xd9ffffff;

/** Actions to choose from, for `showPopup`. */
export function QZBottomSheet({ items }: { items: readonly SheetItem[] }) {
  const { padding, width } = useViewContext().screen;
  const top = (index: number) => (index === 0 ? 12 : 0);
  const bottom = (index: number) => (index === items.length - 1 ? 12 : 0);
  return (
    <Column width={width} padding={{ horizontal: 10, bottom: padding.bottom + 10 }} gap={8}>
      <Column width="100%" cross="stretch" gap={1} color={lineColor} radius={12}>
        {items.map((item, index) => (
          <SheetButton
            key={index}
            {...item}
            radius={[top(index), top(index), bottom(index), bottom(index)]}
          />
        ))}
      </Column>
      <SheetButton
        text="取消"
        radius={[12, 12, 12, 12]}
        style={{ color: 0x99202020, weight: 400 }}
      />
    </Column>
  );
}

interface SheetButtonProps {
  text: string;
  onTap?: () => void;
  radius: readonly [number, number, number, number];
  style?: TextStyle;
}

function SheetButton({ text, onTap, radius, style }: SheetButtonProps) {
  const { route } = useViewContext();
  const choose = () => {
    route?.close();
    onTap?.();
  };
  return (
    <Tap width="100%" radius={radius} color={0xffffffff} onTap={choose}>
      <Box height={53} align="center">
        <Text color={dark} size={16} weight={QZFonts.medium} maxLines={1} {...style}>
          {text}
        </Text>
      </Box>
    </Tap>
  );
}

/** Texts to choose from, for `showPopup`, which is closed with the index of the chosen one. */
export function CustomizedBottomSheet({ options }: { options: readonly string[] }) {
  const { route, screen } = useViewContext();
  if (options.length === 0) return null;
  return (
    <Column width={screen.width} cross="stretch" color={pale}>
      {options.map((option, index) => (
        <Tap key={index} color={0xffffffff} onTap={() => route?.close(index)}>
          {index > 0 && <Hairline color={pale} />}
          <Box height={59.5} align="center">
            <Text color={dark} size={15} weight={400} align="center" maxLines={2}>
              {option}
            </Text>
          </Box>
        </Tap>
      ))}
      <Box color={0xffffffff} margin={{ top: 6 }} padding={{ bottom: screen.padding.bottom }}>
        <ActionSheetCloseButton height={50} />
      </Box>
    </Column>
  );
}

interface CommonModalSheetHeaderProps {
  title: string;
  backgroundColor?: number;
  onClose: () => void;
}

/** The head of a tall sheet. */
export function CommonModalSheetHeader(props: CommonModalSheetHeaderProps) {
  const { title, backgroundColor = 0xffffffff, onClose } = props;
  return (
    <Row
      width="100%"
      height={81}
      padding={{ top: 22, left: 20, right: 16 }}
      color={backgroundColor}
      cross="start"
      gap={12}
    >
      <Box flex={1}>
        <Text color={0xff000000} size={24} weight={500} lineHeight={1.2} maxLines={2}>
          {title}
        </Text>
      </Box>
      <SimpleButton label="关闭" onPressed={onClose}>
        <Image name="images/ic_dialog_close.png" width={30} height={30} />
      </SimpleButton>
    </Row>
  );
}
