import type { ReactNode } from "react";
import { CustomizedButton } from "@/common/component/customized_button";
import { dark, yellow } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Box, Column, Row } from "@/toolkit/layout";

interface DialogCardProps {
  /** Scrolls where it is long. */
  content: ReactNode;
  /** Stays below the content. */
  children: ReactNode;
}

export function DialogCard({ content, children }: DialogCardProps) {
  return (
    <Column
      width={300}
      maxHeight="85%"
      radius={12}
      color={0xffffffff}
      padding={{ vertical: 24 }}
      gap={24}
    >
      <div className="scroll-view" style={{ flexShrink: 1 }}>
        <Column width={260} gap={12}>
          {content}
        </Column>
      </div>
      {children}
    </Column>
  );
}

interface DialogButtonsProps {
  texts: readonly string[];
  firstIsYellow?: boolean;
  onTap: (index: number) => void;
}

/** The answers to a dialog, of which the last one is yellow. */
export function DialogButtons({ texts, firstIsYellow, onTap }: DialogButtonsProps) {
  return (
    <Row width={260} gap={12}>
      {texts.map((text, index) => (
        <Box key={index} flex={1}>
          <CustomizedButton
            height={48}
            buttonColor={firstIsYellow || index === texts.length - 1 ? yellow : 0xffeaeaea}
            title={text}
            titleStyle={{ color: dark, size: 16, weight: QZFonts.medium }}
            onTap={() => onTap(index)}
          />
        </Box>
      ))}
    </Row>
  );
}
