import { CustomizedButton } from "@/common/component/customized_button";
import { white } from "@/common/constant/colors";
import { Box, Row } from "@/toolkit/layout";
import { useViewContext } from "@/toolkit/view_context";

interface BottomReviewPanelProps {
  /** Without them their buttons are not there; null keeps the place of one that may still come. */
  onReviewWords?: (() => void) | null | undefined;
  onReviewSentences?: (() => void) | null | undefined;
}

/** Starts the reviews, at the foot of the learning records. */
export function BottomReviewPanel({ onReviewWords, onReviewSentences }: BottomReviewPanelProps) {
  const { bottom } = useViewContext().screen.padding;
  if (!onReviewWords && !onReviewSentences) return null;
  const buttons = [
    { title: "复习单词", onTap: onReviewWords },
    { title: "复习句子", onTap: onReviewSentences },
  ];
  return (
    <Row
      height={96 + bottom}
      cross="start"
      gap={20}
      color={white}
      padding={{ horizontal: 24, top: 20 }}
      shadow={{ color: 0x0d202020, y: -4, blur: 12 }}
    >
      {buttons.map(
        ({ title, onTap }) =>
          onTap !== undefined && (
            <Box key={title} flex={1}>
              {onTap && <CustomizedButton.mainYellowStyle title={title} onTap={onTap} />}
            </Box>
          ),
      )}
    </Row>
  );
}
