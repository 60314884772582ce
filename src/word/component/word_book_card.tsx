import { dark, light, pale } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { SettingManager } from "@/common/manager/setting_manager";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { Column } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import type { WordLearningRecord } from "@/word/model/word_learning_record";

interface WordBookCardProps {
  wordBook: WordLearningRecord;
  onTap?: () => void;
}

/** A book as it stands on a shelf. */
export function WordBookCard({ wordBook, onTap }: WordBookCardProps) {
  const { coverImage, fullName, pkgTitle, totalCnt } = wordBook;
  const card = (
    <Column cross="stretch">
      <div style={{ aspectRatio: "3 / 4" }}>
        <AdvancedImage
          url={coverImage}
          width="100%"
          height="100%"
          fit="cover"
          decoration={{ color: pale, radius: 4, clip: true }}
          useNativeDecode={SettingManager.instance.useNativeImageDecoder}
        />
      </div>
      <Column cross="start" padding={{ top: 8 }} gap={2}>
        <Text size={12} weight={QZFonts.medium} color={dark} maxLines={1}>
          {fullName || pkgTitle}
        </Text>
        <Text size={12} color={light}>
          {totalCnt} 词
        </Text>
      </Column>
    </Column>
  );
  return onTap ? <Tap onTap={onTap}>{card}</Tap> : card;
}
