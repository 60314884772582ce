import { white } from "@/common/constant/colors";
import { fixOffsetIfNeeded } from "@/common/util/ui_utils";
import { Image } from "@/toolkit/image";
import { Row } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import type { WordListManager } from "@/word/manager/word_list_manager";
import type { WordItem } from "@/word/model/word_card";
import { LearnType } from "@/word/util/word_answer_types";

/** How far the button stands above the foot of its card. */
export function bottomOffsetOf(manager: WordListManager, bottomPadding: number): number {
  const isInTab = manager.learnType === LearnType.learning && !manager.wordRecordListManager;
  return isInTab ? fixOffsetIfNeeded(36) : 85 + bottomPadding;
}

interface WordBottomButtonProps {
  text: string;
  /** Stands before the text of those that a learner still needs. */
  icon?: "ic_tips" | "ic_tips_light" | undefined;
  onTap: () => void;
}

/** Turns a card to its other side. */
export function WordBottomButton({ text, icon, onTap }: WordBottomButtonProps) {
  return (
    <Tap width={160} height={34} radius={20} border={{ width: 0.5, color: white }} onTap={onTap}>
      <Row height="100%" main="center" gap={5}>
        {icon && <Image name={`images/word_feed/${icon}.png`} width={24} height={24} />}
        <Text size={icon ? 14 : 16} color={white}>
          {text}
        </Text>
      </Row>
    </Tap>
  );
}

/** Leads back to the question. */
export function WordReturnButton({ card, onTap }: { card: WordItem; onTap: () => void }) {
  if (card.learned) return <WordBottomButton text="了解了" onTap={onTap} />;
  return <WordBottomButton icon="ic_tips_light" text="我懂了， 去做题  " onTap={onTap} />;
}
